// Pictures from files: asked for once, absent until they are ready, never waited for.

import { neighbours } from './neighbours.ts';

interface Entry {
  image: HTMLImageElement;
  state: 'loading' | 'ready' | 'failed';
}

const entries = new Map<string, Entry>();

/** Address of a file under assets/, stamped with the build so that a new build fetches new files. */
export function assetUrl(path: string): string {
  return `assets/${path}?v=${neighbours.ZNK_BUILD ?? '1'}`;
}

/**
 * The picture at an address, or null until it has loaded and been decoded. The first call requests
 * it. One that failed stays null.
 */
export function lazyImage(url: string): HTMLImageElement | null {
  const entry = entries.get(url) ?? request(url);
  return entry.state === 'ready' ? entry.image : null;
}

/** True once the picture can no longer arrive by itself. */
export function imageFailed(url: string): boolean {
  return entries.get(url)?.state === 'failed';
}

function request(url: string): Entry {
  const entry: Entry = { image: new Image(), state: 'loading' };
  entries.set(url, entry);
  entry.image.addEventListener('load', () => {
    // Decoding here keeps it out of the frame that first draws the picture.
    const ready = () => {
      entry.state = 'ready';
    };
    entry.image.decode().then(ready, ready);
  });
  entry.image.addEventListener('error', () => {
    entry.state = 'failed';
  });
  entry.image.src = url;
  return entry;
}
