// What upgrades cost and how they are paid: in the token, or in coins where the game is sold without one. The page has one
// of the two forms for its whole life.
import type { UpgradeLevels } from '../../sim/header.ts';

export interface Economy {
  /** Stands after every amount. */
  readonly currency: '$MUZZO' | 'coins';
  /** Of one upgrade level. Prices are whole numbers: base units, or coins. */
  readonly levelPrice: number;
  /** An amount in few characters. */
  text(amount: number): string;
  /** The levels of a driver that count now. */
  levels(driver: string): UpgradeLevels;
  /** Milliseconds for which they still count; 0 for those that stay. */
  timeLeft(driver: string): number;
  /** What the player has to spend, where it belongs beside the price. */
  purse(): string;
  /** Coins for the items that a race's player picked up. */
  earned(items: number): number;
  /** Somebody can pay: a wallet is connected, or none is needed. */
  ready(): boolean;
  /** Resolves once the levels count. Rejects with a message for the player. */
  buy(driver: string, levels: UpgradeLevels, price: number): Promise<void>;
}

/** Whole levels, whatever was stored or sent. */
export function wholeLevels(from?: Partial<UpgradeLevels>): UpgradeLevels {
  const level = (key: keyof UpgradeLevels): number => Math.trunc(Number(from?.[key])) || 0;
  return { engine: level('engine'), tires: level('tires'), armor: level('armor'), nitro: level('nitro') };
}
