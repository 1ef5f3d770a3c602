// Everything that one car has of its own, for the race, the picture and the sound.

/** Where the exhausts end in one picture, in its pixels. */
export type Outlets = readonly (readonly [x: number, y: number])[];

export interface CarLook {
  /** Body shape of the car that is drawn while its art has not arrived. */
  style: 'hyper' | 'limo' | 'wedge' | 'muscle' | 'gt';
  body: string;
  body2: string;
  trim: string;
  glass: string;
  neon: string;
  rim: string;
}

/** Five traits, 0 to 1. */
export interface Persona {
  /** Waits for a full lock before it fires. */
  discipline: number;
  /** Leans into the car it overtakes. */
  ram: number;
  /** Drops something behind it. */
  trap: number;
  /** Weaves when hunted. */
  evade: number;
  /** Follows before it boosts past. */
  patience: number;
}

export interface CarVisRow {
  /** Metres. */
  wheelRadius: number;
  /** Colour of its boost. */
  nitro: string;
  /** Share of the common body lean. */
  roll: number;
}

export interface ExhaustRow {
  /** How far behind the centre the outlets sit, in half-lengths. */
  back: number;
  /** Half the distance between two outlets, in half-widths. */
  spread: number;
  /** Metres above the road. */
  y: number;
  /** Factor on the length of the flame. */
  len: number;
  /** Lateral place of each outlet in half-widths, instead of ± spread. */
  pares?: readonly number[];
}

export interface VehicleVisualsRow {
  /** Size of the car's picture against its box. */
  artScale: number;
  /** Own share of the ground bite, in place of the common one. */
  biteW?: number;
  exhaust: ExhaustRow;
}

/** How the instruments before the driver look. */
export interface GaugeStyle {
  /** Colours of the face at its rim, of marks and numbers on a light face, and of the needle. */
  face: string;
  num: string;
  agulha: string;
  /** A colour for a chrome ring in it, or "carbono". */
  aro: string;
  /** Red, green and blue of the light behind them, as "255,190,90". */
  luz: string;
  /** The ring is painted in the cockpit's picture already. */
  semAro?: boolean;
  /** A light face. */
  claro?: boolean;
  /** Laid over a face that glows as a whole. */
  fundoAceso?: string;
}

/** A wave of an oscillator. */
type Wave = 'sine' | 'square' | 'sawtooth' | 'triangle';

/** What makes an engine sound like itself. Frequencies are hertz. */
export interface EngineProfile {
  /** Pitch at the bottom of first gear; added for each gear, over a gear's revs, and while boosting. */
  f0: number;
  gs: number;
  span: number;
  bst: number;
  /** Low-pass filter: base, added over the revs at full opening, and while boosting. */
  lpb: number;
  lps: number;
  lpbst: number;
  /** Resonance of the intake: base and added over the revs. */
  bpb: number;
  bps: number;
  /** Level of the body: base, added with load, and while boosting. */
  gb: number;
  gl: number;
  gbst: number;
  /** Firing pulses: pitch as a multiple of the fundamental, level, and level added with load. */
  cyl: number;
  o4b: number;
  o4l: number;
  /** Level of the sub-octave. */
  o2g: number;
  /** Waves of the sub-octave and of the firing pulses. */
  o2t: Wave;
  o4t: Wave;
  /** How hard the body's wave is bent. */
  drive: number;
  /** Detune of the fifth, in cents. */
  det: number;
  /** Depth of the idle's lope; a deep one is slow. */
  lope: number;
  /** Turbo whistle: pitch, pitch added with spool, second whistle's ratio, level. */
  twb: number;
  tws: number;
  tw2r: number;
  twg: number;
  /** Level of the turbo's hiss. */
  tng: number;
  /** Share of the gap that the turbo's spool closes on each call while it rises. */
  up: number;
  /** Strength of the blow-off valve, 0 for none, and whether it sighs twice. */
  bov: number;
  twin: number;
  /** Chance of an exhaust pop on each call on the overrun. */
  pop: number;
  /** Whether the engine changes its character high in the revs, and what pitch share and brightness that adds. */
  vtec: number;
  vk?: number;
  vl?: number;
}

/** Lengths are metres before the common scale of all cars. */
export interface CarRecord {
  id: string;
  name: string;
  klass: string;
  weaponName: string;
  dropName: string;
  /** The body as it is drawn. */
  drawn: { halfLength: number; halfWidth: number; wheelbase: number };
  /** Half-length and half-width of its pictures: the box that touches others. */
  hull: readonly [length: number, width: number];
  /** Up to the roof, as a share of the hull's whole length. */
  height: number;
  /** How the computer drives it. */
  temper: Persona;
  look: CarLook;
  ride: CarVisRow;
  /** Its pictures are named after its driver, as cars once were. */
  art: string;
  dials: GaugeStyle;
  /** The screen on the steering wheel in shares of the wheel's picture, for when it isn't known where the picture has it. */
  display: readonly [x0: number, y0: number, x1: number, y1: number];
  /** The plain missile bay on its hood: front and rear row, half the width at both, in pixels of the hood's picture. */
  hatch: readonly [front: number, rear: number, halfFront: number, halfRear: number];
  visuals: VehicleVisualsRow;
  /** Rear axle behind the middle in half-lengths, tread beside the centre line in half-widths. */
  rearTyres: readonly [back: number, aside: number];
  /** Where the engine sits: metres ahead of the middle. */
  motor: number;
  /** Size of the missile in its pictures, so that it is as large in the world on every car. */
  missile: number;
  /** Exhausts by pose, for poses whose catalogue entry names none. */
  outlets: Readonly<Record<number, Outlets | undefined>>;
  engine: EngineProfile;
}
