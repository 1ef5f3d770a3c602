// The release. BUILD rises with every one, so that no browser pairs a fresh page with old files.
export const BUILD = '2026120201';
export const VERSION = '1.32.0';
