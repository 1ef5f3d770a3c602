// Pays for a race against the computer, once: each step is written down before it is taken, and an entry that was paid is
// raced for by the next press, whatever broke in between.
import { orderEntry, startEntry } from '../../protocol/solo.ts';
import type { Reply } from '../../protocol/call.ts';
import { local } from '../../ui/store.ts';
import { RequestError } from '../../ui/request.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { saidNo } from './burn.ts';
import { CONFIG } from '../config.ts';
import { wallet } from '../connection.ts';
import { insist } from './insist.ts';
import { ask, garantirSessao } from '../server.ts';
import type { EntryMeta } from '../economy/wager.ts';

/** A wallet's last entry, until its race has begun. */
interface OpenEntry {
  /** One press of the button: however often it asks, the server answers with one order. */
  pedido: string;
  /** An older one that the wallet refused to sign: the next need not wait for it. */
  recusada?: string;
  /** What the wallet was asked to pay, once it was, and its answer. */
  order?: Order;
  /** Null where the server has found the payment by itself. */
  signature?: string | null;
}

type Order = EntryMeta & { id: string };

export interface PaidEntry {
  payer: string;
  /** What was paid for: after a broken line not always what was just chosen. */
  meta: EntryMeta;
  signature: string | null;
  issued: Reply<typeof startEntry>;
  /** The race has begun. Until then whoever loads the page anew gets the same one for this entry. */
  spent(): void;
}

const keyOf = (payer: string): string => `znk.entrada.${payer}`;

export async function payEntry(wanted: EntryMeta, driver: string): Promise<PaidEntry> {
  await garantirSessao();
  const payer = wallet.address!;
  // Another tab may be at it.
  const pay = (): Promise<PaidEntry> => payAlone(payer, wanted, driver);
  return globalThis.navigator.locks?.request(keyOf(payer), pay) ?? pay();
}

async function payAlone(payer: string, wanted: EntryMeta, driver: string): Promise<PaidEntry> {
  const last = local.getJson(keyOf(payer)) as OpenEntry | null;
  const paid = last?.order && last.signature !== undefined ? await start(payer, last.order, last.signature, driver).catch(unlessRaced) : null;
  if (paid) return paid;

  const asking = { pedido: last && !last.order ? last.pedido : crypto.randomUUID(), recusada: last?.recusada };
  let told = false;
  const { paga, ...order } = await insist(() => ask(orderEntry, { ...wanted, ...asking }), {
    again() {
      if (!told) toast(T('confirming your payment on the blockchain…'));
      told = true;
    },
  });
  if (paga) local.setJson(keyOf(payer), { ...asking, order, signature: null });
  return start(payer, order, paga ? null : await sign(payer, order, asking), driver);
}

async function sign(payer: string, order: Order, asking: OpenEntry): Promise<string> {
  if (wallet.address !== payer) throw new Error(T('connect your wallet first'));
  const refused = { pedido: asking.pedido, recusada: order.id };
  let left = false;
  const leaves = (): void => {
    local.setJson(keyOf(payer), { ...asking, order });
    left = true;
  };
  // So that nobody waits for it, should the page be gone before anything can be paid.
  local.setJson(keyOf(payer), refused);
  try {
    const { ref: signature } = await wallet.charge(order.bet / 10 ** CONFIG.DECIMALS, order, leaves);
    local.setJson(keyOf(payer), { ...asking, order, signature });
    return signature;
  } catch (error) {
    // Otherwise nobody can tell whether it has paid: the next press finds out.
    if (!left || saidNo(error)) local.setJson(keyOf(payer), refused);
    throw error;
  }
}

async function start(payer: string, { id, ...meta }: Order, signature: string | null, driver: string): Promise<PaidEntry> {
  const issued = await insist(() => ask(startEntry, { id, piloto: driver, assinatura: signature }));
  return { payer, meta, signature, issued, spent: () => local.remove(keyOf(payer)) };
}

/** Null for an entry that is spent; whatever else went wrong stands. */
function unlessRaced(error: unknown): null {
  if (error instanceof RequestError && error.code === 'BAD_REQUEST') return null;
  throw error;
}
