// Upgrade levels: which count now, which are chosen, what they cost.
import { UPGRADE_KEYS } from '../content/prices.ts';
import type { UpgradeLevels } from '../sim/header.ts';
import { coins } from '../wallet/economy/coins.ts';
import type { Economy } from '../wallet/economy/economy.ts';
import { tokens } from '../wallet/economy/tokens.ts';
import { profile, save } from './profile.ts';
import { state } from './state.ts';

/** The page's money, chosen here and nowhere else. */
export const economy: Economy = globalThis.ZNK_LOJA ? coins(profile, save) : tokens;

/** The levels that count now for a driver. */
export const niveisDoPiloto = (driver: string): UpgradeLevels => economy.levels(driver);
export const upgPagos = (): UpgradeLevels => economy.levels(state.driver);

/** Milliseconds for which the chosen driver's levels still count. */
export const upgResta = (): number => economy.timeLeft(state.driver);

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

/** What the choice still costs. */
export function upgCustoAberto(): number {
  const chosen = upgEscolha();
  const paid = upgPagos();
  const open = UPGRADE_KEYS.reduce((sum, key) => sum + Math.max(0, chosen[key] - paid[key]), 0);
  return open * economy.levelPrice;
}

/** Lets the choice follow levels that changed, except where the player has chosen anew since `before`. */
export function followPaid(before: UpgradeLevels): void {
  const chosen = upgEscolha();
  const paid = upgPagos();
  for (const key of UPGRADE_KEYS) {
    chosen[key] = chosen[key] === before[key] ? paid[key] : Math.max(chosen[key], paid[key]);
  }
}
