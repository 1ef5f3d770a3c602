// Pictures from files: asked for once, absent until they are ready, never waited for.

interface Entry {
  image: HTMLImageElement;
  state: 'loading' | 'ready' | 'failed';
  settled: Promise<void>;
}

const entries = new Map<string, Entry>();

/** Address of a file under assets/, stamped with the build so that a new build fetches new files. */
export function assetUrl(path: string): string {
  return `assets/${path}?v=${globalThis.ZNK_BUILD ?? '1'}`;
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

/** Asks for a picture; resolves once it is ready or has failed. */
export function imageSettled(url: string): Promise<void> {
  return (entries.get(url) ?? request(url)).settled;
}

function request(url: string): Entry {
  const image = new Image();
  const entry: Entry = { image, state: 'loading', settled: Promise.resolve() };
  entries.set(url, entry);
  entry.settled = new Promise((settle) => {
    const end = (state: Entry['state']) => () => {
      entry.state = state;
      settle();
    };
    // Decoding here keeps it out of the frame that first draws the picture.
    image.addEventListener('load', () => image.decode().then(end('ready'), end('ready')));
    image.addEventListener('error', end('failed'));
  });
  // A foreign picture without its server's leave would make the frame unreadable.
  if (new URL(url, location.href).origin !== location.origin) image.crossOrigin = 'anonymous';
  image.src = url;
  return entry;
}
