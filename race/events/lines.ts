// What the cats say and what the announcer says. English is the source of every line; the dictionaries hold its translations.

export type Moment = 'apanhou' | 'explodiu' | 'abateu';

/**
 * By driver: hit, wiped out, having wiped out another. A line's place in its list is the number of its recording,
 * so new lines go to the end.
 */
export const BARKS: Readonly<Record<string, Readonly<Record<Moment, readonly string[]>>>> = {
  muzzo: {
    apanhou: ['MY INSURANCE!', 'THAT PAINT WAS ON CREDIT!', 'WHO PAYS FOR THIS?', 'NOT THE DOORS! I RENT THE DOORS!'],
    explodiu: ['THERE GOES THE RENT!', 'BACK TO ZERO. AGAIN.', 'I JUST PAID THAT OFF!'],
    abateu: ['SEND THE BILL TO HIM!', 'FINALLY, A PROFIT!', 'BUY HIGH, CRASH LOW!'],
  },
  whale: {
    apanhou: ['DO YOU KNOW WHO I AM?', 'I OWN THIS ROAD.', 'MY LAWYERS FELT THAT.'],
    explodiu: ['I WILL BUY THIS TRACK AND CLOSE IT.', 'I HAVE NINE MORE CARS.'],
    abateu: ['SMALL FISH.', 'I MOVED THE MARKET.', 'PARK SOMEWHERE ELSE.'],
  },
  mev: {
    apanhou: ['ERROR 418', 'DAMAGE WITHIN TOLERANCE.', 'IMPACT LOGGED.'],
    explodiu: ['REBOOT REQUIRED.', 'UNEXPECTED END OF CAR.', 'SAVING STATE.'],
    abateu: ['SANDWICH SERVED', 'OPPONENT REMOVED.', 'I SAW THAT BEFORE YOU DID.'],
  },
  luna: {
    apanhou: ['NOT THE PAINT!', 'WATCH THE LASHES!', 'RUDE!'],
    explodiu: ['AND I STILL LOOK GREAT.', 'MY GOOD SIDE!'],
    abateu: ['BYE, DARLING', 'TOO SLOW, SWEETIE.', 'SMILE FOR THE CAMERA!'],
  },
  ronin: {
    apanhou: ['IS THAT ALL?', 'A SCRATCH.', 'HMPF.'],
    explodiu: ['AN HONOURABLE END.', 'THE SOUP GETS COLD.'],
    abateu: ['ONE CUT.', 'SIT DOWN.', 'DINNER IS READY.'],
  },
  paws: {
    apanhou: ['STILL, WITH CLASS', 'HOW VERY COMMON.', 'MIND THE DIAMONDS.'],
    explodiu: ['I NEVER SELL.', 'A TEMPORARY LOSS.'],
    abateu: ['AFTER ME, PLEASE.', 'NOTHING PERSONAL, DEAR.', 'CHARMED, I AM SURE.'],
  },
};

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
