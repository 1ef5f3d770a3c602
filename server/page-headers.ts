// What every page is served with: whatever gets into one can neither load nor tell strangers anything, and no other site can
// lay it under its own.

/** Wallets on the same phone or computer are reached there, and so is a developer's server. */
const HERE = 'http://localhost:* http://127.0.0.1:*';

/** `server` is the origin of the game server. */
export function pageHeaders(server: string): Record<string, string> {
  const known = `'self' ${server} ${HERE}`;
  const policy = {
    'default-src': known,
    // Pages set up their first moments and their look themselves, and so do wallets' extensions.
    'script-src': "'self' 'unsafe-inline'",
    'style-src': "'self' 'unsafe-inline'",
    'img-src': `${known} data: blob:`,
    // Not every browser takes a line to the page's own server for its own.
    'connect-src': `${known} ${server.replace(/^http/, 'ws')} ${HERE.replaceAll('http', 'ws')}`,
    // So Firefox opens a wallet's app on phones.
    'frame-src': 'solana-wallet:',
    'frame-ancestors': "'none'",
    'object-src': "'none'",
    'base-uri': "'self'",
  };
  return {
    'content-security-policy': Object.entries(policy).map((rule) => rule.join(' ')).join('; '),
    'referrer-policy': 'no-referrer',
  };
}
