// The server's settings. Addresses, keys and passwords come from the environment, never from the source.
import { getDotPath, isValiError } from 'valibot';
import boards from '../content/boards.json' with { type: 'json' };
import type { Board } from '../protocol/board-catalogue.ts';
import type { Settings } from '../protocol/settings.ts';
import { checked, WrongSetting } from './environment.ts';
import { readSignUp, type SignUp } from './leads/providers.ts';
import type { Networks } from './ranked/posts.ts';

export interface Setup {
  /** Where the server listens; without a host on every address of this machine. */
  port?: number;
  host?: string | undefined;
  /** Where the other servers reach this one. */
  peer?: string | undefined;
  /** Proxies in front of the server that tell for whom they ask, and how they were asked. */
  proxies?: number;
  /** Folder for the database and the test chain; without it all is forgotten at the end. */
  data?: string | undefined;
  /** Address of a Postgres. Several servers may share it. */
  database?: string | undefined;
  /** JSON-RPC address of a node of the chain; without it the server runs a test chain of its own. */
  node?: string | undefined;
  /** The game token on that chain. */
  mint?: string;
  /** Where players pay to, and in base58 the key that pays the prizes from there. */
  treasury?: string;
  treasuryKey?: string | undefined;
  /** Slots until a transaction on the test chain is final. */
  finality?: number;
  /** Whoever opens the server runs its jobs too. */
  idle?: boolean;
  /** Sites that may use this server; without them every one may. */
  origins?: string[] | undefined;
  /** Whole tokens that the treasury gives in 24 hours for players whom others brought, and as much again for shared races. */
  bonusBudget?: number;
  /** Answers {"usdt": price of one token}. */
  priceFeed?: string | undefined;
  /** The forecast service's address up to the places, with its key. Without it races draw their weather. */
  weather?: string | undefined;
  /** Of a table's race; the track's without it. */
  laps?: number;
  /** Where players post for a bonus. */
  networks?: Networks;
  /** Without it nobody has to sign up. */
  signUp?: SignUp | undefined;
  /** Boards beside the tracks that can be rented. */
  boards?: Board[];
  /** What wallet apps are told about the Android app of this site. */
  assetLinks?: object[];
  /** What pages are told besides. */
  page?: Partial<Settings>;
}

const NETWORKS = 't.me x.com=https://publish.x.com/oembed?url= twitter.com=https://publish.x.com/oembed?url=';

/** Final after two seconds: a player on the test chain has other things to do. */
const QUICK = 5;

/** Throws a `WrongSetting` before anything has started. */
export function readSetup(environment: NodeJS.ProcessEnv): Setup {
  const settings = checked(environment);
  const { PORT = '8787', HOST, PEER_ADDRESS, PROXIES, DATA = 'data', DATABASE_URL, SOLANA_RPC, TREASURY_KEY } = settings;
  const { GAME_ORIGINS, PRICE_FEED, WEATHER, SHARE_NETWORKS = NETWORKS, SIGN_UP, BONUS_BUDGET } = settings;
  const { mint, treasury, ...page } = readFacts(settings);
  return {
    port: Number(PORT),
    host: HOST,
    peer: PEER_ADDRESS,
    proxies: Number(PROXIES ?? 0),
    // Where both are elsewhere, nothing is kept here.
    data: DATABASE_URL && SOLANA_RPC ? undefined : DATA,
    database: DATABASE_URL,
    node: SOLANA_RPC,
    mint,
    treasury,
    treasuryKey: TREASURY_KEY,
    finality: QUICK,
    origins: GAME_ORIGINS?.split(',').map((origin) => origin.trim()),
    ...(BONUS_BUDGET && { bonusBudget: Number(BONUS_BUDGET) }),
    priceFeed: PRICE_FEED,
    weather: WEATHER,
    networks: Object.fromEntries(SHARE_NETWORKS.trim().split(/\s+/).map((network) => network.split(/=(.*)/)).map(([host, reader = '']) => [host, reader])),
    signUp: accounts(SIGN_UP),
    boards: boards as Board[],
    assetLinks: assetLinks(settings),
    page,
  };
}

/** Which Android app speaks for this site: wallet apps ask before they answer it. */
export function assetLinks({ ANDROID_PACKAGE, ANDROID_CERTIFICATES }: NodeJS.ProcessEnv): object[] {
  if (!ANDROID_PACKAGE || !ANDROID_CERTIFICATES) return [];
  const target = { namespace: 'android_app', package_name: ANDROID_PACKAGE, sha256_cert_fingerprints: ANDROID_CERTIFICATES.split(/[\s,]+/) };
  return [{ relation: ['delegate_permission/common.handle_all_urls'], target }];
}

/** Those that wallets sign in to, the main one first. Without any it is whatever site asks. */
export const sitesOf = ({ origins, page }: Setup): string[] => origins ?? (page?.game ? [new URL(page.game).origin] : []);

/** The file holds keys: what is wrong in it is named, never shown. */
function accounts(file: string | undefined): SignUp | undefined {
  try {
    return readSignUp(file);
  } catch (error) {
    const field = isValiError(error) && getDotPath(error.issues[0]);
    throw new WrongSetting('SIGN_UP', `must name a JSON file of accounts: ${file} ${field ? `has a wrong "${field}"` : 'is missing or no JSON'}`);
  }
}

/** For pages that lie on another host than the game server: `npm run build` writes them in. */
export function readPageSettings(environment: NodeJS.ProcessEnv): Partial<Settings> {
  const { GAME_SERVER: server } = environment;
  return server ? { server, rpc: server, weather: server, ...readFacts(environment) } : {};
}

function readFacts({ TOKEN_MINT, TREASURY, EXPLORER, LAUNCH_SITE, GAME_ADDRESS, MAKER_SITE, MAKER_ACCOUNT, PRIVACY_POLICY, RELEASE_RECORD, ANDROID_APP, WAGERS }: NodeJS.ProcessEnv) {
  return {
    mint: TOKEN_MINT ?? '',
    treasury: TREASURY ?? '',
    explorer: EXPLORER ?? '',
    launchSite: LAUNCH_SITE ?? '',
    game: GAME_ADDRESS ?? '',
    site: MAKER_SITE ?? '',
    account: MAKER_ACCOUNT ?? '',
    privacy: PRIVACY_POLICY ?? '',
    release: RELEASE_RECORD ?? '',
    androidApp: ANDROID_APP ?? '',
    wagers: WAGERS === '1',
  };
}
