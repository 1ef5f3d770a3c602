// What makes each car's engine sound like itself. Frequencies are hertz.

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
  o2t: OscillatorType;
  o4t: OscillatorType;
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

export const PERFIS: Record<string, EngineProfile> = {
  revolto: {
    f0: 42, gs: 8, span: 160, bst: 32, lpb: 1000, lps: 4400, lpbst: 1400, bpb: 1100, bps: 3200,
    gb: 0.058, gl: 0.105, gbst: 0.06, cyl: 3, o4b: 0.18, o4l: 0.28, o2g: 1.8, o2t: 'sawtooth',
    o4t: 'square', drive: 1.15, det: 9, lope: 0.01, twb: 1500, tws: 4300, tw2r: 2, twg: 0.02,
    tng: 0.03, up: 0.035, bov: 1, twin: 0, pop: 0.2, vtec: 0,
  },
  phantom: {
    f0: 36, gs: 7, span: 140, bst: 24, lpb: 820, lps: 3600, lpbst: 1100, bpb: 900, bps: 2600,
    gb: 0.072, gl: 0.118, gbst: 0.05, cyl: 3, o4b: 0.1, o4l: 0.16, o2g: 2.4, o2t: 'sawtooth',
    o4t: 'sawtooth', drive: 0.9, det: 6, lope: 0.004, twb: 2100, tws: 3800, tw2r: 1.34, twg: 0.048,
    tng: 0.052, up: 0.06, bov: 1.5, twin: 1, pop: 0.46, vtec: 0,
  },
  blade: {
    f0: 38, gs: 7.5, span: 150, bst: 30, lpb: 900, lps: 3800, lpbst: 1200, bpb: 1000, bps: 2800,
    gb: 0.066, gl: 0.112, gbst: 0.055, cyl: 3, o4b: 0.14, o4l: 0.24, o2g: 2.1, o2t: 'sawtooth',
    o4t: 'square', drive: 1.3, det: 8, lope: 0.008, twb: 1300, tws: 4600, tw2r: 2, twg: 0.036,
    tng: 0.05, up: 0.045, bov: 1.3, twin: 0, pop: 0.3, vtec: 0,
  },
  vice: {
    f0: 44, gs: 8, span: 200, bst: 30, lpb: 1000, lps: 3600, lpbst: 900, bpb: 900, bps: 2300,
    gb: 0.074, gl: 0.118, gbst: 0.05, cyl: 1.5, o4b: 0.2, o4l: 0.26, o2g: 2, o2t: 'sawtooth',
    o4t: 'sawtooth', drive: 1.35, det: 14, lope: 0.026, twb: 2100, tws: 3600, tw2r: 1.5,
    twg: 0.028, tng: 0.036, up: 0.05, bov: 0.9, twin: 1, pop: 0.58, vtec: 0,
  },
  ronin: {
    f0: 54, gs: 9, span: 235, bst: 0, lpb: 1500, lps: 5000, lpbst: 0, bpb: 1400, bps: 3800,
    gb: 0.056, gl: 0.1, gbst: 0, cyl: 2, o4b: 0.26, o4l: 0.32, o2g: 0.9, o2t: 'sawtooth',
    o4t: 'square', drive: 1.5, det: 6, lope: 0, twb: 1500, tws: 4300, tw2r: 2, twg: 0, tng: 0.03,
    up: 0.06, bov: 0, twin: 0, pop: 0.14, vtec: 1, vk: 0.13, vl: 4200,
  },
  aurum: {
    f0: 50, gs: 9, span: 200, bst: 30, lpb: 1100, lps: 4300, lpbst: 1100, bpb: 1200, bps: 3200,
    gb: 0.06, gl: 0.104, gbst: 0.05, cyl: 2, o4b: 0.2, o4l: 0.3, o2g: 1.3, o2t: 'sawtooth',
    o4t: 'square', drive: 1.4, det: 10, lope: 0.012, twb: 1700, tws: 4800, tw2r: 2, twg: 0.044,
    tng: 0.04, up: 0.05, bov: 1.4, twin: 0, pop: 0.4, vtec: 0,
  },
};
