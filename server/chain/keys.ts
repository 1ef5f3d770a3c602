// The keys of a test chain. They all follow from one random seed, the first line of the chain's file.
import { createHash, randomBytes } from 'node:crypto';
import { closeSync, existsSync, openSync, readSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { createKeyPairSignerFromPrivateKeyBytes, type KeyPairSigner } from '@solana/kit';
import { explained, keepPrivate } from '../disk.ts';

export interface TestKeys {
  seed: string;
  /** Names the game token. */
  mint: KeyPairSigner;
  /** Mints the test money. */
  faucet: KeyPairSigner;
  /** Takes entries and pays prizes. */
  treasury: KeyPairSigner;
  /** Players of the server's own. */
  robots: KeyPairSigner[];
}

const SEED_BYTES = 32;
/** Enough for three players who try things out at once. */
const ROBOTS = 15;

/** Without a file the chain is forgotten at the end. */
export async function openKeys(file: string | undefined): Promise<TestKeys> {
  if (file) keepPrivate(file);
  const seed = (file && readSeed(file)) || newSeed(file);
  const signer = (name: string): Promise<KeyPairSigner> =>
    createKeyPairSignerFromPrivateKeyBytes(sha256(`${seed} ${name}`));
  const [mint, faucet, treasury] = await Promise.all([signer('mint'), signer('faucet'), signer('treasury')]);
  const robots = await Promise.all(Array.from({ length: ROBOTS }, (_, number) => signer(`robot ${number}`)));
  return { seed, mint, faucet, treasury, robots };
}

export function sha256(text: string): Uint8Array {
  return createHash('sha256').update(text).digest();
}

/** The file may be long, and the page waits for the keys only. */
function readSeed(file: string): string | undefined {
  if (!existsSync(file)) return undefined;
  const bytes = Buffer.alloc(SEED_BYTES * 2);
  const opened = openSync(file, 'r');
  const length = readSync(opened, bytes);
  closeSync(opened);
  if (!length) return undefined;
  const seed = bytes.toString();
  if (!/^[0-9a-f]+$/.test(seed)) throw new Error(`${file} is no test chain. Delete it to start a new economy.`);
  return seed;
}

function newSeed(file: string | undefined): string {
  const seed = randomBytes(SEED_BYTES).toString('hex');
  try {
    if (file) writeFileSync(file, `${seed}\n`);
  } catch (error) {
    throw explained(error, dirname(file!));
  }
  return seed;
}
