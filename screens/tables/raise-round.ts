// The rules of a raise round: three raises at most, each answered with an amount between the entry and five times as much.
// Amounts are whole tokens.
import { clamp } from '../../maths/numbers.ts';
import { shortTokens } from './amounts.ts';

export const TETO_MULT = 5;
export const ROUNDS = 3;
/** Shares of the base: the least that a raise adds, what each round adds to that, what chance adds, and the grid of amounts. */
const STEP = { least: 0.25, round: 0.45, chance: 0.4, grid: 0.05 };

export interface RaiseSeat {
  id: string;
  nome: string;
  /** Its last amount. */
  valor: number;
  /** It has just raised, or answered. */
  ativo: boolean;
}

export interface Round {
  base: number;
  teto: number;
  /** The highest raise so far. */
  atual: number;
  /** What the player last agreed to; 0 before. */
  minha: number;
  /** Raises so far. */
  rodada: number;
  euId: string;
  mesa: RaiseSeat[];
}

export const teto = (base: number): number => Math.round(base) * TETO_MULT;
export const fmt = (tokens: number): string => shortTokens(Math.round(tokens));

/** An amount as players type it, "12,5k"; NaN for whatever else. A second point ends the number. */
export function parseNum(text: string): number {
  const typed = text.toLowerCase().replace(/[^\d.,km]/g, '').replaceAll(',', '.');
  const [, digits, unit] = /^([\d.]+)([km]?)$/.exec(typed) ?? [];
  return Math.round(parseFloat(digits ?? '') * (unit === 'k' ? 1e3 : unit === 'm' ? 1e6 : 1));
}

export function deal(base: number, euId: string, players: readonly { id: string; nome: string }[]): Round {
  const entry = Math.max(1, Math.round(base));
  const mesa = players.map(({ id, nome }) => ({ id, nome, valor: id === euId ? entry : 0, ativo: false }));
  return { base: entry, teto: teto(entry), atual: entry, minha: 0, rodada: 0, euId, mesa };
}

/** The next one in turn raises; null when the round is over. */
export function raise(round: Round, random: () => number): { by: RaiseSeat; target: number; added: number } | null {
  const { base, mesa, euId, atual } = round;
  const others = mesa.filter(({ id }) => id !== euId);
  if (others.length === 0 || round.rodada >= ROUNDS || atual >= round.teto) return null;
  round.rodada += 1;
  const by = others[(round.rodada - 1) % others.length]!;
  light(round, by);
  const step = base * (STEP.least + round.rodada * STEP.round + random() * STEP.chance);
  const grid = STEP.grid * base;
  const target = Math.min(round.teto, Math.round((atual + step) / grid) * grid);
  if (target <= atual) return null;
  round.atual = by.valor = target;
  return { by, target, added: target - atual };
}

/** What covering for less may cost: always less than the raise, and never less than the base. */
export function coverRange({ base }: Round, target: number): { min: number; max: number; step: number } {
  const step = Math.round(STEP.grid * base);
  return { min: base, max: Math.max(base, target - step), step: Math.max(1, step) };
}

/** The player's answer, within its bounds. */
export function agree(round: Round, amount: number): number {
  const agreed = clamp(Math.round(amount), round.base, round.teto);
  round.minha = agreed;
  round.atual = Math.max(round.atual, agreed);
  const own = round.mesa.find(({ id }) => id === round.euId);
  if (own) own.valor = agreed;
  light(round, own);
  return agreed;
}

export function light({ mesa }: Round, lit?: RaiseSeat): void {
  for (const seat of mesa) seat.ativo = seat === lit;
}

/** How many times the base: 1.7, 2, 4.35 */
export const ratio = (amount: number, base: number): string => String(Number((amount / base).toFixed(2)));
