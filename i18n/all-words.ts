// Every text that the game translates. Of two rows for one text the later one counts.
import { accountWords } from './extra/account.ts';
import { ceremony } from './extra/ceremony.ts';
import { appWallets } from './extra/apps.ts';
import { choices } from './extra/choices.ts';
import { circuits } from './extra/circuits.ts';
import { driverLines } from './extra/driver-lines.ts';
import { driverSheet } from './extra/drivers.ts';
import { garage } from './extra/garage.ts';
import { menus } from './extra/menus.ts';
import { raceWords } from './extra/race-words.ts';
import { serverWords } from './extra/server-words.ts';
import { shareWords } from './extra/share.ts';
import { tableRace } from './extra/table-race.ts';
import { tableWords } from './extra/tables.ts';
import { walletWords } from './extra/wallet.ts';
import { markup } from './markup.ts';
import { narration } from './narration.ts';
import { screenWords } from './screen-words.ts';
import type { Words } from './words.ts';

/**
 * Spreads the word tables into one object, once, when the module loads. A clash replaces the whole
 * row, not single languages, and gives no sign of it, so moving a line here can change a
 * translation. For example, the 'GARAGE' row of `ceremony` beats one from `menus` or `garage`, and
 * only `serverWords` could still replace it. Rows are shared with their tables, not copied.
 */
export const allWords: Words = {
  ...screenWords,
  ...narration,
  ...markup,
  ...menus,
  ...raceWords,
  ...circuits,
  ...choices,
  ...driverLines,
  ...driverSheet,
  ...garage,
  ...tableRace,
  ...tableWords,
  ...walletWords,
  ...appWallets,
  ...accountWords,
  ...shareWords,
  ...ceremony,
  ...serverWords,
};
