// The economy without a token: coins lie on the track, and what they buy stays.
import type { UpgradeLevels } from '../../sim/header.ts';
import { toast } from '../../ui/toast.ts';
import { counted, T } from '../../ui/translate.ts';
import { wholeLevels, type Economy } from './economy.ts';
import { deliver } from '../payments/progress.ts';

/** Coins for a level, and for each coin item picked up in a race. */
export const LOJA_PRECO = 100;
export const LOJA_ITEM = 50;

/** Where the coins and the levels bought with them are kept. */
interface Purse {
  coins: number;
  lojaUpg: Record<string, UpgradeLevels>;
}

export function coins(purse: Purse, save: () => void): Economy {
  /** The levels bought: the stored record itself. */
  const lojaNiveis = (driver: string): UpgradeLevels => (purse.lojaUpg[driver] ??= wholeLevels());
  return {
    currency: 'coins',
    levelPrice: LOJA_PRECO,
    text: String,
    levels: (driver) => wholeLevels(lojaNiveis(driver)),
    timeLeft: () => 0,
    purse: () => counted(purse.coins, '1 coin', '{0} coins'),
    earned: (items) => items * LOJA_ITEM,
    ready: () => true,
    async buy(driver, chosen, price) {
      if (purse.coins < price) throw new Error(T('not enough coins'));
      const owned = lojaNiveis(driver);
      for (const key of Object.keys(owned) as (keyof UpgradeLevels)[]) owned[key] = Math.max(owned[key], chosen[key]);
      purse.coins -= price;
      save();
      toast(`${price} ${T('coins spent')}`, 'go');
      deliver('upgrade');
    },
  };
}
