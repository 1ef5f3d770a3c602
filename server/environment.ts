// What each setting of the environment wants. A wrong one is told in one sentence, before anything starts; what it holds is
// never repeated, since it may be a key.
import { createPrivateKey, createPublicKey } from 'node:crypto';
import { accessSync, constants, existsSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { getBase58Decoder, getBase58Encoder, isAddress } from '@solana/kit';
import { Client } from 'pg';
import { FILES } from './disk.ts';

export class WrongSetting extends Error {
  constructor(name: string, wants: string) {
    super(`${name} ${wants}.`);
  }
}

type Rule = readonly [fits: (value: string) => boolean, wants: string];

const isWeb = (value: string): boolean => URL.canParse(value) && /^https?:$/.test(new URL(value).protocol);
const isOrigin = (value: string): boolean => isWeb(value) && new URL(value).origin === value;
const WEB: Rule = [isWeb, 'must be an address on the web, such as https://game.example/page'];
const ORIGIN: Rule = [isOrigin, 'must be an origin, such as https://game.example, without anything behind it'];
const ON_CHAIN: Rule = [isAddress, 'must be an address of the chain, in base58'];

const RULES: Record<string, Rule> = {
  PORT: [(value) => /^\d{1,5}$/.test(value) && Number(value) < 2 ** 16, 'must be a number up to 65535'],
  PEER_ADDRESS: [isOrigin, 'must be the address at which the other servers reach this one, such as http://10.0.0.5:8787'],
  PROXIES: [(value) => /^\d$/.test(value), 'must be the number of proxies between players and the server, such as 1'],
  DATABASE_URL: [(value) => /^postgres(ql)?:\/\//.test(value), 'must be the address of a Postgres, such as postgres://user:password@host/name'],
  SOLANA_RPC: [isWeb, 'must be the address of a node, such as https://node.example/?api-key=…'],
  TOKEN_MINT: ON_CHAIN,
  TREASURY: ON_CHAIN,
  WAGERS: [(value) => value === '1' || value === '0', 'must be 1 to open the stake tables, or 0'],
  GAME_ORIGINS: [(value) => value.split(',').every((origin) => isOrigin(origin.trim())), 'must be origins such as https://game.example, with commas between and nothing behind them'],
  BONUS_BUDGET: [(value) => /^\d{1,15}$/.test(value), 'must be a number of whole tokens'],
  PRICE_FEED: WEB,
  WEATHER: [isWeb, 'must be the address of a forecast service, such as https://weather.example/v1/forecast?apikey=…'],
  SHARE_NETWORKS: [(value) => value.trim().split(/\s+/).every((network) => /^[\w-]+(\.[\w-]+)+(=https?:.+)?$/.test(network)), 'must be hosts such as t.me, with blanks between; host=address reads their posts there'],
  EXPLORER: ORIGIN,
  LAUNCH_SITE: ORIGIN,
  GAME_ADDRESS: [(value) => isWeb(value) && value.endsWith('/'), 'must be an address on the web with a slash at its end, such as https://game.example/'],
  PRIVACY_POLICY: WEB,
  RELEASE_RECORD: WEB,
  ANDROID_APP: WEB,
  ANDROID_PACKAGE: [(value) => /^[a-z]\w*(\.[a-z]\w*)+$/i.test(value), 'must be the name of an Android app, such as example.game.app'],
  ANDROID_CERTIFICATES: [(value) => value.split(/[\s,]+/).every((one) => /^([\dA-F]{2}:){31}[\dA-F]{2}$/.test(one)), 'must be SHA-256 fingerprints such as 0A:1B:…:2C, with commas between'],
};

/** The first is worth nothing without the second. */
const TOGETHER = [
  ['SOLANA_RPC', 'TOKEN_MINT', 'the game token on that chain'],
  ['TOKEN_MINT', 'SOLANA_RPC', 'a node that knows this token; without one the server runs a test chain of its own'],
  ['TREASURY', 'SOLANA_RPC', 'a node of the chain on which it lies'],
  ['TREASURY_KEY', 'SOLANA_RPC', 'a node that carries its payments'],
  ['SIGN_UP', 'PRIVACY_POLICY', 'the address that the sign-up points to'],
  ['ANDROID_PACKAGE', 'ANDROID_CERTIFICATES', 'the fingerprints of the keys that sign this app'],
  ['ANDROID_CERTIFICATES', 'ANDROID_PACKAGE', 'the name of the app that these keys sign'],
] as const;

/** Those that are set. An empty one isn't. */
export function checked(environment: NodeJS.ProcessEnv): NodeJS.ProcessEnv {
  const settings = Object.fromEntries(Object.entries(environment).filter(([, value]) => value));
  for (const [name, [fits, wants]] of Object.entries(RULES)) {
    if (settings[name] && !fits(settings[name])) throw new WrongSetting(name, wants);
  }
  for (const [name, other, what] of TOGETHER) {
    if (settings[name] && !settings[other]) throw new WrongSetting(name, `needs ${other}: ${what}`);
  }
  const { TREASURY, TREASURY_KEY, WAGERS, SOLANA_RPC } = settings;
  if (WAGERS === '1' && SOLANA_RPC && !TREASURY_KEY) throw new WrongSetting('WAGERS', 'needs TREASURY_KEY: somebody must pay the prizes');
  if (TREASURY_KEY) {
    const treasury = addressOfKey(TREASURY_KEY);
    if (!treasury) throw new WrongSetting('TREASURY_KEY', 'must be a key of 64 bytes, in base58');
    if (TREASURY && TREASURY !== treasury) throw new WrongSetting('TREASURY', `must be the address of TREASURY_KEY, ${treasury}, or not be set`);
  }
  return settings;
}

/** Null for what is no key: its second half must be the address that follows from the first. */
function addressOfKey(key: string): string | null {
  try {
    const bytes = Buffer.from(getBase58Encoder().encode(key));
    const [d, x] = [bytes.subarray(0, 32).toString('base64url'), bytes.subarray(32).toString('base64url')];
    const follows = createPublicKey(createPrivateKey({ format: 'jwk', key: { kty: 'OKP', crv: 'Ed25519', d, x } })).export({ format: 'jwk' });
    return follows.x === x ? getBase58Decoder().decode(bytes.subarray(32)) : null;
  } catch {
    return null;
  }
}

/** Postgres' code for what its user may not do. */
const FORBIDDEN = '42501';

/** The error itself, unless the database's user may not make the tables. */
export function needTables(error: NodeJS.ErrnoException): never {
  if (error.code !== FORBIDDEN) throw error;
  throw new WrongSetting('DATABASE_URL', `must name a user who may create and change tables there (${error.message})`);
}

/** Milliseconds. */
const PATIENCE = 10_000;

/** Finds out whether the server can keep anything where it is told to. */
export async function tryPlaces({ data, database }: { data?: string | undefined; database?: string | undefined }): Promise<void> {
  let place = data;
  try {
    if (data) mkdirSync(data, { recursive: true });
    // Whoever brings back a backup may be another user.
    for (place of data ? [data, ...Object.values(FILES).map((file) => join(data, file)).filter(existsSync)] : []) accessSync(place, constants.R_OK | constants.W_OK);
  } catch (error) {
    throw new WrongSetting('DATA', `must be a folder whose files the server can read and write: ${place} is not open to it (${(error as NodeJS.ErrnoException).code})`);
  }
  if (!database) return;
  try {
    const client = new Client({ connectionString: database, connectionTimeoutMillis: PATIENCE });
    await client.connect();
    await client.end();
  } catch (error) {
    const { message, code } = error as NodeJS.ErrnoException;
    throw new WrongSetting('DATABASE_URL', `leads to no database that lets the server in (${message || code})`);
  }
}
