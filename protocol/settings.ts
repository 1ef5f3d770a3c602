// What whoever serves the page tells it. The settings stand in the page itself, never in an answer of the server: so a
// server that answers wrongly can neither redirect a payment nor name another token.

const NONE = {
  /** Base of every request to the game server, without a slash at its end. Empty: there is no server. */
  server: '',
  /** The chain's JSON-RPC endpoint for the browser. It may carry an access key: it belongs in no log and no message. */
  rpc: '',
  /** The game token. */
  mint: '',
  /** Where entries and sponsors pay to. Empty: nobody can. */
  treasury: '',
  /** Origins of the block explorer and of the token's launch site. */
  explorer: '',
  launchSite: '',
  /** The chain is a test chain inside the game server: the test wallet is offered, its tokens are worth nothing. */
  testChain: false,
  /** Races for the real token, until the server's own switches are known. */
  wagers: false,
  /** The server pays prizes. */
  payouts: false,
  /** Address of the game in links that players share, with a slash at its end. Empty: the page's own. */
  game: '',
  /** The maker's web site and account on X, as title and sponsors' page link to them. */
  site: '',
  account: '',
  /** Address of the privacy policy. */
  privacy: '',
  /** For the apps, which carry the page in them: where the newest build is told, and where the Android app is had. */
  release: '',
  androidApp: '',
  /** Where players post to. */
  x: 'https://x.com/',
  telegram: 'https://t.me/',
  whatsapp: 'https://wa.me/',
  facebook: 'https://www.facebook.com/',
  reddit: 'https://www.reddit.com/',
  instagram: 'https://www.instagram.com/',
  /** Who knows the weather at the circuits: the game server, as `server`. Empty: nobody is asked, and races draw their weather. */
  weather: '',
};

export type Settings = Readonly<typeof NONE>;

/** The element of the page that holds them as JSON. */
export const SETTINGS_ID = 'settings';
/** As `server`, `rpc` and `weather`: whoever serves the page answers there too. */
export const SAME_ORIGIN = '/';

/** Reads them from the page. What is missing or of another kind is empty; without `server` nothing is ever asked. */
export function readSettings(json: string | null | undefined, pageOrigin: string): Settings {
  const given = parse(json);
  const settings: Record<string, unknown> = { ...NONE };
  for (const [name, none] of Object.entries(NONE)) {
    if (typeof given[name] === typeof none) settings[name] = given[name];
  }
  for (const name of ['server', 'rpc', 'weather']) if (settings[name] === SAME_ORIGIN) settings[name] = pageOrigin;
  settings['server'] = String(settings['server']).replace(/\/+$/, '');
  return Object.freeze(settings) as Settings;
}

/** Puts them into a page, in place of those that it has. */
export function writeSettings(page: string, settings: Partial<Settings>): string {
  const json = JSON.stringify(settings).replaceAll('<', '\\u003c');
  return page.replace(new RegExp(`(id="${SETTINGS_ID}"[^>]*>)[^<]*`), (_, start: string) => start + json);
}

function parse(json: string | null | undefined): Record<string, unknown> {
  try {
    return Object(JSON.parse(json || '{}')) as Record<string, unknown>;
  } catch {
    return {};
  }
}
