// A phone locks itself when nobody touches it. Where players only wait, and would miss what begins, it stays awake.

let lock: WakeLockSentinel | null = null;
let asking = false;

/**
 * Asked again and again: browsers take it back while the page is hidden, and some don't give it, or only within seconds of a
 * press.
 */
export async function stayAwake(needed: boolean): Promise<void> {
  if (!needed) return lock?.release();
  // Of two at once the first would never be given back.
  if (asking || document.hidden || lock?.released === false) return;
  asking = true;
  try {
    lock = (await globalThis.navigator.wakeLock?.request('screen')) ?? null;
  } finally {
    asking = false;
  }
}
