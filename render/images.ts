// Pictures from files: asked for once, absent until they are ready, never waited for.

import { HASHES } from '../ui/asset-hashes.ts';
import { setOf } from '../ui/asset-set.ts';
import { inNextRace } from './next-race.ts';

interface Entry {
  image: HTMLImageElement | null;
  state: 'loading' | 'ready' | 'failed';
  settled: Promise<void>;
  /** It was let go before it came, and nobody has asked since. */
  unwanted: boolean;
}

const entries = new Map<string, Entry>();

/** Address of a file under assets/. It changes with the file, so that browsers may keep what they have. */
export function assetUrl(path: string): string {
  const hash = HASHES[setOf(path)];
  return `assets/${path}?${hash ? `h=${hash}` : `v=${globalThis.ZNK_BUILD ?? '1'}`}`;
}

/**
 * The picture at an address, or null until it has loaded and been decoded. The first call requests
 * it. One that failed is requested again when the next race starts.
 */
export function lazyImage(url: string): HTMLImageElement | null {
  return wanted(url).image;
}

/** The picture at an address if it is there by now. Asks for nothing. */
export function imageAt(url: string): HTMLImageElement | null {
  return entries.get(url)?.image ?? null;
}

/** True of a picture that could not be had, until it is. */
export function imageFailed(url: string): boolean {
  return entries.get(url)?.state === 'failed';
}

/** Asks for a picture; resolves once it is ready or has failed. */
export function imageSettled(url: string): Promise<void> {
  return wanted(url).settled;
}

/** Has a picture in the browser's cache, and keeps nothing of it. */
export async function fetchAhead(url: string): Promise<void> {
  await imageSettled(url);
  letGo(url);
}

/** Gives up the memory of pictures, also of those that are still on their way, and tells which they were. Whoever wants one asks for it again. */
export function letGo(which: string | RegExp): string[] {
  const urls = typeof which === 'string' ? [which] : [...entries.keys()].filter((url) => which.test(url));
  return urls.filter((url) => {
    const entry = entries.get(url);
    if (entry?.state === 'loading') return (entry.unwanted = true);
    return entry?.state === 'ready' && entries.delete(url);
  });
}

function wanted(url: string): Entry {
  const entry = entries.get(url) ?? request(url);
  entry.unwanted = false;
  return entry;
}

function request(url: string): Entry {
  const entry: Entry = { image: null, state: 'loading', settled: Promise.resolve(), unwanted: false };
  entries.set(url, entry);
  load(entry, url);
  return entry;
}

function load(entry: Entry, url: string): void {
  const image = new Image();
  entry.settled = new Promise((settle) => {
    const ready = (): void => {
      Object.assign(entry, { image, state: 'ready' });
      if (entry.unwanted) entries.delete(url);
      settle();
    };
    const failed = (): void => {
      entry.state = 'failed';
      inNextRace(() => load(entry, url));
      settle();
    };
    // Decoding here keeps it out of the frame that first draws the picture.
    image.addEventListener('load', () => image.decode().then(ready, ready));
    image.addEventListener('error', failed);
  });
  // A foreign picture without its server's leave would make the frame unreadable.
  if (new URL(url, location.href).origin !== location.origin) image.crossOrigin = 'anonymous';
  image.src = url;
}
