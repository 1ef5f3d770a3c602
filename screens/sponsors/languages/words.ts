// All that the sponsors' page says: its own texts, and those of the dialogs that it shares with the game.
import { menus } from '../../../i18n/extra/menus.ts';
import { sponsorWords } from '../../../i18n/extra/sponsors.ts';
import { walletWords } from '../../../i18n/extra/wallet.ts';
import type { Words } from '../../../i18n/words.ts';

const CONNECT = 'connect your wallet first';

export const pageWords: Words = { [CONNECT]: menus[CONNECT]!, ...walletWords, ...sponsorWords };
