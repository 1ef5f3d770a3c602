// The voice of the player's engine. Its pitch follows the gearbox, so that one can shift by ear.
import { blowoff, pop } from './engine-cracks.ts';
import { openGraph } from './graph.ts';
import { chain, filter, gain, noise, release, shaper, tone } from './nodes.ts';
import { PERFIS, type EngineProfile } from './profiles.ts';
import { state, type EngineVoice } from './state.ts';

/** Balances the engine's body against the music. */
const VOL_MOTOR = 0.579;

export function engineProfile(carId: string): void {
  state.perfil = PERFIS[carId] ?? PERFIS.revolto!;
  if (state.engine) applyProfile(state.engine, state.perfil);
}

/** Builds the voice; it is silent until the first `engineState`. */
export function startEngine(): void {
  const graph = openGraph();
  if (!graph || state.engine) return;
  const { ctx, sfxBus } = graph;
  const { perfil } = state;

  const voice: EngineVoice = {
    o1: tone(ctx, 'sawtooth', 60),
    o2: tone(ctx, perfil.o2t, 30),
    o2g: gain(ctx, perfil.o2g),
    o3: tone(ctx, 'sawtooth', 90),
    o4: tone(ctx, perfil.o4t, 138),
    o4g: gain(ctx, 0.22),
    lp: filter(ctx, 'lowpass', 2000, 2.4),
    ws: shaper(ctx, bodyCurve(perfil.drive)),
    bp: filter(ctx, 'bandpass', 1100, 2.4),
    bpG: gain(ctx, 0.55),
    g: gain(ctx, 0),
    lfo: tone(ctx, 'sine', 9),
    lfoG: gain(ctx, 0),
    tw: tone(ctx, 'sine', 1800),
    tw2: tone(ctx, 'triangle', 3600),
    twG: gain(ctx, 0),
    tn: noise(ctx),
    tbp: filter(ctx, 'bandpass', 3000, 0.9),
    tnG: gain(ctx, 0),
    spool: 0,
    lastLoad: 0,
    tPop: 0,
    tBov: 0,
  };
  const { o1, o2, o2g, o3, o4, o4g, lp, ws, bp, bpG, g, lfo, lfoG, tw, tw2, twG, tn, tbp, tnG } = voice;
  chain(o1, lp, ws, g, sfxBus);
  chain(lp, g);
  chain(o2, o2g, lp);
  chain(o3, lp);
  chain(o4, o4g, lp);
  chain(o1, bp, bpG, g);
  chain(o3, bp);
  chain(lfo, lfoG);
  lfoG.connect(g.gain);
  chain(tw, twG, sfxBus);
  chain(tw2, twG);
  chain(tn, tbp, tnG, sfxBus);
  for (const source of [o1, o2, o3, o4, lfo, tw, tw2, tn]) source.start();

  applyProfile(voice, perfil);
  state.engine = voice;
}

/**
 * The car's state in this frame: `rpm` from 0 to 1 within its gear, `load` the throttle from 0 to 1, `cutting`
 * while a gear change takes the torque away.
 */
export function engineState(rpm: number, load: number, boosting: boolean, gear = 0, cutting = false): void {
  const { ctx, engine: voice, perfil: p } = state;
  if (!ctx || !voice) return;
  const now = ctx.currentTime;
  const boost = boosting ? 1 : 0;

  const step = p.vtec ? Math.min(1, Math.max(0, (rpm - 0.55) / 0.1)) : 0;
  const pitch = (p.f0 + gear * p.gs + rpm * p.span + boost * p.bst) * (1 + (p.vk ?? 0) * step);
  const opening = cutting ? 0.25 : 0.35 + 0.65 * load;
  const body = (p.gb + load * p.gl + boost * p.gbst) * (cutting ? 0.5 : 1) * VOL_MOTOR;

  voice.o1.frequency.setTargetAtTime(pitch, now, 0.035);
  voice.o2.frequency.setTargetAtTime(0.5 * pitch, now, 0.035);
  voice.o3.frequency.setTargetAtTime(1.5 * pitch, now, 0.035);
  voice.o4.frequency.setTargetAtTime(p.cyl * pitch, now, 0.035);
  voice.o4g.gain.setTargetAtTime(p.o4b + load * p.o4l, now, 0.06);
  const brightness = p.lpb + rpm * p.lps * opening + boost * p.lpbst + step * (p.vl ?? 0) * opening;
  voice.lp.frequency.setTargetAtTime(brightness, now, 0.05);
  voice.bp.frequency.setTargetAtTime(p.bpb + rpm * p.bps + 900 * step, now, 0.05);
  voice.g.gain.setTargetAtTime(body, now, 0.05);
  voice.lfoG.gain.setTargetAtTime(rpm < 0.2 && load < 0.25 ? p.lope : 0, now, 0.2);

  const gap = load * (0.25 + 0.75 * rpm) - voice.spool;
  voice.spool += gap * (gap > 0 ? p.up : 0.12);
  const { spool } = voice;
  const whistle = p.twb + spool * p.tws;
  voice.tw.frequency.setTargetAtTime(whistle, now, 0.05);
  voice.tw2.frequency.setTargetAtTime(whistle * p.tw2r, now, 0.05);
  voice.twG.gain.setTargetAtTime(Math.max(0, spool - 0.18) * p.twg, now, 0.06);
  voice.tbp.frequency.setTargetAtTime(2200 + 3800 * spool, now, 0.06);
  voice.tnG.gain.setTargetAtTime(spool ** 2 * p.tng, now, 0.06);

  const liftedOff = voice.lastLoad > 0.7 && load < 0.25;
  if (p.bov > 0 && liftedOff && spool > 0.35 && now - voice.tBov > 0.9) {
    voice.tBov = now;
    blowoff(Math.min(1, spool + 0.2) * p.bov, Boolean(p.twin));
  }
  const overrun = load < 0.12 && rpm > 0.5 && !cutting;
  if (overrun && now - voice.tPop > 0.07 && Math.random() < p.pop) {
    voice.tPop = now;
    pop(rpm);
  }
  voice.lastLoad = load;
}

export function stopEngine(): void {
  if (state.engine) release(state.engine);
  state.engine = null;
}

function applyProfile(voice: EngineVoice, perfil: EngineProfile): void {
  voice.o2.type = perfil.o2t;
  voice.o4.type = perfil.o4t;
  voice.o3.detune.value = perfil.det;
  voice.o2g.gain.value = perfil.o2g;
  voice.ws.curve = bodyCurve(perfil.drive);
  voice.lfo.frequency.value = perfil.lope > 0.015 ? 6.5 : 9;
}

const bodyCurve = (drive: number): Float32Array<ArrayBuffer> =>
  Float32Array.from({ length: 257 }, (_, i) => Math.tanh(((i - 128) / 128) * drive) * 0.97);
