// The server's own files: nobody else reads them, and a full disk is told in one sentence that says where there is no room.
import { chmodSync, existsSync, statSync, writeFileSync } from 'node:fs';
import { constants } from 'node:os';
import { resolve } from 'node:path';

export class FullDisk extends Error {
  constructor(folder: string) {
    super(`The disk is full: nothing can be saved in ${resolve(folder)} until there is room.`);
    // Where in the code that was noticed helps nobody.
    delete this.stack;
  }
}

/** In the server's folder. */
export const FILES = { database: 'game.db', chain: 'chain.log' };

const OWNER_ONLY = 0o600;
const OTHERS = 0o007;

/** No stranger on the machine reads it from now on. One that is closed to them stays open to its group. Makes it where there is none. */
export function keepPrivate(file: string): void {
  try {
    // One that is there is never opened for it: closing it would take this process's locks off its own database.
    if (!existsSync(file)) writeFileSync(file, '', { flag: 'wx', mode: OWNER_ONLY });
    else if (statSync(file).mode & OTHERS) chmodSync(file, OWNER_ONLY);
  } catch {
    // It belongs to another user, or the disk knows no rights. Where it can't be made, whoever opens it says why.
  }
}

/** The error itself, unless a full disk is behind it. */
export function explained(error: unknown, folder: string): unknown {
  const { code, message, systemErrno } = error as NodeJS.ErrnoException & { systemErrno?: number };
  // The database gives its errors no number everywhere, and one of its own elsewhere.
  return code === 'ENOSPC' || systemErrno === constants.errno.ENOSPC || message === 'database or disk is full' ? new FullDisk(folder) : error;
}
