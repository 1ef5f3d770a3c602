// What whoever serves the page has told it.

import { readSettings, SETTINGS_ID } from '../protocol/settings.ts';

export const settings = readSettings(globalThis.document?.getElementById(SETTINGS_ID)?.textContent, globalThis.location?.origin ?? '');
