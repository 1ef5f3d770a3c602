// What a track is known for, and how to drive it.
import { SEASON } from '../../content/circuits/circuits.ts';

export interface TrackTheme {
  lema: string;
  /** A tip. */
  dica: string;
}

export const TEMA: Readonly<Record<string, TrackTheme>> = Object.fromEntries(
  SEASON.map(({ track, card }) => [track.id, { lema: card.intro ?? card.circuit, dica: card.tip }]),
);

/** What lies on the road, by its icon. */
export const ITENS: readonly { k: string; n: string; d: string }[] = [
  { k: 'ammo', n: 'HOMING ROCKET', d: '+2 rockets. Hold the lock, fire: 24 damage.' },
  { k: 'drop', n: 'MINE', d: '+2 mines. Drop behind you: 34 damage.' },
  { k: 'nitro', n: 'NITRO', d: 'Refills 55% of the boost tank.' },
  { k: 'repair', n: 'LIFE', d: '+35% health and fixes dents.' },
  { k: 'armor', n: 'ARMOR', d: '+55% plating before health drops.' },
  { k: 'shield', n: 'SHIELD', d: '5 seconds of full protection.' },
  { k: 'muzzo', n: '$MUZZO', d: '+100 $MUZZO each, if you win a ranked race and share it.' },
];
/** In place of the last one, where there is no token. */
export const COIN = { k: 'muzzo', n: 'COIN', d: '+50 coins for your garage.' };
