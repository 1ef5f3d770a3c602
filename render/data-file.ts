// Tables that come as files: asked for once, absent until they are there.

import { assetUrl } from './images.ts';
import { inNextRace } from './next-race.ts';

/** The content of a JSON file under assets/, or null when it cannot be had. */
export async function fetchData<T>(path: string): Promise<T | null> {
  try {
    const reply = await fetch(assetUrl(path));
    return reply.ok ? ((await reply.json()) as T) : null;
  } catch {
    return null;
  }
}

export interface DataReader<T> {
  (): T | null;
  /** Resolves when the file has come, or won't in this race. */
  settled(): Promise<void>;
}

/**
 * A reader of such a file: its first call asks for it, and it answers null until the file has arrived
 * and `prepare` has seen it. A file that `prepare` throws at is not used, and the console tells why.
 */
export function lazyData<T>(path: string, prepare: (data: T) => void = () => {}): DataReader<T> {
  let data: T | null = null;
  let asked: Promise<void> | null = null;
  const load = async (): Promise<void> => {
    const found = await fetchData<T>(path);
    if (!found) {
      inNextRace(() => void load());
      return;
    }
    try {
      prepare(found);
      data = found;
    } catch (error) {
      console.error(`${path}: ${(error as Error).message}`);
    }
  };
  const settled = (): Promise<void> => (asked ??= load());
  const read = (): T | null => {
    void settled();
    return data;
  };
  return Object.assign(read, { settled });
}
