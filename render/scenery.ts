// What stands around a track, as the picture uses it. Sceneries are made to fit this.

import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import type { Triple } from './colors.ts';
import type { DrawItem } from './draw-item.ts';
import type { Context, GroundPoint, Point } from './view.ts';

/** What the opening flight asks of the camera. */
export interface FlightPose {
  x: number;
  z: number;
  zoom: number;
  /** 0 at the start of the flight, 1 when it has reached the car. */
  e: number;
}

/** The weather of a race. */
export interface Weather {
  readonly nome: string;
  readonly noite?: boolean;
  /** Rain, snow and lightning, 0 to 1. */
  readonly chuva: number;
  readonly neve?: number;
  readonly raios?: number;
  /** Opacity of the sun's shadows. */
  sombra: number;
  /** Tint of the whole frame: red, green, blue, opacity. */
  readonly tom: readonly number[] | null;
}

/** A grandstand: from the front corner `F0` it runs `comp` metres along `Lv` and `prof` metres back along `Dv`. */
export interface Stand {
  readonly F0: GroundPoint;
  readonly Lv: GroundPoint;
  readonly Dv: GroundPoint;
  readonly comp: number;
  readonly prof: number;
  readonly h: number;
  /** Seat ramp at the front and at the back. */
  readonly y0: number;
  readonly y1: number;
  readonly fileiras: number;
  /** Excitement of each stretch of the front, 0 to 1. */
  readonly emo: ArrayLike<number>;
  readonly id: number;
  readonly cor: Triple;
  readonly assento: string;
}

/** An ad board of `w` metres along (`ex`, `ez`), its face between two heights. */
export interface Board {
  readonly cx: number;
  readonly cz: number;
  readonly ex: number;
  readonly ez: number;
  readonly w: number;
  readonly y0: number;
  readonly y1: number;
  /** Address of a sponsor's picture. */
  readonly patro?: string;
  /** False where it may not be shown. */
  readonly _ok?: boolean;
  /** What it stands on in water. */
  readonly pier?: readonly GroundPoint[] | null;
  /** Upright, as advertisers are shown it. */
  readonly flat?: boolean;
}

type PaintThing = (g: Context, thing: never) => void;

/** A vehicle or gear beside the road. */
export interface RoadsideThing extends GroundPoint {
  readonly t: string;
  /** Metres across it, or else its height. */
  readonly P: { readonly W?: number; readonly H?: number };
  readonly flip: boolean;
  /** Where its lights are in their rhythm. */
  readonly fase: number;
}

/** Who and what live sprites have put beside the road, and what paints them. */
export interface Life {
  readonly props: readonly RoadsideThing[];
  readonly gente: readonly GroundPoint[];
  readonly _f: { readonly prop: PaintThing; readonly pessoa: PaintThing };
}

export interface Scenery {
  /** Height of the land in metres, null where it is flat. */
  readonly relevo: ((x: number, z: number) => number) | null;
  /** Whether the road is wet. */
  readonly molhado: boolean;
  /** Builds all that stands still, a part at each step. It may throw: then a city stands in. */
  montar(): Iterable<void>;
  /** A race begins here: what depends on its kind is settled. */
  begin(): Iterable<void>;
  destruir(): void;
  /** The layers of the ground, from the lowest. */
  chao(g: Context): void;
  pista(g: Context): void;
  barreiras(g: Context): void;
  /** Moves the scenery on by `dt` seconds and adds what stands near the camera. */
  coletar(list: DrawItem[], race: Race, hero: Vehicle, dt: number): void;
  /** What lies over the finished frame: weather, lights, birds. */
  depois(g: Context, race: Race, hero: Vehicle, dt: number): void;
  /** Seconds of scenery time. */
  readonly t: number;
  readonly arvores: readonly GroundPoint[];
  readonly bandeiras: readonly GroundPoint[];
  readonly gente: readonly GroundPoint[];
  /** Who paints them, known once things have been gathered. */
  readonly _fns: { readonly arvore: PaintThing; readonly bandeira: PaintThing; readonly pessoa: PaintThing } | undefined;
  readonly _amb: Life | null | undefined;
  readonly anuncios: readonly Board[];
  artePatro(address: string): HTMLImageElement | null;
  /** A board's face between four screen points, from the lower left one on. */
  pintaFace(g: Context, board: Board, a: Point, b: Point, c: Point, d: Point, ppm: number): void;
  readonly arqs: readonly Stand[];
  /** The stand whose rows are being painted. */
  _arqO: Stand | undefined;
  /** A row of people between two screen points that lie so many metres apart. */
  fileiraPovo(g: Context, from: Point, to: Point, metres: number, frame: number, back: boolean, phase: number, start: number, jump: number): void;
  desenhaPortico(g: Context, race: Race): void;
  /** The posts of the gantry over the start. */
  readonly portico: { readonly a: GroundPoint; readonly b: GroundPoint } | undefined;
  readonly clima: Weather;
  readonly vento: { readonly x: number; readonly z: number };
  /** Rain, snow and lightning over the frame. Where the horizon is a pixel row in it, drops burst below and bolts strike there. */
  chover(g: Context, dt: number, horizon?: number): void;
  nevar(g: Context, dt: number): void;
  trovejar(g: Context, dt: number): void;
  /** The bolt of lightning alone, which stands behind the world. */
  paintBolt(g: Context, horizon: number): void;
  /** Where the camera is `countdown` seconds before the start on its way to (x, z); null once it is there. */
  voo(car: Vehicle, countdown: number, x: number, z: number): FlightPose | null;
}
