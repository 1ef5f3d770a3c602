// The one transfer for all boards of a hold. What the server asks for is compared with what this page knows and what the
// advertiser saw; every step is written down before it is taken, and an unclear answer is never taken for a no.
import { confirmBoards, type SponsorHold } from '../../protocol/sponsors.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { saidNo } from '../../wallet/payments/burn.ts';
import { wallet } from '../../wallet/connection.ts';
import { insist, unanswered } from '../../wallet/payments/insist.ts';
import { showStage } from '../../wallet/payments/progress.ts';
import { solana } from '../../wallet/solana-config.ts';
import { pay, type Coin } from '../../wallet/payments/token-payments.ts';
import { exigirSessao, requireHolder } from './account.ts';
import { api, codeOf, wordsOf } from './api.ts';
import { atualizarCotacao } from './cart.ts';
import { drop, iniciarRelogio, keep, receiptOf } from './hold.ts';
import { atualizar, avisar, passo, S } from './state.ts';

/** Milliseconds between two asks whether the transfer is final, and how many there are: three minutes. */
const AGAIN = { pause: 4000, more: 45 };
/** Per cent by which a total of tokens may have moved since it was seen. */
const MOVED = 3;

const coins: Record<SponsorHold['pagamento']['token'], Coin> = {
  USDT: { mint: solana.SPONSOR_USDT_MINT, program: solana.SPONSOR_USDT_PROGRAM, decimals: solana.SPONSOR_USDT_DECIMALS, symbol: 'USDT' },
  MUZZO: { mint: solana.MUZZO_TOKEN_MINT, program: solana.MUZZO_TOKEN_PROGRAM, decimals: solana.MUZZO_DECIMALS, symbol: solana.MUZZO_SYMBOL },
};

/** How far the payment is, as the advertiser reads it: the first of PASSOS that isn't done. */
let step = 0;
export const paymentStep = (): number => step;

/** Throws unless the transfer goes where it should, in the right coin, for what was seen. */
export function conferir({ pagamento, pedidos }: SponsorHold, seen: number): Coin {
  const { token, destino, mint, programa, decimais, valorRaw, valorToken, valorUsdt } = pagamento;
  const coin = coins[token];
  if (!destino || destino !== solana.SPONSOR_TREASURY) throw new Error(T('DESTINATION MISMATCH — nothing was sent.'));
  if (mint !== coin.mint || programa !== coin.program || decimais !== coin.decimals) throw new Error(T('TOKEN MISMATCH — nothing was sent.'));
  const amount = token === 'MUZZO' ? valorToken : valorUsdt;
  const asSeen = token === 'MUZZO' ? seen > 0 && Math.abs(amount - seen) * 100 <= seen * MOVED : amount === seen;
  const parts = pedidos.reduce((sum, { pagamento: share }) => sum + share.valorRaw, 0n);
  if (!asSeen || !Number.isSafeInteger(amount) || valorRaw !== BigInt(amount) * 10n ** BigInt(decimais) || valorRaw !== parts) {
    throw new Error(T('TOTAL MISMATCH — nothing was sent.'));
  }
  return coin;
}

/** Pays, or finds out what became of a transfer that was asked for. One at a time. */
export async function pagar(): Promise<void> {
  if (S.pagando || !S.grupo || S.grupo.status === 'pago') return;
  const { grupo } = S;
  S.pagando = true;
  S.aviso = null;
  atualizar();
  try {
    // Another tab may be at it: two of them must not pay for one hold.
    const settle = (): Promise<SponsorHold> => settleAlone(grupo);
    const paid = await (globalThis.navigator.locks?.request(grupo.grupoId, settle) ?? settle());
    Object.assign(S, { grupo: paid, carrinho: [], foco: null, cache: {}, enviada: false, pagando: false });
    showStage('done');
    passo(5);
    void atualizarCotacao();
  } catch (error) {
    S.pagando = false;
    fail(error, grupo);
    iniciarRelogio();
  }
}

function fail(error: unknown, grupo: SponsorHold): void {
  const over = codeOf(error) === 'QUEIMA_EXPIRADA' || codeOf(error) === 'NOT_FOUND';
  S.enviada = !over && receiptOf(grupo)?.lastHeight !== undefined;
  showStage(S.enviada ? 'lost' : 'refused');
  if (over) {
    drop();
    toast(T('Nothing was paid, and the hold on your boards ended. Pick them again to continue.'));
    passo(2);
  } else {
    // Wherever the advertiser went meanwhile.
    if (S.atual !== 4 || S.meus) passo(4);
    avisar(wordsOf(error), 'ruim');
  }
}

async function settleAlone(grupo: SponsorHold): Promise<SponsorHold> {
  if (receiptOf(grupo)?.lastHeight === undefined) await sign(grupo);
  else if (!(await exigirSessao())) throw new Error(T('Connect your wallet to continue.'));
  return confirmarComPaciencia(grupo);
}

async function sign(grupo: SponsorHold): Promise<void> {
  step = 0;
  const { totalVisto } = S;
  const coin = conferir(grupo, totalVisto);
  if (!(await requireHolder(S.holder))) throw new Error(T('Connect your wallet to continue.'));
  const { destino: to, valorRaw: amount } = grupo.pagamento;
  let lastHeight: number | undefined;
  const opens = (height: number): void => {
    if (grupo.reservaAte <= Date.now()) throw new Error(T('The hold on your boards ended. Pick them again to continue.'));
    lastHeight = height;
    keep({ grupo, totalVisto, lastHeight });
    S.enviada = true;
    showStage('asking');
  };
  try {
    const { signature: assinatura } = await pay(wallet, { coin, amount, to, memo: grupo.grupoId, opens });
    keep({ grupo, totalVisto, lastHeight, assinatura });
  } catch (error) {
    // Whatever a wallet says but "no" may hide a transfer that was sent.
    if (lastHeight !== undefined && !saidNo(error)) return;
    keep({ grupo, totalVisto });
    throw error;
  }
}

/** Asks until the transfer is final, or until the chain can't take it any more. */
async function confirmarComPaciencia(grupo: SponsorHold): Promise<SponsorHold> {
  step = 2;
  showStage('confirming');
  atualizar();
  const receipt = receiptOf(grupo) ?? { grupo, totalVisto: S.totalVisto };
  const { lastHeight: ultimoBloco, assinatura, totalVisto } = receipt;
  try {
    const again = (error: unknown): void => showStage(unanswered(error) ? 'lost' : 'confirming');
    const paid = await insist(() => api(confirmBoards, { grupoId: grupo.grupoId, assinatura, ultimoBloco }), { ...AGAIN, again });
    if (paid.status !== 'pago' || !paid.pedidos.length) throw new Error(T('The server did not answer. Try again in a moment.'));
    keep({ ...receipt, grupo: paid, pago: true });
    return paid;
  } catch (error) {
    // The transfer never came or failed: another one may be sent.
    if (codeOf(error) === 'PAGAMENTO_RECUSADO') keep({ grupo, totalVisto });
    throw error;
  }
}
