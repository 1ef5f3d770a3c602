// The game's one door to money: practice credits and the token behind the same operations.
import { fmt, fmtRaw, pot } from '../amounts.ts';
import { CONFIG } from '../config.ts';
import { MockWager } from './mock-wager.ts';
import { MuzzoWager } from './muzzo-wager.ts';
import { rpc } from '../rpc.ts';

export const wager = { CONFIG, MockWager, MuzzoWager, pot, fmt, fmtRaw, rpc };
export type WagerLayer = typeof wager;
