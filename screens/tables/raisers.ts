// How the drivers of a raise round mock the player, and the colour of their chips.

interface Raiser {
  color: string;
  taunts: readonly string[];
}

export const RAISERS: Readonly<Record<string, Raiser | undefined>> = {
  whale: { color: '#31D0FF', taunts: ['THAT IS POCKET CHANGE.', 'I DO NOT EVEN FEEL IT.', 'RAISE OR LEAVE.'] },
  mev: { color: '#28E9FF', taunts: ['I RAN THE NUMBERS. YOU LOSE.', 'FAVOURABLE ODDS.', 'RAISING THE BLOCK.'] },
  luna: { color: '#FF2BD1', taunts: ['COWARDICE IS UGLY, LOVE.', 'LET US MAKE IT INTERESTING.', 'RAISE IT FOR ME.'] },
  ronin: { color: '#FF3B4E', taunts: ['TOO LITTLE.', 'DOUBLE IT.', 'NO FEAR.'] },
  paws: { color: '#FFF0C8', taunts: ['WITH RESPECT: RAISE.', 'THAT IS A TIP.', 'ELEGANCE COSTS.'] },
  muzzo: { color: '#FFC53D', taunts: ['MUZZO BUT IN.', 'MIGHT WORK.', 'ALL IN, AS ALWAYS.'] },
};

/** For a driver without a row. */
export const ANYBODY: Raiser = RAISERS['muzzo']!;
export const OWN_CHIPS = '#D5AA50';
