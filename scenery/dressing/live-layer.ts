// The live sprites of one race: everything that stands still is placed once, then painted where the scenery lets it in.

import type { DrawItem } from '../../render/draw-item.ts';
import { Kind } from '../../render/draw-item.ts';
import { imageSettled } from '../../render/images.ts';
import { drawsInSoftware } from '../../render/software.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { SceneBird } from '../birds/birds.ts';
import { bystandersFile } from '../crowd/bystanders.ts';
import type { SceneLayer } from '../layer.ts';
import type { Cenario } from '../scenery.ts';
import { forgetColumns } from '../structures/column-shots.ts';
import type { StandPiece } from '../structures/stand-shape.ts';
import { fly, type Aircraft } from './aircraft.ts';
import { desenhaAveChaoAmb, desenhaAvesVooAmb, isLive } from './birds.ts';
import { estruturaPlacas, topoPlacas } from './board-feet.ts';
import { chaoAmb, pistaAmb } from './ground.ts';
import type { EnvManifest } from './manifest.ts';
import { desenhaPessoaAmb, reagirAmb } from './people.ts';
import type { Standing } from './place-all.ts';
import type { EnvPerson } from './place-people.ts';
import { lightsOf, type EnvProp } from './place-props.ts';
import type { Puddle, RoadDetails } from './place-road.ts';
import { desenhaProp } from './prop.ts';
import { Puddles } from './puddles.ts';
import { choverAmb, nevoa, type RainState } from './rain.ts';
import { fileiraIndiv, guardaCorpo, poolArq, rowInProfile } from './seats.ts';
import { sheets } from './sheets.ts';
import { desenhaSpray, passoSpray, type SprayDrop } from './spray.ts';
import { carrega, pronto } from './sprites.ts';

/** Metres from the camera within which things and people are drawn. */
const REACH = { props: 110, people: 80, spray: 60 };
/** Under everything that stands. */
const GROUND = -1e9;
/** Rise over run from which busts in a row would cover each other. */
const STEEP = 0.7;

type Painter<Thing> = (g: Context, thing: Thing) => void;

/**
 * Holds one race's placed things and hands them out in two ways: `ground`, `road`, `fog` and their
 * like paint at once, while `collect` queues items that are painted later by depth. `react` moves
 * the state on that `collect` then reads: excitement, spray and the race.
 */
export class LiveLayer implements SceneLayer {
  readonly props: readonly EnvProp[];
  /**
   * The same objects that were placed, not copies. `react` changes the people in place, so
   * `readonly` guards the list and not its members.
   */
  readonly gente: readonly EnvPerson[];
  readonly aves: readonly SceneBird[];
  /** How its things are painted, also for the views from the car. */
  readonly _f: { prop: Painter<EnvProp>; pessoa: Painter<EnvPerson> };

  private readonly details: RoadDetails;
  private readonly pocas: readonly Puddle[];
  private readonly puddles: Puddles;
  private readonly lampsOn: boolean;
  /**
   * One array for the whole race: `react` hands it to `passoSpray` to be stepped, `collect` reads
   * it.
   */
  private readonly spray: SprayDrop[] = [];
  private readonly sky: Aircraft;
  private readonly rainState: RainState = { layers: [], made: null };
  private readonly pool: ReturnType<typeof poolArq>;
  private loading = false;
  /**
   * Excitement of the crowd. It has no upper bound here; `reagirAmb` counts at most 1 of it.
   */
  private euforia = 0;
  /**
   * Null until the first `react`; puddles and aircraft are given that null if they are painted
   * earlier.
   */
  private race: Race | null = null;

  constructor(private readonly scene: Cenario, private readonly manifest: EnvManifest, private readonly dens: number, standing: Standing) {
    const { tr, clima } = scene;
    const { dice } = standing;
    this.props = standing.props;
    this.gente = standing.gente;
    this.aves = standing.aves;
    this.pocas = standing.pocas;
    this.details = standing.details;
    const start = tr.pts[0]!;
    // These draws carry on the sequence that placed everything else, so `prox` must stay before
    // `nextFlock`. A draw of 0.5 gives 28 and 5.
    this.sky = {
      heli: null, prox: 18 + 20 * dice.next(), nextFlock: 2 + 6 * dice.next(), fl: [], t: 0,
      drone: sheets.info('voo_00') ? { x: start.x, z: start.z, ang: 0 } : null,
    };

    // Decided once for the race. Any one condition is enough: dry weather by day with `nuvens` at
    // 0.7 lights the lamps.
    this.lampsOn = clima.chuva > 0.05 || clima.nuvens > 0.6 || clima.noite === true;
    // Needs `props`, `pocas` and `lampsOn`, so it has to come after they are set.
    this.puddles = new Puddles(this.pocas, lightsOf(this.props), this.lampsOn);
    this.pool = poolArq(manifest.fas);
    this._f = {
      prop: (g, prop) => desenhaProp(scene, g, prop, this.lampsOn),
      pessoa: (g, person) => desenhaPessoaAmb(scene, g, person),
    };
  }

  ground(g: Context): void {
    chaoAmb(this.scene, g, this.props);
  }

  road(g: Context): void {
    pistaAmb(this.scene, g, this.details, this.pocas);
  }

  boardFeet(g: Context): void {
    estruturaPlacas(this.scene, g);
  }

  boardTops(g: Context): void {
    topoPlacas(this.scene, g);
  }

  /** They are people of the layer. */
  person(): boolean {
    return true;
  }

  /**
   * False means that nothing was painted, either because the bird isn't a live one or because its
   * sprite isn't ready.
   */
  birdOnGround(g: Context, bird: SceneBird): boolean {
    if (!isLive(bird) || !pronto('ave_16')) return false;
    desenhaAveChaoAmb(this.scene, g, bird);
    return true;
  }

  birdsInFlight(g: Context): boolean {
    if (!pronto('ave_00')) return false;
    desenhaAvesVooAmb(this.scene, g);
    return true;
  }

  row(g: Context, from: Point, to: Point, metres: number, frame: number, back: boolean, phase: number, start: number): boolean {
    const { scene } = this;
    // Going 100 across and 80 down is too steep, since 80 > 70, and is shown in profile; 60 down
    // gets single figures. A vertical row has no width and always goes to the profile.
    if (back || Math.abs(to.y - from.y) > STEEP * Math.abs(to.x - from.x)) {
      return rowInProfile(scene, g, this.manifest.cid, from, to, metres, frame, phase, start);
    }
    const light = this.dens < 0.5 || scene.R.lod >= 2;
    return fileiraIndiv(scene, g, this.pool, light, from, to, metres, phase, start);
  }

  standFront(g: Context, piece: StandPiece): void {
    if (!piece.o.costas) guardaCorpo(this.scene, g, piece);
  }

  rain(g: Context, dt: number): boolean {
    // Without a graphics card three fills of the frame cost more than all streaks.
    if (drawsInSoftware()) return false;
    choverAmb(this.scene, g, this.rainState, this.dens, dt);
    return true;
  }

  /**
   * The stronger cheer wins and they don't add up: 0.4 during 0.9 leaves 0.9.
   */
  cheer(strength: number): void {
    this.euforia = Math.max(this.euforia, strength);
  }

  react(race: Race, dt: number): void {
    const { R, molhado, clima } = this.scene;
    this.race = race;
    // Falls by 0.5 for each unit of `dt`, before the crowd sees it. A cheer of 1 is spent after 2,
    // while one of 3 keeps the crowd at its full response for 4 and only then fades.
    this.euforia = Math.max(0, this.euforia - 0.5 * dt);
    reagirAmb(this.gente, this.euforia, R.cam, R.explosoes, R.time, dt);
    // The strength is 0 on a dry road, yet the step still runs. With `chuva` 0.4 and a density of
    // 0.5 it is 0.9 * 0.5 = 0.45.
    passoSpray(this.spray, race, molhado ? (0.5 + clima.chuva) * (this.dens >= 0.6 ? 1 : 0.5) : 0, dt);
  }

  collect(list: DrawItem[]): void {
    const { cam, H } = this.scene.R;
    // The race is on the screen: now there is time for pictures.
    if (!this.loading) {
      // Set before the requests, so that later frames don't start them again. Nothing here is
      // awaited: this frame's list is filled right away.
      this.loading = true;
      const { cid } = this.manifest;
      carrega(this.dens <= 0.4, cid, H, forgetColumns);
      void imageSettled(bystandersFile(cid)).then(forgetColumns);
    }
    // `Thing` ties each object to a painter that accepts it, which the list itself doesn't show.
    const add = <Thing>(d: number, o: Thing, f: Painter<Thing>): void => {
      list.push({ d, k: Kind.scenery, o, f });
    };
    // Compares squares, which spares a root. Something 60 and 80 metres off gives 10000: within
    // 110 squared for a prop, beyond 80 squared for a person.
    const within = ({ x, z }: GroundPoint, reach: number): boolean => (x - cam.x) ** 2 + (z - cam.z) ** 2 <= reach * reach;
    // One item for all puddles, hence no object. `this.race` is read when it is painted, not when
    // it is queued.
    add(GROUND, null, (g) => this.puddles.paint(this.scene, g, this.race));
    for (const prop of this.props) if (within(prop, REACH.props)) add(prop.d, prop, this._f.prop);
    for (const person of this.gente) if (within(person, REACH.people)) add(person.d, person, this._f.pessoa);
    // Drops have no stored depth, so it is worked out here as x + z, the same measure that props
    // and people got when they were placed.
    for (const drop of this.spray) if (within(drop, REACH.spray)) add(drop.x + drop.z, drop, (g, one) => desenhaSpray(this.scene, g, one));
  }

  /**
   * Takes `dt` itself, since `react` doesn't touch `sky`.
   */
  aircraft(g: Context, dt: number): void {
    fly(this.scene, g, this.sky, this.race, this.dens, dt);
  }

  fog(g: Context): void {
    nevoa(this.scene, g);
  }
}
