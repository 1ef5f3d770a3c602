// The boards that the server holds for the advertiser: written down with every step of their payment, so that a reload or a
// closed page costs neither the boards nor a second transfer.
import { confirmBoards, releaseBoards, type SponsorHold } from '../../protocol/sponsors.ts';
import { readReply } from '../../protocol/call.ts';
import { local, session } from '../../ui/store.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { sessao } from '../../wallet/sessao.ts';
import { api } from './api.ts';
import { passo, S } from './state.ts';

interface Receipt {
  grupo: SponsorHold;
  totalVisto: number;
  /** The wallet was asked for the transfer: beyond this block of the chain it can't come any more. */
  lastHeight?: number;
  /** The wallet's answer. */
  assinatura?: string;
  /** Another tab may still think that it isn't. */
  pago?: true;
}

/** The tab that holds boards finds them again; a payment under way is found by every tab. */
const OPEN = 'znk.patro.grupo';
/** Milliseconds for which a paid hold is remembered. */
const DAY = 86_400_000;

const keyOf = (wallet: string): string => `znk.patro.pagamentos.${wallet}`;
const receipts = (wallet = S.holder): Record<string, Receipt> => (local.getJson(keyOf(wallet)) as Record<string, Receipt> | null) ?? {};

/** Where the browser stores nothing, at least this page knows what it has asked for. */
const asked = new Map<string, Receipt>();

export const receiptOf = ({ grupoId }: SponsorHold): Receipt | undefined => receipts()[grupoId] ?? asked.get(grupoId);

export function keep(receipt: Receipt): void {
  asked.set(receipt.grupo.grupoId, receipt);
  const plain = JSON.stringify(receipt, (_, value: unknown) => (typeof value === 'bigint' ? String(value) : value));
  local.setJson(keyOf(S.holder), { ...receipts(), [receipt.grupo.grupoId]: JSON.parse(plain) as unknown });
}

export function forget({ grupoId }: SponsorHold, wallet = S.holder): void {
  asked.delete(grupoId);
  const { [grupoId]: _, ...others } = receipts(wallet);
  local.setJson(keyOf(wallet), others);
}

/** The art that the server has of each order counts. */
export function take(grupo: SponsorHold, totalVisto: number): void {
  const artes = Object.fromEntries(grupo.pedidos.flatMap(({ pedidoId, arte }) => (arte ? [[pedidoId, { ok: true, ...arte }]] : [])));
  Object.assign(S, { grupo, totalVisto, artes, holder: sessao.carteira(), enviada: false });
  keep({ grupo, totalVisto });
  session.set(OPEN, grupo.grupoId);
  passo(3);
  iniciarRelogio();
}

/** Takes up what a reload interrupted, once its wallet is signed in. True for a payment that is still under way; one that is done is shown again. */
export function restore(): boolean {
  const wallet = sessao.carteira()!;
  if (S.grupo && S.holder === wallet) return false;
  if (S.grupo) {
    S.grupo = null;
    passo(1);
  }
  const all = Object.values(receipts(wallet));
  for (const { grupo, lastHeight, pago } of all) {
    if (grupo.reservaAte < Date.now() - (pago ? DAY : 0) && (pago || !lastHeight)) forget(grupo, wallet);
  }
  const mine = ({ grupo, pago }: Receipt): boolean => grupo.grupoId === session.get(OPEN) && (pago || grupo.reservaAte > Date.now());
  const found = all.find(({ lastHeight, pago }) => lastHeight && !pago) ?? all.find(mine);
  if (!found) return false;
  try {
    const grupo = readReply(confirmBoards, found.grupo);
    if (found.pago) {
      Object.assign(S, { grupo, holder: wallet });
      passo(5);
      return false;
    }
    take(grupo, found.totalVisto);
  } catch {
    forget(found.grupo, wallet);
    return false;
  }
  keep(found);
  if (!S.carrinho.length) S.carrinho = S.grupo!.pedidos.map(({ slot }) => ({ ...slot, estado: 'livre' }));
  S.pista ??= S.carrinho[0]!.pista;
  S.enviada = found.lastHeight !== undefined;
  return S.enviada;
}

/** Nothing can be sent for it any more, or never was: the boards can be picked again. */
export function drop(): void {
  if (S.grupo) forget(S.grupo);
  S.grupo = null;
  S.enviada = false;
  session.remove(OPEN);
}

/** Until somebody knows what became of a transfer, its hold stays. */
export const canRelease = (): boolean => S.grupo !== null && !S.pagando && !S.enviada && S.grupo.status !== 'pago';

/** What is paid is left behind, too: a reload doesn't come back to it. */
export function liberarGrupo(): void {
  if (S.grupo?.status === 'pago') session.remove(OPEN);
  if (!canRelease()) return;
  const { grupoId } = S.grupo!;
  drop();
  api(releaseBoards, { grupoId }).catch(console.warn);
}

const clocks: (() => void)[] = [];
/** Called once a second while boards are held. */
export const onTick = (painter: () => void): void => void clocks.push(painter);

let clock: ReturnType<typeof setInterval> | undefined;

export function iniciarRelogio(): void {
  clearInterval(clock);
  clock = setInterval(tick, 1000);
  tick();
}

function tick(): void {
  if (!S.grupo || S.grupo.status === 'pago') return clearInterval(clock);
  if (S.grupo.reservaAte <= Date.now() && canRelease()) {
    drop();
    toast(T('The hold on your boards ended. Pick them again to continue.'));
    if (!S.meus) passo(2);
  }
  for (const painter of clocks) painter();
}

/** Minutes and seconds: 09:05 */
export function timeOf(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
