// One request to Phantom's app: it goes out as a link that opens the app, and the answer comes back by a page in another
// tab, perhaps of another browser. There is one at a time.
import { takeReply } from '../../protocol/relay.ts';
import { local, session } from '../../ui/store.ts';
import { T } from '../../ui/translate.ts';
import { PHANTOM } from '../connect/app-links.ts';
import { b58enc } from '../base58.ts';
import { send } from '../send.ts';
import { navegador } from './browser.ts';
import { link as tab, type KeyPair, type PendingDeepLinkRequest } from './connection.ts';
import { CHANNEL, OVER, PENDING, REPLY, type DeepLinkReply } from './mailbox.ts';
import { hideNotice, mostrarAviso } from './notice.ts';

/** Milliseconds. */
const LOOK = 1200;
const RELAY_PAUSE = 2500;
const PATIENCE = 10 * 60_000;

export interface PhantomRequest {
  tipo: PendingDeepLinkRequest['tipo'];
  /** Of the link, in their order; they name the way back. */
  fields(redirect_link: string): Record<string, string>;
  /** What the player is asked for. */
  oque: string;
  /** Of a connect: an answer that comes after a reload can still be opened with them. */
  keys?: KeyPair;
}

/** Resolves to the answer as it came; it may be a refusal. */
export function pedir({ tipo, fields, oque, keys }: PhantomRequest): Promise<URLSearchParams> {
  const id = b58enc(crypto.getRandomValues(new Uint8Array(16)));
  const link = `${PHANTOM.links}v1/${tipo}?${qs(fields(volta(id)))}`;
  tab.waiting?.fail(cancelled());
  const pending = { id, tipo, t: Date.now() };
  session.setJson(PENDING, { ...pending, ...keys });
  local.setJson(PENDING, pending);

  return new Promise((resolve, reject) => {
    let finished = false;
    /** The player was sent to Phantom, or went there. */
    let opened = false;
    let lastRead = 0;
    const watching = new AbortController();

    const end = (): void => {
      finished = true;
      watching.abort();
      clearInterval(looking);
      clearTimeout(deadline);
      channel?.close();
      hideNotice();
      tab.waiting = null;
      forgetPending(id);
    };
    const take = (q: string | null): void => {
      if (finished || !q) return;
      end();
      local.remove(REPLY + id);
      const answer = new URLSearchParams(q);
      if (answer.has('errorCode')) local.set(OVER, id);
      resolve(answer);
    };
    const fail = (error: Error): void => {
      if (finished) return;
      end();
      local.set(OVER, id);
      reject(error);
    };
    const look = (now = false): void => {
      take(respostaLocal(id));
      if (finished || !opened || document.hidden || (!now && Date.now() - lastRead <= RELAY_PAUSE)) return;
      lastRead = Date.now();
      void respostaServidor(id).then(take);
    };
    const comeOrGo = (): void => {
      if (document.hidden) opened = true;
      else look(true);
    };

    addEventListener('storage', ({ key }) => key === REPLY + id && look(), watching);
    for (const event of ['focus', 'pageshow']) addEventListener(event, comeOrGo, watching);
    document.addEventListener('visibilitychange', comeOrGo, watching);
    const channel = globalThis.BroadcastChannel ? new BroadcastChannel(CHANNEL) : null;
    channel?.addEventListener('message', ({ data }: MessageEvent<{ id?: unknown; q?: unknown } | null>) => {
      if (data?.id === id && typeof data.q === 'string') take(data.q);
    });
    const looking = setInterval(look, LOOK);
    const deadline = setTimeout(() => {
      // A tab that slept through it may wake up to an answer.
      look();
      fail(new Error(T('Phantom did not answer in time. Try again.')));
    }, PATIENCE);

    tab.waiting = { id, fail };
    opened = temToque();
    mostrarAviso({
      tipo,
      oque,
      opened,
      onCancel: () => fail(cancelled()),
      onOpen() {
        opened = true;
        abrirPhantom(link);
      },
      onOtherWay(nth) {
        opened = true;
        outroJeito(link, nth);
      },
    });
    if (opened) abrirPhantom(link);
  });
}

const cancelled = (): Error => new Error(T('Cancelled in Phantom.'));

/** Only this request's: another tab may have written its own. */
export function forgetPending(id: string): void {
  for (const store of [session, local]) {
    if ((store.getJson(PENDING) as PendingDeepLinkRequest | null)?.id === id) store.remove(PENDING);
  }
}

export function respostaLocal(id: string): string | null {
  const q = (local.getJson(REPLY + id) as DeepLinkReply | null)?.q;
  return typeof q === 'string' ? q : null;
}

/** The server hands an answer out once: whoever asks must be able to open it. */
export async function respostaServidor(id: string): Promise<string | null> {
  const { q = null } = await send(takeReply, { id }).catch(() => ({ q: null }));
  return q;
}

/** Phantom answers in the phone's own browser: the letter says to which one the answer must get. */
const volta = (id: string): string => [location.origin, 'volta', id, navegador()].filter(Boolean).join('/');

const qs = (fields: Record<string, string>): string =>
  Object.entries(fields).map(([name, value]) => `${name}=${encodeURIComponent(value)}`).join('&');

/** Browsers open apps within a tap only. */
const temToque = (): boolean => navigator.userActivation?.isActive ?? true;

/** Android hands it to the app, and the page stays where it is; without the app its store opens. */
function abrirPhantom(link: string): void {
  location.assign(`intent://${link.slice('https://'.length)}#Intent;scheme=https;package=${PHANTOM.package};end`);
}

/** The same request by other ways, in turn. */
function outroJeito(link: string, nth: number): void {
  const request = link.slice(PHANTOM.links.length);
  if (nth % 2 === 0) location.assign(`phantom://${request}`);
  else open(PHANTOM.others + request, '_blank', 'noopener');
}
