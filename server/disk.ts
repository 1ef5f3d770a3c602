// What a full disk means, in one sentence that says where there is no room.
import { resolve } from 'node:path';

/** Null for every other error. */
export function fullDisk(error: unknown, folder: string): Error | null {
  const { code, message } = error as NodeJS.ErrnoException;
  // The database gives its errors no number everywhere.
  if (code !== 'ENOSPC' && message !== 'database or disk is full') return null;
  const full = new Error(`The disk is full: nothing can be saved in ${resolve(folder)} until there is room.`, { cause: error });
  // Where in the code that was noticed helps nobody.
  delete full.stack;
  return full;
}
