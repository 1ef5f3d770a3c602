// The economy of the token: levels are burned for and count for a day. The game server keeps them.
import { content } from '../../content/content.ts';
import type { UpgradeLevels } from '../../sim/header.ts';
import { T } from '../../ui/translate.ts';
import { wholeTokens } from '../amounts.ts';
import { playerAddress } from '../connection.ts';
import { wholeLevels, type Economy } from './economy.ts';

/** A driver's levels as the server told them. */
export interface GarageRecord extends UpgradeLevels {
  /** Milliseconds of validity left when the answer came, and when that was by the page's own clock. */
  restaMs?: number;
  lidoEm?: number;
}

/** Counted from the moment of the answer, so that a clock set wrong changes nothing. */
function timeLeft(driver: string): number {
  const { restaMs = 0, lidoEm = Date.now() } = globalThis.ZNK_GARAGEM?.[driver] ?? {};
  return Math.max(0, restaMs - (Date.now() - lidoEm));
}

const unheard = (): never => {
  throw new Error(T('The server did not answer. Try again in a moment.'));
};

export const tokens: Economy = {
  currency: '$MUZZO',
  levelPrice: content.QUEIMA.porNivel,
  text: wholeTokens,
  levels: (driver) => wholeLevels(timeLeft(driver) > 0 ? globalThis.ZNK_GARAGEM?.[driver] : undefined),
  timeLeft,
  purse: () => '',
  earned: () => 0,
  ready: () => playerAddress() !== null,
  async buy(piloto, niveis, price) {
    if (!playerAddress()) throw new Error(T('connect your wallet first'));
    const { buyByBurning } = await import('../payments/burn.ts').catch(unheard);
    await buyByBurning({ kind: 'upgrade', what: { piloto, niveis }, price: BigInt(price) });
  },
};
