// All that the sponsors' page says: its own texts, those of the dialogs that it shares with the game, and the server's.
import { menus } from '../../../i18n/extra/menus.ts';
import { serverWords } from '../../../i18n/extra/server-words.ts';
import { sponsorWords } from '../../../i18n/extra/sponsors.ts';
import { walletWords } from '../../../i18n/extra/wallet.ts';
import type { Words } from '../../../i18n/words.ts';

const CONNECT = 'connect your wallet first';

export const pageWords: Words = { [CONNECT]: menus[CONNECT]!, ...serverWords, ...walletWords, ...sponsorWords };
