// A page that misses one of its scripts, or its styles, looks whole and does nothing. This stands in the page itself, before all that can be missing.

const TRIES = 5;
/** Milliseconds before the first; each further one waits as much longer. */
const PAUSE = 400;
const KEY = 'znk.tries';

/** The next page may be whole: a server starts anew, or servers of two releases answer in turns, and one lacks what the other one's page wants. */
async function loadAgain(): Promise<void> {
  for (let tries = count(); tries <= TRIES; tries = count()) {
    await new Promise((go) => setTimeout(go, PAUSE * tries));
    // Where nobody answers, the browser would take this page away, too.
    if (await fetch('version.json', { cache: 'no-store' }).then(({ ok }) => ok, () => false)) return location.reload();
  }
  tell();
}

/** Over all loads. */
function count(): number {
  try {
    const tries = Number(sessionStorage.getItem(KEY)) + 1;
    sessionStorage.setItem(KEY, String(tries % (TRIES + 1)));
    return tries;
  } catch {
    // Who can't count never ends.
    return Infinity;
  }
}

function tell(): void {
  const notice = document.getElementById('missing');
  if (notice) notice.hidden = false;
  else if (document.readyState === 'loading') addEventListener('DOMContentLoaded', tell);
}

let missing = false;
addEventListener('error', ({ target }) => {
  const address = target instanceof HTMLScriptElement ? target.src : target instanceof HTMLLinkElement && target.rel === 'stylesheet' && target.href;
  // Wallets' extensions bring scripts of their own.
  if (missing || !address || new URL(address).origin !== location.origin) return;
  missing = true;
  void loadAgain();
}, true);
addEventListener('unhandledrejection', ({ reason }) => {
  if (/import(ed|ing)\b.*module|module script/i.test(Object(reason).message)) tell();
});
addEventListener('load', () => {
  if (missing) return;
  try {
    sessionStorage.removeItem(KEY);
  } catch {
    // Nothing was counted.
  }
});
