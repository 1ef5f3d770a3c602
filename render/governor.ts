// When a device cannot hold the frame rate, the picture gives up decoration before it gives up smoothness.

import type { Race } from '../sim/race.ts';
import { isTouch } from '../ui/page.ts';
import { local } from '../ui/store.ts';

export interface GovernorState {
  /** Frame intervals of the window, their sum, and when it began; all times in milliseconds. */
  n: number;
  soma: number;
  ini: number;
  /** 0 draws everything, 4 the least. */
  nivel: number;
  /** Good and bad windows in a row. */
  folga: number;
  ruim: number;
  /** Good windows that lead from level 1 to 0, and from 2 to 1. */
  recuo: number;
  recuo2: number;
  /** When the level last went from 2 to 1. */
  voltou: number;
  /** Reported frame costs of the window: sum and count. */
  custoS: number;
  custoN: number;
  /** Touch devices are judged in shorter windows. */
  rapido: boolean;
  race: Race | null;
  /** When that race was first seen running, 0 before. */
  desde: number;
  /** When the last frame began. */
  ult: number;
}

type PerformanceMode = 'auto' | 'alto' | 'equil' | 'eco' | 'min';

/** What a level of detail changes. */
interface DetailLevel {
  quality: 0 | 1;
  cap30: boolean;
  minimo: boolean;
  maxParticles: number;
}

export const LEVELS: readonly DetailLevel[] = [
  { quality: 1, cap30: false, minimo: false, maxParticles: 620 },
  { quality: 0, cap30: false, minimo: false, maxParticles: 620 },
  { quality: 0, cap30: true, minimo: false, maxParticles: 400 },
  { quality: 0, cap30: true, minimo: false, maxParticles: 220 },
  { quality: 0, cap30: true, minimo: true, maxParticles: 120 },
];

/** Modes that hold one level. */
const HELD: Partial<Record<PerformanceMode, number>> = { alto: 0, eco: 3, min: 4 };
const FIRST: Record<PerformanceMode, number> = { auto: 0, alto: 0, equil: 1, eco: 3, min: 4 };

const GRACE = 2500;
/** A longer gap is a hidden tab, not a slow frame. */
const LONGEST_SAMPLE = 250;
const BOUNCE = 30_000;
const LAST_LEVEL = 'znk2_gov_ult2';

function modoDesemp(): PerformanceMode {
  const stored = local.get('znk2_desemp') ?? '';
  return Object.hasOwn(FIRST, stored) ? (stored as PerformanceMode) : 'auto';
}

export function newGovernor(now: number): GovernorState {
  const mode = modoDesemp();
  const last = mode === 'auto' ? Number.parseInt(local.get(LAST_LEVEL) ?? '', 10) || 0 : 0;
  return {
    n: 0,
    soma: 0,
    ini: now,
    // One below the last visit's level: it need not step down through a whole race again.
    nivel: last >= 2 ? Math.min(4, last) - 1 : FIRST[mode],
    folga: 0,
    ruim: 0,
    recuo: 5,
    recuo2: 10,
    voltou: -1e9,
    custoS: 0,
    custoN: 0,
    rapido: isTouch(),
    race: null,
    desde: 0,
    ult: 0,
  };
}

export function rememberLevel(level: number): void {
  if (modoDesemp() !== 'auto') return;
  local.set(LAST_LEVEL, String(level));
}

/** A picture that stands still: neither this frame nor the way to the next one tells how fast the device is. */
export function rest(gov: GovernorState | null): void {
  if (gov) gov.ult = 0;
}

/** Takes the frame that begins `now` into account, and sets the level that it leads to. */
export function judge(gov: GovernorState, now: number, race: Race | null): void {
  if (gov.race !== race) {
    gov.race = race;
    gov.desde = 0;
  }
  // Countdowns stall on decoding pictures; that says nothing about the device.
  const racing = race?.state === 'racing';
  if (racing && gov.desde === 0) gov.desde = now;
  if (!racing || now - gov.desde < GRACE) {
    if (!racing) gov.desde = 0;
    gov.ult = racing ? now : 0;
    restart(gov, now);
    return;
  }
  if (gov.ult !== 0 && now - gov.ult < LONGEST_SAMPLE) {
    gov.soma += now - gov.ult;
    gov.n += 1;
  }
  gov.ult = now;
  if (now - gov.ini < (gov.rapido ? 1000 : 2000)) return;

  const samples = gov.n;
  const interval = samples > 0 ? gov.soma / samples : 0;
  const cost = gov.custoN > 0 ? gov.custoS / gov.custoN : 0;
  restart(gov, now);
  const mode = modoDesemp();
  const floor = mode === 'equil' ? 1 : 0;
  const wanted = HELD[mode] ?? (LEVELS[gov.nivel]!.cap30 ? byCost(gov, cost, now) : byInterval(gov, interval, samples, floor));
  const level = Math.min(4, Math.max(floor, wanted));
  // A device that leaves the cap and soon falls back waits twice as long the next time.
  if (gov.nivel === 1 && level === 2 && now - gov.voltou < BOUNCE) gov.recuo2 = Math.min(80, gov.recuo2 * 2);
  gov.nivel = level;
}

function restart(gov: GovernorState, now: number): void {
  gov.n = 0;
  gov.soma = 0;
  gov.custoS = 0;
  gov.custoN = 0;
  gov.ini = now;
}

/** Frames come as fast as they can: their distance tells how the device does. */
function byInterval(gov: GovernorState, mean: number, samples: number, floor: number): number {
  if (samples >= 8 && mean > 24) {
    gov.folga = 0;
    gov.ruim += 1;
    if (mean <= 33 && gov.ruim < 2) return gov.nivel;
    gov.ruim = 0;
    return gov.nivel + 1;
  }
  gov.ruim = 0;
  if (gov.nivel <= floor || mean >= 18) {
    gov.folga = 0;
    return gov.nivel;
  }
  return goodWindow(gov, gov.recuo);
}

/** The cap sets the distance of frames: only their cost tells anything. */
function byCost(gov: GovernorState, cost: number, now: number): number {
  const { nivel } = gov;
  if (nivel === 2 && cost > 26) {
    gov.folga = 0;
    return 3;
  }
  if (nivel === 3 && cost > 24) {
    gov.folga = 0;
    gov.ruim += 1;
    if (gov.ruim < 2) return nivel;
    gov.ruim = 0;
    return 4;
  }
  if (nivel === 4 && cost < 11) {
    gov.ruim = 0;
    return goodWindow(gov, 10);
  }
  if (nivel === 3 && cost < 16) {
    gov.ruim = 0;
    return goodWindow(gov, 8);
  }
  if (nivel === 2 && cost < 9) {
    const level = goodWindow(gov, gov.recuo2);
    if (level === 1) gov.voltou = now;
    return level;
  }
  gov.folga = 0;
  return nivel;
}

/** One level richer once `needed` good windows have come in a row. */
function goodWindow(gov: GovernorState, needed: number): number {
  gov.folga += 1;
  if (gov.folga < needed) return gov.nivel;
  gov.folga = 0;
  return gov.nivel - 1;
}
