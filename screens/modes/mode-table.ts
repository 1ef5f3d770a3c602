// The three ways to race, as their doors tell about them. English; translated where it is painted.
import type { ModeChoice } from '../../race/neighbours.ts';

export type Chosen = (choice: ModeChoice) => void;

export interface Mode {
  id: ModeChoice;
  n: string;
  sob: string;
  tag: string;
  /** What stands after " · " is set small. */
  nome: string;
  /** Row of the picture, of 960, above which the cars stand. */
  ancora: number;
  head: string;
  desc: string;
  /** The large headline, and the line below it. */
  dest: [big: string, small: string];
  /** Risk, competition and reward, of 5. */
  comp: [number, number, number];
  chip: string;
  cta: string;
  feats: string[];
  /** The last of them is a warning. */
  warns?: true;
  /** Players, risk, reward, ranking; with `!` those that stand out. */
  meta: [string, string, string, string];
}

export const META = ['PLAYERS', 'RISK', 'REWARD', 'RANKING'] as const;
export const COMPARED = ['RISK', 'COMPETITION', 'REWARD'] as const;

export const MODOS: readonly Mode[] = [
  {
    id: 'treino', n: '01', sob: 'FREE', tag: 'FREE PLAY', nome: 'PRACTICE', ancora: 548,
    head: 'RACE WITHOUT PRESSURE.',
    desc: 'Learn the tracks, test cars and sharpen your driving with no ranking and no risk.',
    dest: ['NO RISK', 'NOTHING LEAVES YOUR WALLET'], comp: [1, 2, 0], chip: 'SAFE MODE', cta: 'PLAY PRACTICE',
    feats: ['The whole season', 'Every car available', 'upgrades from your own garage', 'No ranking', 'No $MUZZO at stake'],
    meta: ['SOLO', 'NONE', 'NONE', 'NO'],
  },
  {
    id: 'arcade', n: '02', sob: 'RANKED', tag: 'COMPETITIVE', nome: 'ARCADE · RANKED', ancora: 792,
    head: 'RACE. SCORE. CLIMB THE RANKING.',
    desc: 'Free. Server-verified races earn championship points on the arcade ranking.',
    dest: ['TOP 3', '100,000 $MUZZO EACH · SEASON'], comp: [2, 5, 4], chip: 'RANKED', cta: 'ENTER THE RANKING',
    feats: ['Same grid for everyone', 'No upgrades', 'Worldwide arcade ranking', 'Official season', 'needs your wallet and driver profile'],
    meta: ['VS EVERYONE', 'LOW', 'SEASONAL!', 'GLOBAL!'],
  },
  {
    id: 'real', n: '03', sob: 'PVP', tag: 'HIGH STAKES', nome: 'REAL WAGER · $MUZZO', ancora: 530,
    head: 'DRIVE FOR THE PRIZE.',
    desc: 'Against other players. Everyone puts in the same $MUZZO, the winner takes the pot.',
    dest: ['{n}% FEE', 'PLAYER-FUNDED PRIZE POOL'], comp: [5, 5, 5], chip: '$MUZZO ON THE LINE', cta: 'ENTER THE WAGER',
    feats: [
      'Real-time PvP', 'Same stake for everyone',
      'the prize comes from the players, not from the house', 'quitting mid-race forfeits your $MUZZO',
    ],
    warns: true,
    meta: ['PVP!', 'HIGH!', '$MUZZO!', 'GLOBAL'],
  },
];

export const ORDEM = MODOS.map(({ id }) => id);
