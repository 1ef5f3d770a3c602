// Levels bought at the table for the race that is about to start: which are paid, which are chosen, what they cost.
import { content } from '../../content/content.ts';
import { UPGRADE_KEYS } from '../../content/prices.ts';
import { economy } from '../../race/upgrades.ts';
import type { UpgradeLevels } from '../../sim/header.ts';
import { messageOf } from '../../ui/attempt.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { repaint } from './actions.ts';
import type { TableDialogState } from './steps.ts';

type Key = (typeof UPGRADE_KEYS)[number];
const { maxNivel, porNivel } = content.QUEIMA;

export const turboPago = ({ piloto }: TableDialogState): UpgradeLevels => economy.levels(piloto);
export const turboResta = ({ piloto }: TableDialogState): number => economy.timeLeft(piloto);

/** The live choice of this table, never below what is paid: that may have grown elsewhere. */
export function turboEscolha(state: TableDialogState): UpgradeLevels {
  const paid = turboPago(state);
  if (!state.turbo || state.turboMesa !== state.mesaId) {
    state.turbo = paid;
    state.turboMesa = state.mesaId;
  }
  for (const key of UPGRADE_KEYS) state.turbo[key] = Math.max(state.turbo[key], paid[key]);
  return state.turbo;
}

/** In base units. */
export function turboCusto(state: TableDialogState): number {
  const [chosen, paid] = [turboEscolha(state), turboPago(state)];
  return UPGRADE_KEYS.reduce((sum, key) => sum + chosen[key] - paid[key], 0) * porNivel;
}

/** A press on a level chooses up to it; on the highest chosen one it takes that back. */
export function turboClique(state: TableDialogState, key: Key, level: number): void {
  const chosen = turboEscolha(state);
  const paid = turboPago(state)[key];
  if (level > paid) chosen[key] = Math.max(paid, Math.min(maxNivel, level === chosen[key] ? level - 1 : level));
}

export function turboMax(state: TableDialogState): void {
  for (const key of UPGRADE_KEYS) turboEscolha(state)[key] = maxNivel;
}

export async function queimarTurbo(state: TableDialogState): Promise<void> {
  const price = turboCusto(state);
  if (state.queimando || price === 0) return;
  state.erro = '';
  if (!playerAddress()) {
    state.erro = 'Connect your wallet first.';
    return repaint(state);
  }
  state.queimando = true;
  const say = (text: string): void => {
    state.aviso = text;
    repaint(state);
  };
  say('approve the burn in your wallet…');
  try {
    const { buyByBurning } = await import('../../wallet/payments/burn.ts');
    const what = { piloto: state.piloto, niveis: { ...turboEscolha(state) }, mesaId: state.mesaId };
    await buyByBurning({ kind: 'upgrade', what, price: BigInt(price) }, say);
    state.turbo = null;
  } catch (error) {
    state.erro = messageOf(error) || 'the burn did not go through';
  }
  state.queimando = false;
  state.aviso = '';
  repaint(state);
}
