// What a full disk means, in one sentence that says where there is no room.
import { constants } from 'node:os';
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
  const { code, message, systemErrno } = error as NodeJS.ErrnoException & { systemErrno?: number };
  // The database gives its errors no number everywhere, and one of its own elsewhere.
  return code === 'ENOSPC' || systemErrno === constants.errno.ENOSPC || message === 'database or disk is full' ? new FullDisk(folder) : error;
}
