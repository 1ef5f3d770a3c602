// What the cats say and what the announcer says. English is the source of every line; the dictionaries hold its translations.

import { CAST, type Moment } from '../../content/drivers.ts';

export type { Moment };

export const BARKS: Readonly<Record<string, Readonly<Record<Moment, readonly string[]>>>> = Object.fromEntries(
  CAST.map(({ id, lines }) => [id, lines]),
);

/** For drivers without lines of their own. */
export const BARKS_PADRAO: Readonly<Record<Moment, readonly string[]>> = {
  apanhou: ['OW!', 'THAT HURTS!'],
  explodiu: ['CLASSIC'],
  abateu: ['REKT!'],
};

/** `{a}` is the victim or the leader, `{b}` the attacker. */
export const LINES = {
  wipeout: [
    '{a} IS TOAST!',
    '{a} GOT REKT!',
    '{a} IS LIQUIDATED!',
    'SCRATCH ONE {a}!',
    '{a} WENT TO ZERO!',
    '{a} IS EXIT LIQUIDITY!',
  ],
  wipeoutBy: [
    '{b} TAKES OUT {a}!',
    '{b} SENDS {a} TO ZERO!',
    '{b} RUGGED {a}!',
    '{b} LIQUIDATES {a}!',
    '{b} JUST DUMPED ON {a}!',
  ],
  playerKill: ["THAT'S A TAKEDOWN!", 'YOU RUGGED THEM!', 'CLEAN LIQUIDATION!', "SOMEBODY'S BAGS ARE LIGHTER!"],
  playerDown: ['YOU GOT REKT!', 'DOWN BAD!', 'STRAIGHT TO ZERO!', 'SHAKE IT OFF!'],
  lead: ['{a} TAKES THE LEAD!', '{a} IS PRINTING!', '{a} IS IN FRONT!', '{a} MOVES THE CHART!'],
  overtake: ['NICE MOVE!', 'UP ONE!', 'CLIMBING!', "THAT'S THE LINE!"],
  lost: ['YOU DROPPED A PLACE!', 'THEY GOT YOU!', 'HOLD YOUR LINE!'],
  drift: ['SIDEWAYS!', 'LOOK AT THAT ANGLE!', "SMOKE 'EM!", 'BEAUTY FUELS CHAOS!'],
  final: ['FINAL LAP!', 'LAST LAP - SEND IT!', 'ONE TO GO!'],
} as const;
