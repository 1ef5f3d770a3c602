// What the cockpit remembers from frame to frame. The race's, the garage's and the driver sheet's share it.

import type { Race } from '../../../sim/race.ts';
import type { VehicleInput } from '../../../sim/vehicle.ts';
import type { InteriorCar } from '../interior/car.ts';

/** What all instruments show. */
export interface GaugeReadings {
  /** Share of the highest revs. */
  rpm: number;
  /** km/h. */
  vel: number;
  /** Bar. */
  turbo: number;
  oleo: number;
  /** °C. */
  agua: number;
  /** Air to fuel. */
  afr: number;
  /** Shares of a full tank and of full throttle. */
  comb: number;
  tps: number;
  /** Volts. */
  bat: number;
  /** The gear that is in, and the one shown: it changes with the lever. */
  mcR: string;
  mc: string;
  /** Which gear the shown one is changing to, and since when. */
  mcPara?: string;
  mcDesde?: number;
  /** The letter of an automatic's selector. */
  sel: string | null;
  /** 1 until the lights turn green. */
  larg: number;
  /** Kilometres and seconds of the race that they belong to. */
  corrida: Race | null;
  dist: number;
  seg: number;
}

/** Column of the gate (0 to 3) and travel (−1 forward to 1 back). */
export type LeverPlace = readonly [u: number, v: number];

export type HandState = 'neutro' | 'mina' | 'missil' | 'nitro' | 'sobe' | 'desce';

/** Times are seconds of the picture's clock. */
export interface DriverState {
  painel?: GaugeReadings;
  /** The gear lever, and when it last moved. */
  alavanca?: { u: number; v: number; t: number };
  /** Where the palm takes the knob, on the screen, and the knob's radius. */
  bola?: { x: number; y: number; r: number };
  /** The right hand: 0 on the wheel, 1 on the knob; the gear that it last went for, and until when it wants the knob. */
  mao?: { f: number; mc: string; ate: number; t: number };
  /** What the left and the right thumb do, and until when; the car's stores and gear as last seen. */
  dedos?: { e: HandState; d: HandState; te: number; td: number; drops: number; ammo: number; mc: number };
  /** The right foot: 0 on the throttle, 1 on the brake. The left: 0 at rest, 1 on the clutch, which comes up slowly after a start. */
  pes?: { d: number; e: number; t: number; solta: boolean };
  /** The car that the garage makes up. */
  garagem?: InteriorCar & { input: Partial<VehicleInput> };
}

/** Seconds since a state last moved, which now moves on. Clocks may jump: the garage has its own. */
export function stepOf(state: { t: number }, now: number): number {
  const dt = Math.min(0.05, Math.max(0, now - state.t));
  state.t = now;
  return dt;
}

let last = 0;

/** What began by another clock ends when the clock changes: no hand stays on the gear lever for the difference. */
export function keepTime({ tempo, mao, dedos, painel }: DriverState & { tempo: number }): void {
  const jumped = Math.abs(tempo - last) > 1;
  last = tempo;
  if (!jumped) return;
  if (mao) mao.ate = 0;
  if (dedos) dedos.te = dedos.td = 0;
  if (painel) delete painel.mcPara;
}
