// The one road of a burn: a quote, its price compared, the tokens burned, the delivery confirmed. Each step is written
// down before it is taken, so a reload or a broken line costs neither a second burn nor what was paid for.
import { confirmBurn, quoteUpgrade, quoteVehicle, type BurnQuote } from '../../protocol/burns.ts';
import type { Call, Sent } from '../../protocol/call.ts';
import { quoteNick } from '../../protocol/profile.ts';
import { RequestError, TOO_MANY } from '../../ui/request.ts';
import { local } from '../../ui/store.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { NothingSent } from '../adapter.ts';
import { wholeTokens } from '../amounts.ts';
import { CONFIG } from '../config.ts';
import { refreshWallet, wallet } from '../connection.ts';
import { insist, unanswered } from './insist.ts';
import { openBurnKey } from './open-burn.ts';
import { deliver, showStage, type Goods } from './progress.ts';
import { ask, garantirSessao, type Say } from '../server.ts';
import { sessao } from '../sessao.ts';
import { burn } from './token-payments.ts';

/** By what is bought: the call that tells its price, and what the player reads after the amount when it is done. */
const KINDS = {
  upgrade: { quote: quoteUpgrade, done: 'burned forever' },
  vehicle: { quote: quoteVehicle, done: '' },
  nick: { quote: quoteNick, done: 'burned forever' },
} satisfies Record<Goods, object>;

export type Purchase = {
  /** `what` the quote is asked for. */
  [Kind in Goods]: { kind: Kind; what: Omit<Sent<(typeof KINDS)[Kind]['quote']>, 'pedido' | 'recusada'> };
}[Goods] & {
  /** Base units, as the player was shown. */
  price: bigint;
};

/** The last burn of a wallet, as it is kept in the browser until the server has delivered. */
interface OpenBurn {
  kind: Goods;
  /** JSON of what was asked for. */
  what: string;
  /** Decimal text. */
  price: string;
  /** One press of the button: however often it asks, the server answers with one quote. */
  pedido: string;
  /** An older burn that the wallet refused to sign: no quote need wait for it. */
  recusada?: string;
  /** Known from the quote on; the wallet may have been asked. */
  queimaId?: string;
  assinatura?: string;
}

/** Milliseconds after which a quote is signed no more: the server may have stopped waiting for the burn. */
const STALE = 30_000;
/** Nothing is paid yet, so a server that stays silent is given up sooner. */
const QUOTE_TRIES = 5;
/** The server's last words on a burn. */
const OVER = ['QUEIMA_EXPIRADA', 'PAGAMENTO_RECUSADO', 'NOT_FOUND'];

const openBurn = (payer: string): OpenBurn | null => local.getJson(openBurnKey(payer)) as OpenBurn | null;

function write(payer: string, step: OpenBurn): OpenBurn {
  local.setJson(openBurnKey(payer), step);
  return step;
}

/** Resolves once the server has delivered, to whoever listens. Rejects with a message for the player. */
export async function buyByBurning(purchase: Purchase, say: Say = toast): Promise<void> {
  await garantirSessao(say);
  const payer = wallet.address!;
  // Another tab may be at it: two of them must not sign one quote.
  const buy = (): Promise<void> => buyAlone(payer, purchase, say);
  await (globalThis.navigator.locks?.request(openBurnKey(payer), buy) ?? buy());
}

async function buyAlone(payer: string, { kind, what, price }: Purchase, say: Say): Promise<void> {
  const order = { kind, what: JSON.stringify(what), price: String(price) };
  const last = openBurn(payer);
  const again = last?.kind === kind && last.what === order.what;
  if (last?.queimaId && (await finish(payer, last, say).catch(nothingBurned)) && again) return;

  const pedido = again && !last.queimaId ? last.pedido : crypto.randomUUID();
  const step = write(payer, { ...order, pedido, recusada: last?.recusada });
  const asked = { ...what, pedido, recusada: step.recusada };
  const quote = await insist(() => ask(KINDS[kind].quote as Call, asked, say) as Promise<BurnQuote>, { more: QUOTE_TRIES });
  const signed = await sign(payer, step, quote, say);
  await finish(payer, signed, say);
}

/** Has the wallet burn what was quoted. Where nobody can tell whether it did, the step comes back all the same. */
async function sign(payer: string, step: OpenBurn, { queimaId, memo, mint, rawAmount }: BurnQuote, say: Say): Promise<OpenBurn> {
  const quoted = Date.now();
  const refused = { ...step, what: '', recusada: queimaId };
  let left = null as OpenBurn | null;
  const opens = (): void => {
    if (Date.now() - quoted > STALE) throw new Error(T('the burn did not go through'));
    // So that nobody waits for it, should the page be gone before anything can be burned.
    write(payer, refused);
    showStage('asking');
  };
  const leaves = (assinatura?: string): void => {
    left = write(payer, { ...step, queimaId, assinatura });
  };
  try {
    if (String(rawAmount) !== step.price) throw new Error(T('the server asked for a different amount; nothing was burned'));
    if (wallet.address !== payer) throw new Error(T('connect your wallet first'));
    say(T('approve the burn in your wallet'));
    const { signature } = await burn(wallet, { rawAmount, memo, mint, opens, leaves });
    return write(payer, { ...step, queimaId, assinatura: signature });
  } catch (error) {
    if (left && !saidNo(error)) return left;
    write(payer, refused);
    showStage('refused');
    throw error;
  }
}

/** The player declined, the wallet cannot, or the way to the chain was full: nothing was sent. */
export function saidNo(error: unknown): boolean {
  const { code, message } = Object(error) as { code?: unknown; message?: unknown };
  if (error instanceof RequestError && error.status === TOO_MANY) return true;
  return error instanceof NothingSent || code === 4001 || /reject|declin|denied|cancel|not connected|cannot send/i.test(String(message));
}

/** Finishes what a reload interrupted. It asks for no signature: without a session the server does it alone. */
export async function resumeBurn(): Promise<void> {
  const payer = wallet.address;
  const last = payer && openBurn(payer);
  if (last && last.queimaId && sessao.carteira() === payer) await finish(payer, last).catch(console.warn);
}

/** By id: a reload and a press of the button may both want the same one. */
const finishing = new Map<string, Promise<true>>();

function finish(payer: string, step: OpenBurn, say: Say = toast): Promise<true> {
  const id = step.queimaId!;
  const running = finishing.get(id) ?? confirm(payer, step, say).finally(() => finishing.delete(id));
  finishing.set(id, running);
  return running;
}

async function confirm(payer: string, { kind, price, queimaId, assinatura }: OpenBurn, say: Say): Promise<true> {
  showStage('confirming');
  say(T('burning… this takes a few seconds'));
  const asked = { queimaId: queimaId!, assinatura };
  try {
    const { garagem, piloto } = await insist(() => ask(confirmBurn, asked, say), {
      again: (error) => showStage(unanswered(error) ? 'lost' : 'confirming'),
    });
    local.remove(openBurnKey(payer));
    // By now another wallet may be connected, which owns other levels.
    if (garagem && piloto && wallet.address === payer) globalThis.ZNK_GARAGEM = { ...globalThis.ZNK_GARAGEM, [piloto]: { ...garagem, lidoEm: Date.now() } };
    showStage('done');
    refreshWallet();
    const { done } = KINDS[kind];
    if (done) toast(`${wholeTokens(price)} ${CONFIG.SYMBOL} ${T(done)}`, 'go');
    deliver(kind);
    return true;
  } catch (error) {
    const over = error instanceof RequestError && OVER.includes(error.code);
    if (over) local.remove(openBurnKey(payer));
    showStage(over ? 'refused' : 'lost');
    throw error;
  }
}

/** False for a burn that will never come; whatever else went wrong stands. */
function nothingBurned(error: unknown): false {
  if (error instanceof RequestError && OVER.includes(error.code)) return false;
  throw error;
}
