// The circuits and the boards that the advertiser picks on them, from any number of circuits, up to the hold.
import { holdBoards, MOST_BOARDS, readSponsorBoards, readSponsorTracks } from '../../protocol/sponsors.ts';
import { toast } from '../../ui/toast.ts';
import { say, T } from '../../ui/translate.ts';
import { insist } from '../../wallet/payments/insist.ts';
import { exigirSessao } from './account.ts';
import { api, codeOf, erro, wordsOf } from './api.ts';
import { take } from './hold.ts';
import { totalMoeda } from './prices.ts';
import { atualizar, dados, holding, paints, passo, S, type Board } from './state.ts';

/** Milliseconds between two looks at the price of the token. */
const FRESH = 60_000;
/** Base units of a whole token, and of a whole USDT. */
const UNIT = 1_000_000n;

/** Asks until somebody answers, and tells what is wrong meanwhile. */
export async function patiently<T>(ask: () => Promise<T>, tell = erro): Promise<T> {
  let told = false;
  const again = (error: unknown): void => {
    told = true;
    tell(error);
  };
  const reply = await insist(ask, { more: Infinity, again });
  if (told) S.aviso = null;
  return reply;
}

export async function carregarPistas(): Promise<void> {
  const { pistas, precos, duracoes, venda, muzzo = null } = await patiently(() => api(readSponsorTracks, {}));
  Object.assign(S, { pistas, precos, duracoes, venda, muzzo });
  atualizar();
}

export function abrirPista(id: string): void {
  S.pista = id;
  if (S.foco?.pista !== id) S.foco = lastOf(id);
  passo(2);
  void loadOpen(id);
}

const loading = new Set<string>();

/** What comes for a circuit that was left meanwhile is kept, and changes nothing that is seen. */
async function loadOpen(id: string): Promise<void> {
  if (loading.has(id)) return;
  loading.add(id);
  const stays = (): boolean => S.pista === id && S.atual === 2 && !S.meus;
  const tell = (error: unknown): void => void (stays() && erro(error));
  await patiently(async () => void (stays() && (await load(id))), tell).catch((error: unknown) => {
    // The server has said no: nobody asks again before the advertiser does.
    S.cache[id] ??= { slots: [] };
    tell(error);
  });
  loading.delete(id);
  atualizar();
}

/** By circuit: the newest question's answer counts. */
const asked = new Map<string, number>();

async function load(id: string): Promise<void> {
  const mine = (asked.get(id) ?? 0) + 1;
  asked.set(id, mine);
  const reply = await api(readSponsorBoards, { pista: id });
  if (asked.get(id) !== mine) return;
  S.cache[id] = reply;
  if (reply.duracoes) S.duracoes = reply.duracoes;
  if (reply.muzzo !== undefined) adoptRate(reply.muzzo);
  sincronizarCarrinho(id);
  atualizar();
}

function adoptRate(rate: typeof S.muzzo): void {
  S.muzzo = rate;
  if (!rate) S.moeda = 'USDT';
}

const lastOf = (track: string | null): Board | null => S.carrinho.findLast(({ pista }) => pista === track) ?? null;

/** What the server says of a circuit's boards counts, but for those that it holds for this advertiser. */
function sincronizarCarrinho(id: string): void {
  if (holding()) return;
  const fresh = new Map(S.cache[id]!.slots.map((board) => [board.id, board]));
  const before = S.carrinho.length;
  S.carrinho = S.carrinho.flatMap((board) => {
    if (board.pista !== id) return [board];
    const now = fresh.get(board.id);
    return now?.estado === 'livre' ? [now] : [];
  });
  if (S.foco) S.foco = S.carrinho.find((board) => board.id === S.foco!.id) ?? lastOf(S.pista);
  const lost = before - S.carrinho.length;
  if (lost) toast(say('{0} board(s) were taken by someone else and left your selection.', lost));
}

export interface SponsorPage {
  S: typeof S;
  alternar: typeof alternar;
  total(): number;
}

/** Puts a board into the cart or takes it out. */
export function alternar(board: Board): void {
  if (holding()) return;
  if (S.carrinho.some(({ id }) => id === board.id)) {
    S.carrinho = S.carrinho.filter(({ id }) => id !== board.id);
    if (S.foco?.id === board.id) S.foco = lastOf(S.pista);
  } else if (board.estado !== 'livre') {
    return toast(T('This board is not available right now.'));
  } else if (S.carrinho.length >= MOST_BOARDS) {
    return toast(say('A partnership holds up to {0} boards. Remove one to add another.', MOST_BOARDS));
  } else {
    S.carrinho = [...S.carrinho, board];
    S.foco = board;
  }
  atualizar();
}

/** Looks at a chosen board, on its own circuit. */
export function focar(board: Board): void {
  S.foco = board;
  if (board.pista === S.pista && S.atual === 2 && !S.meus) atualizar();
  else abrirPista(board.pista);
}

export async function reserve(): Promise<void> {
  if (!S.carrinho.length || !(await exigirSessao()) || holding()) return;
  const { carrinho, dias, moeda } = S;
  const seen = totalMoeda();
  const esperadoRaw = moeda === 'MUZZO' ? { esperadoRaw: String(BigInt(seen) * UNIT) } : {};
  try {
    take(await api(holdBoards, { slotIds: carrinho.map(({ id }) => id), dias, moeda, ...esperadoRaw }), seen);
  } catch (error) {
    await explain(error);
  }
}

/** Why no boards could be held. */
export async function explain(error: unknown): Promise<void> {
  switch (codeOf(error)) {
    case 'COTACAO_MUDOU':
      toast(T('The $MUZZO price moved. The total was updated: check it and confirm again.'));
      return atualizarCotacao();
    case 'COTACAO_INDISPONIVEL':
      toast(T('The $MUZZO price is unavailable right now. Switched to USDT.'));
      adoptRate(null);
      return atualizar();
    case 'PLACA_INDISPONIVEL':
      toast(T('One of the boards was just taken. Your selection was updated.'));
      return recarregarCarrinho();
    default:
      erro(error);
      // On a phone the notice stands above what is seen.
      toast(wordsOf(error));
  }
}

async function recarregarCarrinho(): Promise<void> {
  const tracks = new Set(S.carrinho.map(({ pista }) => pista));
  await Promise.all([...tracks].map(load)).catch(console.warn);
}

/** What the token is worth now, and how many boards are free. */
export async function atualizarCotacao(): Promise<void> {
  const reply = await api(readSponsorTracks, {}).catch(() => null);
  if (!reply) return;
  S.pistas = reply.pistas;
  adoptRate(reply.muzzo ?? null);
  atualizar();
}

export function setUpCart(): void {
  // Whatever led back to the boards, they are there.
  paints(() => {
    if (S.pista && S.atual === 2 && !S.meus && !dados()) void loadOpen(S.pista);
  });
  // The price of the token moves while the advertiser thinks.
  setInterval(() => {
    if (!document.hidden && S.atual === 2 && !S.meus && !holding() && dados()) void atualizarCotacao();
  }, FRESH);
}
