// The page that Phantom opens with its answer, in the phone's own browser. It can't read the answer: it hands it on and
// gets out of the way. Where the game waits in this browser, its tab comes back to the front; else the player is sent to the
// browser where it does. The game itself is never opened here: it would be a second one.
import type { Dictionary, Words } from '../../i18n/languages.ts';
import { readSettings, SETTINGS_ID } from '../../protocol/settings.ts';
import { local } from '../../ui/store.ts';
import { CHANNEL, OVER, PENDING, REPLY } from './mailbox.ts';

/** Characters of an answer. */
const LONGEST = 12_000;
/** Milliseconds for which the server is waited for, and after which a tab that is still there can't be closed. */
const HAND_OVER = 700;
const STAYS = 1600;

/** By the letter that the game put into the address. */
const BROWSERS: Record<string, { app: string; name: string } | undefined> = {
  c: { app: 'com.android.chrome', name: 'Chrome' },
  d: { app: 'com.duckduckgo.mobile.android', name: 'DuckDuckGo' },
  b: { app: 'com.brave.browser', name: 'Brave' },
  s: { app: 'com.sec.android.app.sbrowser', name: 'Samsung Internet' },
  e: { app: 'com.microsoft.emmx', name: 'Edge' },
  f: { app: 'org.mozilla.firefox', name: 'Firefox' },
  o: { app: 'com.opera.browser', name: 'Opera' },
};

const { host, origin, pathname, protocol, search } = location;
const [, id, letter = ''] = /^\/volta\/([1-9A-HJ-NP-Za-km-z]{16,40})(?:\/([a-z]))?\/?$/.exec(pathname) ?? [];
const received = search.slice(1, LONGEST + 1);
/** This page has sent the answer from one browser to another. */
const BOUNCED = /(^|&)dv=1(?=&|$)/;
const bounced = BOUNCED.test(received);
const q = received.replace(BOUNCED, '').replace(/^&/, '');
/** The game waits for it no more. */
const late = id !== undefined && local.get(OVER) === id;
const refused = late || /(^|&)errorCode=/.test(q);
// Before all else: the answer belongs in no history.
history.replaceState(null, '', '/volta/ok');

const own = (navigator.language || 'en').slice(0, 2).toLowerCase();
let words: Dictionary = {};
const T = (text: string): string => words[text] ?? text;
const TABS = 'Open your browser tabs and go back to the game tab.';
const REFUSED = 'Nothing was approved. Go back to the game.';
const element = (name: string): HTMLElement => document.getElementById(name)!;
const say = (text: string): void => void (element('m').textContent = T(text));

void learn(own).then(
  () => begin(own),
  () => begin('en'),
);

/** The page stands alone: all languages are built into it. */
async function learn(language: string): Promise<void> {
  const file = (await import(`../../i18n/languages/${language}.ts`, { with: { parts: 'handover' } })) as { words: Words };
  words = file.words.handover;
}

function begin(language: string): void {
  document.documentElement.lang = language;
  element('t').textContent = refused ? T('Cancelled') : `${T('Approved')} ✓`;
  document.body.classList.toggle('err', refused);
  if (id && q && !late) handOn(id);
  else say(late ? REFUSED : TABS);
}

function handOn(id: string): void {
  const here = (local.getJson(PENDING) as { id?: unknown } | null)?.id === id;
  if (here) {
    local.setJson(REPLY + id, { q, t: Date.now() });
    announce(id);
  }
  // Always: the game may wait in another browser, or have missed what was left in this one.
  const handedOver = Promise.race([post(id).catch(() => {}), new Promise((resolve) => setTimeout(resolve, HAND_OVER))]);
  const browser = BROWSERS[letter];
  if (here) {
    say(refused ? REFUSED : 'Back to the game…');
    document.body.classList.add('wait');
    void handedOver.then(close);
    setTimeout(() => {
      say(refused ? REFUSED : TABS);
      document.body.classList.remove('wait');
    }, STAYS);
  } else if (browser) {
    const to = `intent://${host}/volta/${id}/${letter}?${q}&dv=1#Intent;scheme=${protocol.slice(0, -1)};package=${browser.app};end`;
    element('m').textContent = T('The game is open in {n}. Tap below to go back to it.').replace('{n}', browser.name);
    const button = element('b') as HTMLAnchorElement;
    button.textContent = T('BACK TO {n}').replace('{n}', browser.name.toUpperCase());
    button.href = to;
    button.hidden = false;
    // Once: two browsers must not send the player back and forth.
    if (!bounced) void handedOver.then(() => location.assign(to));
  } else {
    say(refused ? REFUSED : 'Go back to the browser where the game is open. It continues there.');
  }
}

function announce(id: string): void {
  try {
    const channel = new BroadcastChannel(CHANNEL);
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a channel has one origin
    channel.postMessage({ id, q });
    channel.close();
  } catch {
    // The game finds what was stored.
  }
}

async function post(id: string): Promise<void> {
  const { server } = readSettings(element(SETTINGS_ID).textContent, origin);
  const headers = { 'content-type': 'application/json' };
  await fetch(`${server}/api/dl/${id}`, { method: 'POST', headers, body: JSON.stringify({ q }), cache: 'no-store' });
}

/** Some browsers close a tab only for the script that has opened it. */
function close(): void {
  for (const tab of [() => window, () => open('', '_self')]) {
    try {
      tab()?.close();
    } catch {
      // The player reads how to go back.
    }
  }
}
