// Which ways to race are open now, and what a closed one lacks.
import type { ModeChoice } from '../../race/neighbours.ts';
import { T } from '../../ui/translate.ts';
import { CONFIG } from '../../wallet/config.ts';
import { wallet } from '../../wallet/connection.ts';

export interface ModeStatus {
  /** Open; only a wallet is missing; locked. */
  tipo: 'ok' | 'carteira' | 'breve';
  /** What a press does. */
  acao: 'jogar' | 'conectar' | 'nada';
  tag: string;
  txt: string;
  /** Of a locked mode, translated. */
  motivos: string[];
}

const NO_WALLET = 'wallet not connected';
/** Percent, while the tables name none or several. */
const USUAL_FEE = 5;

/** In the browser the page holds the wallet, in the desktop app its panel. */
export const enderecoConectado = (): string | null => wallet.address || globalThis.ZNK_WALLET_PANEL?.address() || null;

/** Why nobody can race for the token now, translated. Until the server has told, it takes no stakes. */
export function travas(): string[] {
  const { apostaLigada, pagamentoAoVivo } = globalThis.ZNK_MESA_ESTADO ?? { apostaLigada: false, pagamentoAoVivo: CONFIG.PAYOUTS_LIVE };
  const reasons: [closed: boolean, reason: string][] = [
    [!apostaLigada, 'betting is not switched on yet on the server'],
    [!CONFIG.TREASURY, 'no treasury address configured'],
    [!pagamentoAoVivo, 'the prize-paying server is not live yet'],
    [!enderecoConectado(), NO_WALLET],
  ];
  return reasons.filter(([closed]) => closed).map(([, reason]) => T(reason));
}

const open = (txt: string): ModeStatus => ({ tipo: 'ok', acao: 'jogar', tag: 'AVAILABLE', txt, motivos: [] });
const needsWallet = (txt: string): ModeStatus => ({ tipo: 'carteira', acao: 'conectar', tag: 'WALLET REQUIRED', txt, motivos: [] });

export function situacao(id: ModeChoice): ModeStatus {
  if (id === 'treino') return open('Free. Nothing leaves your wallet, nothing is won.');
  if (id === 'arcade') {
    return enderecoConectado()
      ? open('Wallet connected. Your points go to the arcade ranking.')
      : needsWallet('Connect your wallet to unlock ranked races.');
  }
  const motivos = travas();
  if (motivos.length === 0) return open('Wallet connected. The betting tables are open.');
  // The wallet is the one thing that a player can mend from here.
  if (motivos.length === 1 && motivos[0] === T(NO_WALLET)) return needsWallet('Connect your wallet to race for $MUZZO.');
  return { tipo: 'breve', acao: 'nada', tag: 'COMING SOON', txt: '', motivos };
}

/** The fee that all tables share, in percent. */
export function taxaAposta(): number {
  const fees = (globalThis.ZNK_MESA_INFO ?? []).map((table) => Number(table ? table.taxaPct : 0)).filter(Number.isFinite);
  return new Set(fees).size === 1 ? fees[0]! : USUAL_FEE;
}

/** Changes with all that the doors show. */
export function assinatura(): string {
  const { ZNK_MESA_ESTADO: tables, ZNK_PERFIL: account } = globalThis;
  const switches = tables ? `${Number(tables.apostaLigada)}${Number(tables.pagamentoAoVivo)}` : '-';
  return [enderecoConectado() ?? '', switches, account?.nick() ?? '', taxaAposta()].join('|');
}
