// Composes a circuit's surroundings from a plan in lap terms.

import { pistaLivre } from '../../content/pista-livre.ts';
import type { GroundPoint } from '../../render/view.ts';
import { planAdBoards } from '../../scenery/boards/plan.ts';
import { Rnd } from '../../scenery/random.ts';
import type { Place, SceneDef } from '../../content/circuits/scene.ts';
import type { Lap, Side } from './lap.ts';
import { holds, near, outerEdge } from './outline.ts';

/** A stretch of the lap: from one fraction to another, which may pass the start line. */
type Stretch = readonly [from: number, to: number];

/** Metres from the middle of the road to a thing's near and far edge. */
type Reach = readonly [near: number, far: number];

/** Metres from the middle of the road that water and streets leave to the widest circuit. */
const VERGE = 22.5;
/** Metres from there to the nearest ground behind the guard-rail. */
const RAIL = 18;
/** Metres from there to the nearest front that the game leaves where it is. */
export const FRONT = { stand: 27.3, house: 24.3 };
/** Metres: a grandstand's height, and from its front to its back. */
const STANDS = { high: { h: 13, deep: 13 }, low: { h: 6, deep: 8 } };
/** What every race begins in: the middle of its buildings in shares of the lap, the metres of each, and the share of paved ground beyond them. */
const START = { at: 0.012, stand: 84, garages: 60, beyond: 0.012 };
/** Metres between two corners of an area's outline. */
const STEP = 3;
/** Metres of width below which an area is left out. */
const THINNEST = 1;

/** Metres between two trunks below which one tree goes. */
const CROWDED = 4;

const STREET_WIDTHS = {
  path: 1.6, footway: 2.2, cycleway: 2.4, steps: 2, track: 3, pedestrian: 4, service: 5,
  unclassified: 6, residential: 7, tertiary: 9, secondary: 10, primary: 12, pista: 12,
};
type Street = keyof typeof STREET_WIDTHS;

type Content = Pick<SceneDef, 'predios' | 'arquibancadas' | 'chao' | 'agua' | 'ruas' | 'arvores' | 'cercas'>;

/** A line away from the road, from one distance to another. */
interface Ray {
  from: number;
  to: number;
  at(out: number): GroundPoint;
}

export class Land {
  readonly content: Content = { predios: [], arquibancadas: [], chao: [], agua: [], ruas: [], arvores: [], cercas: [] };
  /** Lies on all other ground. */
  private readonly startGround: Content['chao'] = [];
  private readonly rnd = new Rnd(20_260);

  constructor(readonly lap: Lap) {}

  /**
   * A long grandstand outside the lap, the pit building across the road where another stretch leaves room for it,
   * and paved ground around both. Boards, crowds and crews between them are the game's own.
   */
  startZone(k = 'asfalto'): void {
    const half = START.stand / 2 / this.lap.metres + START.beyond;
    const around: Stretch = [START.at - half, START.at + half];
    this.startGround.push(...this.strips(k, around, 'outside', [17.5, 44]), ...this.strips(k, around, 'inside', [17.5, 38]));
    this.stand(START.at, 'outside', START.stand);
    this.house(START.at, 'inside', FRONT.house, START.garages, 7, 6);
  }

  /** Ground of one kind along the road; `ragged` metres of play at its far edge. It may begin at the kerb, 13 m out; woods begin at the rail, 18 m out. */
  ground(k: string, stretch: Stretch, side: Side, reach: Reach, ragged = 0): void {
    this.content.chao.push(...this.strips(k, stretch, side, reach, ragged));
  }

  /** A round patch of ground, up to the rail. */
  patch(k: string, s: number, side: Side, out: number, along: number, across: number): void {
    for (const p of this.blob(s, side, out, along, across, RAIL)) this.content.chao.push({ k, p });
  }

  shore(stretch: Stretch, side: Side, reach: Reach, ragged = 0): void {
    for (const p of this.band(stretch, side, reach, ragged)) this.content.agua.push({ p: outerEdge(p) });
  }

  pond(s: number, side: Side, out: number, along: number, across: number): void {
    for (const p of this.blob(s, side, out, along, across, VERGE)) this.content.agua.push({ p });
  }

  /** Trees about `apart` metres from each other. */
  trees(stretch: Stretch, side: Side, [near, far]: Reach, apart: number, [small, tall]: readonly [number, number] = [0.8, 1.4]): void {
    for (let out = near; out <= far; out += apart * 0.87) {
      for (const even of this.evenly(stretch, side, out, apart)) {
        const s = even + (this.rnd.range(-0.4, 0.4) * apart) / this.lap.metres;
        this.tree(this.lap.at(s, side, out + this.rnd.range(-0.3, 0.3) * apart), this.rnd.range(small, tall), apart * 0.6);
      }
    }
  }

  /** Trees in line. */
  row(stretch: Stretch, side: Side, out: number, apart: number, scale = 1): void {
    for (const s of this.evenly(stretch, side, out, apart)) {
      this.tree(this.lap.at(s, side, out), scale * this.rnd.range(0.94, 1.06), apart * 0.6);
    }
  }

  /** A grandstand `long` metres wide that looks at the road. */
  stand(s: number, side: Side, long: number, { out = FRONT.stand, size = 'high' as keyof typeof STANDS } = {}): void {
    const { h, deep } = STANDS[size];
    this.content.arquibancadas.push({ p: this.block(s, side, out, long, deep), h });
  }

  /** A house with its front along the road. */
  house(s: number, side: Side, out: number, long: number, deep: number, h: number, k = 'predio'): void {
    this.content.predios.push({ p: this.block(s, side, out, long, deep), h, k });
  }

  /** Houses of different sizes side by side. */
  houses(stretch: Stretch, side: Side, out: number, apart: number, [low, high]: readonly [number, number]): void {
    for (const s of this.evenly(stretch, side, out, apart)) {
      const long = apart * this.rnd.range(0.6, 0.85);
      this.house(s, side, out + this.rnd.range(0, 4), long, this.rnd.range(8, 12), this.rnd.range(low, high));
    }
  }

  /** A street along the road. */
  street(k: Street, stretch: Stretch, side: Side, out: number): void {
    const steps = Math.max(1, Math.round(this.metres(stretch) / 6));
    this.way(k, Array.from({ length: steps + 1 }, (_, i) => [stretch[0] + ((stretch[1] - stretch[0]) * i) / steps, out]), side);
  }

  /** A street through places of the land: lap fraction and metres out. It ends where it would meet the circuit. */
  way(k: Street, places: readonly (readonly [s: number, out: number])[], side: Side): void {
    let p: Place[] = [];
    const end = (): void => {
      if (p.length > 1) this.content.ruas.push({ w: STREET_WIDTHS[k], k, p });
      p = [];
    };
    for (const [s, out] of places) {
      const at = this.lap.at(s, side, out);
      if (this.lap.distance(at) < VERGE + STREET_WIDTHS[k] / 2) end();
      else p.push(place(at));
    }
    end();
  }

  /** The content with everything clear of the road and of each other. */
  settled(): Content {
    const { arquibancadas, ...clear } = pistaLivre.limpa(this.lap.track, this.content);
    const built = arquibancadas.map(({ p }) => p);
    const houses: Content['predios'] = [];
    for (const house of clear.predios) {
      if (built.some((other) => near(house.p, other, 1))) continue;
      built.push(house.p);
      houses.push(house);
    }
    const predios = this.besideBoards(houses, arquibancadas);
    const arvores: Content['arvores'] = [];
    for (const tree of clear.arvores) {
      const at: Place = [tree[0], tree[1]];
      const crowded = arvores.some((other) => Math.hypot(other[0] - at[0], other[1] - at[1]) < CROWDED);
      if (crowded || this.wet(at) || built.some((p) => near([at], p, 4))) continue;
      arvores.push(tree);
    }
    const { chao, agua, ruas, cercas } = this.content;
    return { chao: [...chao, ...this.startGround], agua, ruas, cercas, arquibancadas, predios, arvores };
  }

  /** The houses that take no ad board its place. */
  private besideBoards(houses: Content['predios'], arquibancadas: Content['arquibancadas']): Content['predios'] {
    const { track } = this.lap;
    const boards = (predios: Content['predios']): number =>
      planAdBoards({ tr: track, d: { predios, arquibancadas, agua: this.content.agua }, temPit: new Int8Array(track.n), store: false }).length;
    const most = boards([]);
    return houses.reduce<Content['predios']>((kept, house) => (boards([...kept, house]) < most ? kept : [...kept, house]), []);
  }

  private wet(p: Place): boolean {
    return this.content.agua.some((water) => holds(water.p, p));
  }

  /** Lap fractions whose places lie `apart` metres from each other out there: bends stretch what lies outside them. */
  private evenly([from, to]: Stretch, side: Side, out: number, apart: number): number[] {
    const found: number[] = [];
    let last = this.lap.at(from, side, out);
    for (let s = from; s <= to; s += 0.5 / this.lap.metres) {
      const at = this.lap.at(s, side, out);
      if (found.length > 0 && Math.hypot(at.x - last.x, at.z - last.z) < apart) continue;
      found.push(s);
      last = at;
    }
    return found;
  }

  private metres([from, to]: Stretch): number {
    return (to - from) * this.lap.metres;
  }

  private tree(at: GroundPoint, scale: number, room: number): void {
    const [x, z] = place(at);
    // The game would push it across the road.
    if (this.lap.distance(at) < VERGE) return;
    if (this.content.arvores.some((other) => Math.hypot(other[0] - x, other[1] - z) < room)) return;
    this.content.arvores.push([x, z, Math.round(Math.min(1.4, Math.max(0.8, scale)) * 100) / 100]);
  }

  /** A rectangle whose front, `out` metres from the road, runs along it. */
  private block(s: number, side: Side, out: number, long: number, deep: number): Place[] {
    const { tan } = this.lap.track.pointAt(s * this.lap.metres);
    const corner = (metres: number, along: number): Place => {
      const at = this.lap.at(s, side, metres);
      return [at.x + tan.x * along, at.z + tan.z * along];
    };
    return [corner(out, -long / 2), corner(out, long / 2), corner(out + deep, long / 2), corner(out + deep, -long / 2)];
  }

  private strips(k: string, stretch: Stretch, side: Side, reach: Reach, ragged = 0): Content['chao'] {
    return this.band(stretch, side, reach, ragged, Math.min(VERGE, reach[0])).map((p) => ({ k, p }));
  }

  /** Strips along the road, interrupted where another stretch of it comes too close. */
  private band(stretch: Stretch, side: Side, [near, far]: Reach, ragged: number, verge = VERGE): Place[][] {
    const steps = Math.max(2, Math.round(this.metres(stretch) / STEP));
    const strips: Place[][] = [];
    let rays: Ray[] = [];
    const end = (): void => {
      if (rays.length > 1) strips.push(this.outlined(rays, verge));
      rays = [];
    };
    const waves = [0, 1, 2].map(() => this.rnd.range(0, 2 * Math.PI));
    for (let i = 0; i <= steps; i++) {
      const s = stretch[0] + ((stretch[1] - stretch[0]) * i) / steps;
      const play = waves.reduce((sum, wave, k) => sum + Math.sin(wave + (i * STEP * (k + 1)) / 17) / (k + 1.5), 0);
      const isFree = (out: number): boolean => this.lap.distance(this.lap.at(s, side, out)) >= verge - 0.01;
      const from = Math.max(verge, near + play * ragged * 0.25);
      let to = from;
      while (to < far + play * ragged && isFree(to) && isFree(to + 1)) to++;
      if (to - from < THINNEST) {
        end();
        continue;
      }
      rays.push({ from, to, at: (out) => this.lap.at(s, side, out) });
    }
    end();
    return strips;
  }

  /** Around rays that leave the road side by side. Where the circuit comes between the ends of two, the longer one gives way. */
  private outlined(rays: Ray[], verge: number): Place[] {
    const isOpen = (a: GroundPoint, b: GroundPoint): boolean => {
      const steps = Math.ceil(Math.hypot(b.x - a.x, b.z - a.z));
      return Array.from({ length: steps }, (_, i) => i / steps).every(
        (t) => this.lap.distance({ x: a.x + (b.x - a.x) * t, z: a.z + (b.z - a.z) * t }) >= verge - 0.5,
      );
    };
    for (const [a, b] of [...pairs(rays), ...pairs([...rays].reverse())]) {
      while (b.to > b.from && b.to > a.to && !isOpen(a.at(a.to), b.at(b.to))) b.to--;
    }
    return [...rays.map((ray) => place(ray.at(ray.from))), ...rays.map((ray) => place(ray.at(ray.to))).reverse()];
  }

  /** One outline, or none where the circuit leaves no room. */
  private blob(s: number, side: Side, out: number, along: number, across: number, verge: number): Place[][] {
    const middle = this.lap.at(s, side, out);
    if (this.lap.distance(middle) < verge + THINNEST) return [];
    const { tan } = this.lap.track.pointAt(s * this.lap.metres);
    const waves = [0, 1, 2].map(() => this.rnd.range(0, 2 * Math.PI));
    const outline = Array.from({ length: 36 }, (_, i): Place => {
      const angle = (i / 36) * 2 * Math.PI;
      const r = 1 + waves.reduce((sum, wave, k) => sum + (0.14 * Math.sin(wave + angle * (k + 2))) / (k + 1), 0);
      const dx = Math.cos(angle) * along * tan.x - Math.sin(angle) * across * tan.z;
      const dz = Math.cos(angle) * along * tan.z + Math.sin(angle) * across * tan.x;
      // Not onto the circuit, nor across it.
      let share = 0;
      while (share < r && this.lap.distance({ x: middle.x + dx * (share + 0.05), z: middle.z + dz * (share + 0.05) }) >= verge) share += 0.05;
      return [middle.x + dx * share, middle.z + dz * share];
    });
    return [outline];
  }
}

function pairs<Thing>(list: readonly Thing[]): [Thing, Thing][] {
  return list.slice(1).map((thing, i) => [list[i]!, thing]);
}

function place({ x, z }: GroundPoint): Place {
  return [x, z];
}
