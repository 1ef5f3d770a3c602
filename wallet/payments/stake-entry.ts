// Pays the entry of a seat at a table, once: what is known of the payment stands in the browser from the moment the wallet
// opens until the server has answered for it.
import { chargeSeat, paySeat, stakeMeta, type TableCharge, type TableState } from '../../protocol/tables.ts';
import { RequestError } from '../../ui/request.ts';
import { local } from '../../ui/store.ts';
import { T } from '../../ui/translate.ts';
import { saidNo } from './burn.ts';
import { CONFIG } from '../config.ts';
import { wallet } from '../connection.ts';
import { insist, unanswered } from './insist.ts';
import { showStage } from './progress.ts';
import { ask, type Say } from '../server.ts';

/** In the place of a signature while the wallet is asked: it may have paid, and nobody could tell. */
const ASKED = 'asked';
/** For browsers that store nothing. */
const memory = new Map<string, string>();

const keyOf = (table: string): string => `znk.pago.${table}`;

/** What is known of an entry that the server hasn't answered for; null when there is none. */
export const openEntry = (table: string): string | null => memory.get(table) ?? local.get(keyOf(table));

function write(table: string, known: string): void {
  if (local.set(keyOf(table), known)) memory.delete(table);
  else memory.set(table, known);
}

function forget(table: string): void {
  memory.delete(table);
  local.remove(keyOf(table));
}

/** Whoever shows the payment. */
interface Progress {
  charged(charge: TableCharge): void;
  /** The wallet has answered; from here on nothing is signed. */
  confirming(): void;
  say: Say;
}

interface Payment {
  /** The last one who asked. */
  progress: Progress;
  confirming: boolean;
  done?: Promise<TableState>;
}

/** By table: whoever asks while it is being paid gets the same answer. */
const paying = new Map<string, Payment>();

/** Resolves to the table once the entry has come. An open entry is confirmed without asking the wallet again. */
export function payStake(table: TableState, progress: Progress): Promise<TableState> {
  const { id } = table;
  const payment = paying.get(id) ?? { progress, confirming: false };
  payment.progress = progress;
  if (payment.confirming) progress.confirming();
  else if (payment.done) progress.say(T('WAITING FOR THE WALLET…'));
  if (payment.done) return payment.done;
  const say = (text: string): void => payment.progress.say(text);
  const pay = async (): Promise<TableState> => {
    if (!openEntry(id)) await sign(table, payment, say);
    payment.confirming = true;
    payment.progress.confirming();
    return confirm(id, say);
  };
  paying.set(id, payment);
  // Another tab may be at it.
  payment.done = (globalThis.navigator.locks?.request(keyOf(id), pay) ?? pay()).finally(() => paying.delete(id));
  return payment.done;
}

async function sign({ id, valorRaw, baseRaw }: TableState, payment: Payment, say: Say): Promise<void> {
  const charge = await ask(chargeSeat, { mesaId: id }, say);
  payment.progress.charged(charge);
  if (charge.rawAmount !== (valorRaw ?? baseRaw)) throw new Error(T('the server asked for a different amount; nothing was paid'));
  const payer = wallet.address;
  let left = false;
  const leaves = (signature?: string): void => {
    if (wallet.address !== payer) throw new Error(T('Connect your wallet first.'));
    write(id, signature ?? ASKED);
    left = true;
  };
  try {
    const { ref: signature } = await wallet.charge(Number(charge.rawAmount) / 10 ** CONFIG.DECIMALS, stakeMeta(charge), leaves);
    write(id, signature);
  } catch (error) {
    // Otherwise nobody can tell whether it has paid: the server finds out.
    if (left && !saidNo(error)) return;
    forget(id);
    throw error;
  }
}

async function confirm(mesaId: string, say: Say): Promise<TableState> {
  const known = openEntry(mesaId);
  showStage('confirming');
  try {
    const asked = { mesaId, assinatura: known === ASKED ? null : known };
    const { mesa } = await insist(() => ask(paySeat, asked, say), {
      again: (error) => showStage(unanswered(error) ? 'lost' : 'confirming'),
    });
    forget(mesaId);
    showStage('done');
    return mesa;
  } catch (error) {
    if (isRefused(error)) forget(mesaId);
    showStage(isRefused(error) ? 'refused' : 'lost');
    throw error;
  }
}

const PASSING = [401, 408, 429];
const NO_VERDICT = ['PAGAMENTO_NAO_CONFIRMADO', 'SESSION_INVALID', 'NO_JSON'];

/** The server's last word on this very payment; all else may be different the next time. */
export const isRefused = (error: unknown): boolean =>
  error instanceof RequestError && error.status >= 400 && error.status < 500 && !PASSING.includes(error.status) && !NO_VERDICT.includes(error.code);
