// What the sponsors' page knows, and who paints it. Everybody who changes something here calls `atualizar` afterwards.
import type { Reply } from '../../protocol/call.ts';
import type { readSponsorBoards, readSponsorTracks, SponsorHold, SponsorSlot } from '../../protocol/sponsors.ts';
import { semErro } from '../../ui/attempt.ts';

type Catalogue = Reply<typeof readSponsorTracks>;
export type Track = Catalogue['pistas'][number];
export type Boards = Reply<typeof readSponsorBoards>;
export type Board = SponsorSlot;
export type Order = SponsorHold['pedidos'][number];
export type Days = 1 | 7 | 30;
export type Currency = 'MUZZO' | 'USDT';

/** The art of one order. `thumb` and `full` are data URLs of what this page has sent. */
export interface Art {
  ok: boolean;
  url?: string;
  bytes?: number;
  thumb?: string;
  full?: string;
}

export interface Notice {
  text: string;
  kind: '' | 'ruim' | 'bom';
}

export const S = {
  /** The step on show, 1 to 5, and whether My sponsorships stand in its place. */
  atual: 1,
  meus: false,
  /** What the visible section has to tell. */
  aviso: null as Notice | null,
  pistas: null as Track[] | null,
  precos: null as Catalogue['precos'] | null,
  duracoes: null as Catalogue['duracoes'] | null,
  venda: 'aberta',
  muzzo: null as { usdtPorMuzzo: number } | null,
  /** The open circuit, and the last that was heard of each. */
  pista: null as string | null,
  cache: {} as Record<string, Boards | undefined>,
  /** In the order in which they were chosen, from any circuits. */
  carrinho: [] as Board[],
  /** The chosen board that is seen from the driver's seat. */
  foco: null as Board | null,
  dias: 30 as Days,
  moeda: 'USDT' as Currency,
  /** What the server holds for the advertiser, and after the payment what was bought. */
  grupo: null as SponsorHold | null,
  /** The wallet for which it does. */
  holder: '',
  /** The total in the chosen currency that was on the screen when the boards were held. */
  totalVisto: 0,
  /** By order. */
  artes: {} as Record<string, Art | undefined>,
  /** A payment is under way. */
  pagando: false,
  /** The wallet was asked for the transfer of this group, and nobody has said yet that it came to nothing. */
  enviada: false,
};

/** Boards are held and not paid for: the cart stays as it is. */
export const holding = (): boolean => S.grupo !== null && S.grupo.status !== 'pago';

/** The boards of the open circuit. */
export const dados = (): Boards | null => (S.pista && S.cache[S.pista]) || null;

export const nomePista = (id: string): string => S.pistas?.find(({ pista }) => pista === id)?.nome ?? id;

const painters: (() => void)[] = [];

/** Runs at every change, whatever it was: a painter looks by itself whether it has something to do. */
export const paints = (painter: () => void): void => void painters.push(painter);

export function atualizar(): void {
  for (const painter of painters) semErro(painter);
}

export function avisar(text: string, kind: Notice['kind'] = ''): void {
  S.aviso = { text, kind };
  atualizar();
}

/** Shows a step; the window comes along. Without a circuit there are no boards to choose. */
export function passo(step: number): void {
  S.atual = step === 2 && !S.pista ? 1 : step;
  S.meus = false;
  S.aviso = null;
  atualizar();
  if (step > 1) document.getElementById('steps')?.scrollIntoView();
}
