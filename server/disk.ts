// What a full disk means, in one sentence that says where there is no room.
import { resolve } from 'node:path';

export class FullDisk extends Error {
  constructor(folder: string) {
    super(`The disk is full: nothing can be saved in ${resolve(folder)} until there is room.`);
    // Where in the code that was noticed helps nobody.
    delete this.stack;
  }
}

/** The error itself, unless a full disk is behind it. */
export function explained(error: unknown, folder: string): unknown {
  const { code, message } = error as NodeJS.ErrnoException;
  // The database gives its errors no number everywhere.
  return code === 'ENOSPC' || message === 'database or disk is full' ? new FullDisk(folder) : error;
}
