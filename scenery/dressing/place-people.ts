// Sets up everybody who stands beside the road. The order of the draws is fixed: who is left out must not change the others.

import type { Rng } from '../../maths/numbers.ts';
import type { GroundPoint } from '../../render/view.ts';
import type { TracksidePerson } from '../people/trackside.ts';
import { hash2, shuffle } from './dice.ts';
import type { EnvManifest } from './manifest.ts';
import type { Places } from './places.ts';
import type { EnvProp } from './place-props.ts';
import { JUNTO, SERV_ROW, UNIFORM } from './props.ts';
import { sheets, type Figure } from './sheets.ts';

export interface EnvPerson extends GroundPoint {
  /** Its place among them. */
  n: number;
  /** Frames of the figure: four, or one that never moves. */
  anim: Figure;
  d: number;
  flip: boolean;
  tipo: 'fa' | 'servico' | 'fiscal' | 'foto';
  /** Phase and pace of the movements. */
  fase: number;
  vel: number;
  /** Excitement, up to 0.15. */
  reage: number;
  /** Shying away from an explosion: how much, 0 to 1, and the metres that it took. */
  recua: number;
  rx: number;
  rz: number;
  /** Metres. */
  alt: number;
  /** The marshal or photographer of the scenery. */
  ref?: TracksidePerson;
}

/** Who walks the fence, in turn. */
const PATROL = [UNIFORM.police, UNIFORM.security, UNIFORM.marshal, UNIFORM.traffic, UNIFORM.firefighter, UNIFORM.paramedic, UNIFORM.security, UNIFORM.police];
const UNIFORMS = 6;
const ELBOWS = 0.3;
/** Rows of the first sheets of a city that are drawn from behind, too: b0 and b1 show its crowd, b9 its uniforms. */
const BACKS = { crowd: ['b0_', 'b1_'], uniforms: 'b9_' };

/** Sets up one circuit's people, each call after the one before. */
export class Cast {
  readonly people: EnvPerson[] = [];
  private readonly used = new Set<string>();
  private readonly uniforms: readonly Figure[];
  private readonly backs: { crowd: readonly Figure[]; uniforms: readonly Figure[] };

  constructor(
    private readonly places: Places,
    private readonly dice: Rng,
    private readonly density: number,
    private readonly manifest: EnvManifest,
  ) {
    const { cid, serv } = manifest;
    this.uniforms = uniformRows(serv);
    this.backs = { crowd: BACKS.crowd.flatMap((sheet) => sheets.animacoes(cid + sheet)), uniforms: sheets.animacoes(cid + BACKS.uniforms) };
  }

  /** Those who work with a thing, around it. */
  crew(prop: EnvProp): void {
    const rows = this.uniforms.length > 0 ? SERV_ROW[prop.t] : undefined;
    (rows ?? JUNTO[prop.t] ?? []).forEach((post, k) => {
      const angle = this.dice.next() * 2 * Math.PI;
      const far = prop.P.r + 0.9 + 0.7 * k;
      const at = { x: prop.x + far * Math.cos(angle), z: prop.z + far * Math.sin(angle) };
      if (!this.places.isFree(at, ELBOWS, 2, 1)) return;
      if (typeof post === 'number') {
        this.putUniform(post, at, 'servico');
      } else {
        const frames = this.pick(post);
        if (!frames) return;
        this.put(frames, at, 'servico');
      }
      this.places.ground.take(at, ELBOWS);
    });
  }

  patrol(): void {
    const { places, dice } = this;
    if (this.uniforms.length === 0) return;
    for (let s = 30, k = 0; s < places.tr.length; s += (60 + dice.next() * 40) / Math.max(0.5, this.density), k++) {
      const side = dice.next() < 0.5 ? 1 : -1;
      const at = places.at(s, side, dice.range(1.3, 2.6));
      if (!places.isFree(at, ELBOWS, 2, 1)) continue;
      this.putUniform(PATROL[k % PATROL.length]!, at, 'servico');
      places.ground.take(at, ELBOWS);
    }
  }

  /** A marshal or photographer of the scenery. */
  post(post: TracksidePerson): void {
    const { x, z, tipo } = post;
    if (tipo === 'fiscal' && this.uniforms.length > 0) {
      this.putUniform(UNIFORM.marshal, { x, z }, tipo).ref = post;
      return;
    }
    const frames = this.pick(this.manifest[tipo]);
    if (frames) this.put(frames, { x, z }, tipo).ref = post;
  }

  /** Groups at the fence, nobody twice. */
  spectators(): void {
    const { places, dice, density, used } = this;
    const { length } = places.tr;
    const fans = shuffle(this.manifest.fas.flatMap((prefix) => sheets.animacoes(prefix)).filter(([first]) => !used.has(first)), dice);
    fans.length = Math.min(fans.length, Math.max(4, Math.ceil(fans.length * density)));
    const step = length / Math.max(1, fans.length / 3.2);
    for (let s = 3 + dice.next() * step; s < length && fans.length > 0; s += step * dice.range(0.75, 1.25)) {
      const side = this.side(s, 0.68);
      const size = 2 + Math.floor(dice.next() * 3);
      for (let member = 0; member < size && fans.length > 0; member++) {
        const at = this.tryPlaces(6, 0.35, () => places.at(s + dice.range(-2.5, 2.5), side, dice.range(1.5, 5.5)));
        if (!at) continue;
        this.put(fans.shift()!, at, 'fa', this.backs.crowd);
        places.ground.take(at, ELBOWS);
      }
    }
  }

  mascot(): void {
    const { places, dice } = this;
    const moods = sheets.animacoes('bn');
    if (moods.length === 0) return;
    const at = this.tryPlaces(40, 0.4, () => {
      const s = places.tr.length * (0.08 + dice.next() * 0.2);
      return places.at(s, this.side(s, 0.5), dice.range(2.2, 4.5));
    });
    if (!at) return;
    this.put(moods[Math.floor(hash2(this.manifest.seed, 3) * moods.length)]!, at, 'fa').vel = 0.9;
    places.ground.take(at, 0.4);
  }

  /** The far side with this probability, else the near one. */
  private side(s: number, far: number): number {
    return this.dice.next() < far ? this.places.farSide(s) : -this.places.farSide(s);
  }

  private tryPlaces(times: number, r: number, make: () => GroundPoint): GroundPoint | null {
    for (let k = 0; k < times; k++) {
      const at = make();
      if (this.places.isFree(at, r, 2, 1.3)) return at;
    }
    return null;
  }

  private putUniform(row: number, at: GroundPoint, tipo: EnvPerson['tipo']): EnvPerson {
    return this.put(this.uniforms[row]!, at, tipo, this.backs.uniforms.slice(row, row + 1));
  }

  /** `backs` are who can be seen from behind: on the viewer's side of the road everybody turns to it. */
  private put(anim: Figure, at: GroundPoint, tipo: EnvPerson['tipo'], backs: readonly Figure[] = []): EnvPerson {
    const { dice, places } = this;
    const [flip, fase, vel] = [dice.next() < 0.5, dice.next() * 50, dice.range(0.8, 1.25)];
    const shown = backs.length > 0 && !places.isBeyond(at) ? backs[Math.floor(hash2(at.x, at.z) * backs.length)]! : anim;
    const person = { n: this.people.length, ...at, anim: shown, d: at.x + at.z, flip, tipo, fase, vel, reage: 0, recua: 0, rx: 0, rz: 0, alt: sheets.altPessoa(shown[0]) };
    this.people.push(person);
    return person;
  }

  /** The first of a list that nobody has taken. */
  private pick(references: readonly string[]): Figure | undefined {
    const found = references.map(figure).find((frames) => frames && !this.used.has(frames[0]));
    if (found) this.used.add(found[0]);
    return found;
  }
}

/** The city's uniforms, if all of them are there. */
function uniformRows(sheet: string | undefined): Figure[] {
  const rows = sheet === undefined ? [] : sheets.animacoes(sheet);
  return rows.length < UNIFORMS ? [] : rows;
}

/** The frames of a reference: "anK_3" is row 3 of a sheet, anything else a figure that never moves. */
function figure(reference: string): Figure | undefined {
  const row = /^(an[A-Z]_)(\d+)$/.exec(reference);
  if (row) return sheets.animacoes(row[1]!)[Number(row[2])];
  return sheets.info(reference) ? [reference] : undefined;
}
