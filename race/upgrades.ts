// Upgrade levels: which count now, which are chosen, what they cost. They are bought for a day, in the store build for good.
import { content } from '../content/content.ts';
import type { UpgradeLevels } from '../sim/header.ts';
import { profile } from './profile.ts';
import { state } from './state.ts';

/** Store build: coins for a level, and for each coin item picked up in a race. */
export const LOJA_PRECO = 100;
export const LOJA_ITEM = 50;

const KEYS = ['engine', 'tires', 'armor', 'nitro'] as const;

/** A driver's levels as the server told them. */
export interface GarageRecord extends UpgradeLevels {
  /** Milliseconds of validity left when the answer came, and when that was by the page's own clock. */
  restaMs?: number;
  lidoEm?: number;
}

const levels = (from?: Partial<UpgradeLevels>): UpgradeLevels => {
  const level = (key: keyof UpgradeLevels): number => Math.trunc(Number(from?.[key])) || 0;
  return { engine: level('engine'), tires: level('tires'), armor: level('armor'), nitro: level('nitro') };
};

/** The levels that count now for a driver. */
export function niveisDoPiloto(driver: string): UpgradeLevels {
  if (globalThis.ZNK_LOJA) return levels(lojaNiveis(driver));
  return levels(timeLeft(driver) > 0 ? globalThis.ZNK_GARAGEM?.[driver] : undefined);
}

export const upgPagos = (): UpgradeLevels => niveisDoPiloto(state.driver);

/** Milliseconds for which the chosen driver's levels still count. */
export const upgResta = (): number => (globalThis.ZNK_LOJA ? 0 : timeLeft(state.driver));

/** Counted from the moment of the answer, so that a clock set wrong changes nothing. */
function timeLeft(driver: string): number {
  const { restaMs = 0, lidoEm = Date.now() } = globalThis.ZNK_GARAGEM?.[driver] ?? {};
  return Math.max(0, restaMs - (Date.now() - lidoEm));
}

/** 4h05, 12min or 40s: short enough for a button. */
export function upgRelogio(ms: number): string {
  if (ms <= 0) return '';
  const seconds = Math.floor(ms / 1000);
  const hours = Math.floor(seconds / 3600);
  const minutes = Math.floor((seconds % 3600) / 60);
  if (hours > 0) return `${hours}h${String(minutes).padStart(2, '0')}`;
  return minutes > 0 ? `${minutes}min` : `${seconds}s`;
}

/** The levels chosen for the driver: the live record, edited in place. */
export function upgEscolha(): UpgradeLevels {
  if (!state.upgEscolha || state.upgDono !== state.driver) {
    state.upgEscolha = upgPagos();
    state.upgDono = state.driver;
  }
  return state.upgEscolha;
}

/** What one level costs: base units, or coins in the store build. */
export const levelPrice = (): number => (globalThis.ZNK_LOJA ? LOJA_PRECO : content.QUEIMA.porNivel);

/** What the choice still costs. */
export function upgCustoAberto(): number {
  const chosen = upgEscolha();
  const paid = upgPagos();
  const open = KEYS.reduce((sum, key) => sum + Math.max(0, chosen[key] - paid[key]), 0);
  return open * levelPrice();
}

/** The levels bought with coins: the stored record itself. */
export function lojaNiveis(driver: string): UpgradeLevels {
  return (profile.lojaUpg[driver] ??= levels());
}
