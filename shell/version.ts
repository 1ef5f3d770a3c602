// The release. BUILD is a date and two more digits. It rises with every release: by that alone open pages hear of one.
export const BUILD = '2027010301';
export const VERSION = '1.32.0';
/** What the apps of the last package hold. They run the game from inside it, so that a new page alone is no news to them. */
export const APP = { appBuild: '2026112702', appVersion: '1.31.0' };
