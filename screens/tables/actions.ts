// What the player does at a table, and what the dialog does by itself until the race. Each step belongs to the opening that
// began it: `state` is that opening's, and of one that is over nothing is shown any more.
import { MODES } from '../../content/modes.ts';
import type { Call, Sent } from '../../protocol/call.ts';
import {
  answerStake, leaveSeat, proposeStake, raceAtBase, readMyTable, readTable, readTableChat, sayAtTable, takeSeat, type TableState,
} from '../../protocol/tables.ts';
import type { TableModeInfo } from '../../race/neighbours.ts';
import { state as race } from '../../race/state.ts';
import { getTableReady } from '../../race/table/enter.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import { messageOf, semErro } from '../../ui/attempt.ts';
import { RequestError } from '../../ui/request.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { playerAddress, refreshWallet } from '../../wallet/connection.ts';
import { ask, garantirSessao } from '../../wallet/server.ts';
import { send } from '../../wallet/send.ts';
import { sessao } from '../../wallet/sessao.ts';
import { insist, unanswered } from '../../wallet/payments/insist.ts';
import { openEntry, payStake } from '../../wallet/payments/stake-entry.ts';
import { storedLead } from '../boards/lead.ts';
import { loadPageOf } from './other-rules.ts';
import { ending, goOn, hear, isPaid, raiseFailed, read, zerar, type TableDialogState } from './steps.ts';

/** Milliseconds between two looks at the table, between two numbers of the countdown, and from GO! to the race. */
const POLL = 2000;
const COUNT = 1000;
const AWAY = 350;
/** Each so many looks, whoever waits alone asks for a seat where somebody else waits. */
const SEEK = 5;

/** The opening on show, and who paints it. */
export const stage = {
  state: null as TableDialogState | null,
  open: false,
  paint(_state: TableDialogState): void {},
  /** Takes the dialog off the page. */
  hide(): void {},
  /** Why the race doesn't come, where GET READY stands; empty when it comes after all, null takes that off. False when it stands nowhere. */
  tell: (_reason: string | null): boolean => false,
};

const isOn = (state: TableDialogState): boolean => stage.open && stage.state === state;

export function repaint(state: TableDialogState): void {
  if (isOn(state)) stage.paint(state);
}

/** What is known of a kind of table: the server lists those that are open. */
export function infoOf(modo: string): TableModeInfo {
  const { name: nome, entry, field: jogadores } = MODES[modo] ?? {};
  return globalThis.ZNK_MESA_INFO?.find((table) => table.modo === modo) ?? { modo, nome, fichaRaw: String(entry ?? 0), jogadores };
}

/** A session of the wallet that pays; another one's is none. */
export const hasSession = (): boolean => sessao.tem() && sessao.carteira() === playerAddress();

/** Where the wallet tells what it wants of the player. */
const say = (state: TableDialogState) => (text: string): void => {
  state.aviso = text;
  repaint(state);
};

const wordsOf = (error: unknown): string => messageOf(error) || 'it did not work';

/** The main button. */
export async function avancar(state: TableDialogState): Promise<void> {
  const deed = { entrar, sentar, pagar }[state.passo as string];
  if (!deed || state.ocupado) return;
  state.sozinha = false;
  semErro(() => ZNK_AUDIO.sfx.ui());
  state.erro = '';
  state.ocupado = true;
  repaint(state);
  try {
    await deed(state);
  } catch (error) {
    state.erro = wordsOf(error);
  }
  release(state);
  repaint(state);
}

/** What the player asked for has ended. An entry may still be on its way. */
function release(state: TableDialogState): void {
  state.ocupado = false;
  if (!state.confirmando) state.aviso = '';
}

async function entrar(state: TableDialogState): Promise<void> {
  if (!playerAddress()) throw new Error('Connect your wallet first.');
  await garantirSessao(say(state));
  if (!(await retomar(state))) state.passo = 'sentar';
}

const wish = ({ modo, piloto }: TableDialogState) => ({ modo: modo.modo, piloto, regras: RULES_VERSION, leadId: storedLead()?.leadId ?? '' });

async function sentar(state: TableDialogState): Promise<void> {
  const take = async () => {
    if (isOn(state)) return ask(takeSeat, wish(state), say(state));
    throw new Error('The player has gone.');
  };
  // A prize that has only just come pays for the next race in a few seconds.
  const again = (error: unknown): void => {
    if (unanswered(error)) throw error;
    say(state)(wordsOf(error));
  };
  const { mesaId, slot, mesa } = await insist(take, { more: 8, again });
  arrive(state, mesaId, slot, mesa);
}

/**
 * Finds the seat that the player has already. Whatever goes wrong counts as none: taking one gives the same seat again. But it is
 * asked for until there is an answer, since a race may be waiting.
 */
export async function retomar(state: TableDialogState): Promise<boolean> {
  const found = await ask(readMyTable, {}).catch(() => null);
  if (!found) setTimeout(() => isOn(state) && state.passo === 'sentar' && !state.ocupado && void retomar(state).then(() => repaint(state)), POLL);
  // It is of no use on a page of other rules, unless it is paid: then that page is loaded for the race.
  if (!found?.mesa || (found.mesa.regras !== RULES_VERSION && !found.pago)) return false;
  state.piloto = found.piloto ?? state.piloto;
  arrive(state, found.mesa.id, found.slot, found.mesa);
  return true;
}

function arrive(state: TableDialogState, id: string, slot: number | undefined, mesa: TableState): void {
  // The seat may be at another table than the one that was asked for.
  Object.assign(state, { mesaId: id, slot: slot ?? null, modo: mesa.modo ? infoOf(mesa.modo) : state.modo, falas: [], ultimaFala: 0 });
  read(state, mesa);
  goOn(state);
  // Its race runs: no countdown for who comes late.
  if (mesa.status === 'correndo') return void join(state, state.sozinha);
  acompanhar(state);
  if (mesa.status === 'cobrando' && openEntry(id)) void confirmStored(state);
}

let poll: ReturnType<typeof setInterval> | undefined;

/** Follows the table for as long as the dialog shows it. */
function acompanhar(state: TableDialogState): void {
  if (!isOn(state)) return;
  clearInterval(poll);
  let looks = 0;
  poll = setInterval(async () => {
    void buscarFalas(state);
    // First: whoever has lost the seat is told so, and gets no new one unasked.
    await look(state);
    const alone = isOn(state) && state.passo === 'esperarGrade' && state.mesa?.jogadores.length === 1;
    if (alone && ++looks % SEEK === 0) await seekCompany(state).catch(() => {});
  }, POLL);
}

/** Whoever came while a seat elsewhere was still kept for somebody waits alone. By now it may be free. */
async function seekCompany(state: TableDialogState): Promise<void> {
  // No wallet opens for it.
  const { mesaId, slot = null, mesa } = await send(takeSeat, wish(state), sessao.token());
  if (mesaId === state.mesaId) return;
  Object.assign(state, { mesaId, slot, falas: [], ultimaFala: 0 });
  follow(state, mesa);
}

async function look(state: TableDialogState): Promise<void> {
  const before = state.leituras;
  const mesa = await ask(readTable, { id: state.mesaId }).catch(() => null);
  if (!mesa || state.leituras !== before) return;
  // It may be at another table: the answer that said so got lost, or another tab heard it.
  if (mesa.semLugar && isOn(state) && (await retomar(state))) repaint(state);
  else follow(state, mesa);
}

function follow(state: TableDialogState, mesa: TableState): void {
  if (!isOn(state) || state.passo === 'correndo') return;
  const { passo: before, mesa: last } = state;
  read(state, mesa);
  if (state.passo !== before) state.erro = '';
  if (raiseFailed(last, mesa)) state.aviso = 'Not everybody agreed to the raise. You race for the base.';
  // A grid may take minutes to fill: who looks elsewhere hears that it is their turn.
  if (state.passo !== before && (state.passo === 'negociar' || state.passo === 'pagar')) semErro(() => ZNK_AUDIO.sfx.lap());
  const over = ending(mesa);
  if (mesa.status === 'correndo' && mesa.regras !== RULES_VERSION) {
    void join(state, true);
  } else if (mesa.status === 'correndo') {
    getTableReady(mesa);
    count(state, ['3', '2', '1', 'GO!']);
  } else if (over !== null) {
    clearInterval(poll);
    // A new opening: what is still under way for the old table can't disturb the next one.
    stage.state = { ...zerar(state.modo, state.piloto, 'sentar'), erro: over };
  }
  repaint(stage.state!);
}

async function pagar(state: TableDialogState): Promise<void> {
  const ended = (): void => {
    state.confirmando = false;
    release(state);
  };
  try {
    const mesa = await payStake(state.mesa!, {
      charged: (charge) => void (state.pagamento = charge),
      confirming() {
        state.confirmando = true;
        say(state)('confirming your payment on the blockchain…');
      },
      say: say(state),
    });
    ended();
    refreshWallet();
    if (isOn(state)) follow(state, mesa);
    // Who has closed the dialog should know that a race is waiting.
    else if (!stage.open) toast(T('Your $MUZZO is in. The race starts by itself when the grid fills.'), 'you');
  } catch (error) {
    // The table may have gone on, or another tab have paid.
    await look(state);
    ended();
    if (!stage.open) leave(state);
    if (!isPaid(state)) throw error;
    goOn(state);
  }
}

/** An entry that was signed before the page was loaded anew. */
async function confirmStored(state: TableDialogState): Promise<void> {
  await pagar(state).catch((error: unknown) => void (state.erro = wordsOf(error)));
  repaint(state);
}

/** Others wait in the room by now; the race takes in who comes later. */
function count(state: TableDialogState, numbers: string[]): void {
  clearInterval(poll);
  state.passo = 'correndo';
  [state.countdown = ''] = numbers;
  repaint(state);
  const rest = numbers.slice(1);
  semErro(() => ZNK_AUDIO.sfx.count(rest.length));
  setTimeout(() => void (rest.length ? count(state, rest) : join(state, true)), rest.length ? COUNT : AWAY);
}

/** `sozinha`: the race has begun by itself. Another page of this player may have it already. */
async function join(state: TableDialogState, sozinha: boolean): Promise<void> {
  if (!isOn(state)) return;
  clearInterval(poll);
  Object.assign(state, { passo: 'correndo', countdown: '', aviso: '' });
  // GET READY stays until the race takes all dialogs off the page. In all else this one is closed.
  stage.open = false;
  stage.paint(state);
  const { regras } = state.mesa!;
  if (regras !== RULES_VERSION) return loadPageOf(regras).catch((error: Error) => void stage.tell(error.message));
  // The session may have ended while the player waited, and the room lets in nobody without one.
  if (!hasSession()) await garantirSessao().catch(() => {});
  // As if the player had come by the doors: "race again" means the table.
  Object.assign(race, { apostaReal: true, arcade: false, mode: state.modo.modo });
  globalThis.ZNK_ENTRAR_MESA?.(state.mesaId, sessao.token(), sozinha ? (document.hidden ? 'oculta' : 'visivel') : undefined);
}

export function fechar(): void {
  clearInterval(poll);
  if (!stage.open) return;
  stage.open = false;
  stage.hide();
  leave(stage.state!);
}

/** Frees a seat that owes its entry, unless that may be on its way. */
function leave(state: TableDialogState): void {
  const { passo, mesaId, ocupado, confirmando } = state;
  if (passo !== 'pagar' || !mesaId || ocupado || confirmando || openEntry(mesaId)) return;
  // No wallet opens for it.
  if (hasSession()) void send(leaveSeat, { mesaId }, sessao.token()).catch(() => {});
  state.mesaId = '';
}

/** By the words of its refusal: somebody else was faster, and the next look shows what became of it. */
const OVERTAKEN = /nao esta negociando|ja existe uma proposta/;

async function mandar<Of extends Call>(state: TableDialogState, call: Of, sent: Omit<Sent<Of>, 'mesaId'>): Promise<void> {
  state.erro = '';
  state.ocupado = true;
  repaint(state);
  const before = state.leituras;
  try {
    const mesa = (await ask(call, { ...sent, mesaId: state.mesaId }, say(state))) as TableState;
    release(state);
    follow(state, state.leituras === before ? mesa : state.mesa!);
  } catch (error) {
    const overtaken = error instanceof RequestError && error.code === 'BAD_REQUEST' && OVERTAKEN.test(error.message);
    state.erro = overtaken ? '' : wordsOf(error);
  }
  release(state);
  repaint(state);
}

export const propor = (state: TableDialogState): Promise<void> => mandar(state, proposeStake, { valor: String(state.oferta) });
export const agreeOnBase = (state: TableDialogState): Promise<void> => mandar(state, raceAtBase, {});
export const responder = (state: TableDialogState, aceita: boolean): Promise<void> => mandar(state, answerStake, { aceita });

/** Rejects when it wasn't heard. */
export async function enviarFala(state: TableDialogState, texto: string): Promise<void> {
  try {
    await ask(sayAtTable, { mesaId: state.mesaId, texto }, say(state));
    await buscarFalas(state);
  } catch (error) {
    state.erro = messageOf(error);
    repaint(state);
    throw error;
  }
}

async function buscarFalas(state: TableDialogState): Promise<void> {
  const desde = state.ultimaFala;
  const { msgs, ultimo } = await ask(readTableChat, { mesa: state.mesaId, desde }).catch(() => ({ msgs: [], ultimo: 0 }));
  // Two reads may have been under way.
  if (msgs.length === 0 || desde !== state.ultimaFala) return;
  hear(state, msgs, ultimo);
  repaint(state);
}
