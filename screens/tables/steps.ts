// What the dialog of a table knows, and what follows from what the server says.
import type { TableCharge, TableChatMessage, TableSeat, TableState } from '../../protocol/tables.ts';
import type { TableModeInfo } from '../../race/neighbours.ts';
import type { UpgradeLevels } from '../../sim/header.ts';

/** Sign in, take a seat, wait for others, agree on the stake, pay, wait for the others' entries, count down. */
export type Step = 'entrar' | 'sentar' | 'esperarGrade' | 'negociar' | 'pagar' | 'esperar' | 'correndo';

/** One opening of the dialog. Whatever was begun for it writes here and nowhere else, however late it ends. */
export interface TableDialogState {
  passo: Step;
  modo: TableModeInfo;
  piloto: string;
  /** It opened by itself: the player has asked for nothing yet. */
  sozinha: boolean;
  /** Empty without a seat. */
  mesaId: string;
  slot: number | null;
  pagamento: TableCharge | null;
  mesa: TableState | null;
  /** How often the table was read: an answer that was overtaken by another is old. */
  leituras: number;
  /** English; translated when it is painted. */
  erro: string;
  aviso: string;
  /** The entry is signed, and the server looks for it. */
  confirmando: boolean;
  /** Something that the player asked for is under way. */
  ocupado: boolean;
  /** "3", "2", "1", "GO!" */
  countdown: string;

  falas: TableChatMessage[];
  /** What was heard of the chat so far. */
  ultimaFala: number;

  /** The stake that is being thought about, in base units; null until it is. */
  oferta: bigint | null;

  /** Levels chosen at the table `turboMesa`. */
  turbo: UpgradeLevels | null;
  turboMesa: string;
  queimando: boolean;
}

export const zerar = (modo: TableModeInfo, piloto: string, passo: Step, sozinha = false): TableDialogState => ({
  passo, modo, piloto, sozinha, mesaId: '', slot: null, pagamento: null, mesa: null, leituras: 0, erro: '', aviso: '',
  confirmando: false, ocupado: false, countdown: '', falas: [], ultimaFala: 0, oferta: null, turbo: null, turboMesa: '', queimando: false,
});

export function passoDe(mesa: TableState | null, pago: boolean): Step {
  if (!mesa) return 'sentar';
  if (mesa.status === 'aberta') return 'esperarGrade';
  if (mesa.status === 'negociando') return 'negociar';
  return mesa.status === 'cobrando' && !pago ? 'pagar' : 'esperar';
}

/** The player's own: two may race the same car, so only a reply without a seat goes by the driver. */
export const ownSeat = ({ mesa, slot, piloto }: Pick<TableDialogState, 'mesa' | 'slot' | 'piloto'>): TableSeat | undefined =>
  mesa?.jogadores.find((seat) => (slot === null ? seat.piloto === piloto : seat.slot === slot));

export function isPaid(state: TableDialogState): boolean {
  const seat = ownSeat(state);
  return seat !== undefined && seat.status !== 'reservado';
}

/** How a table has ended for its players, in words; null while it stands. */
export function ending({ status, semLugar }: TableState): string | null {
  if (semLugar) return 'Your seat is free again: the others waited too long, or your wallet no longer covers it. Whatever you still pay comes back whole.';
  if (status === 'cancelada') return 'The table expired. Your $MUZZO comes back whole.';
  return status === 'encerrada' ? 'The race at this table is over.' : null;
}

/** A raise was on the table, and the race is for the base all the same. */
export const raiseFailed = (before: TableState | null, { status, valorRaw, baseRaw }: TableState): boolean =>
  Boolean(before?.proposta) && status === 'cobrando' && valorRaw === baseRaw;

/** Takes in what the server said of the table. While money is on its way the step stays. */
export function read(state: TableDialogState, mesa: TableState): void {
  state.mesa = mesa;
  state.leituras += 1;
  if (!state.ocupado && !state.confirmando) goOn(state);
}

export function goOn(state: TableDialogState): void {
  state.passo = passoDe(state.mesa, isPaid(state));
}

/** Each seat's name: the nickname, or the driver, with a number where several drive the same. */
export function names(seats: readonly TableSeat[]): string[] {
  const count = new Map<string, number>();
  return seats.map(({ piloto, perfil }) => {
    const nth = (count.get(piloto) ?? 0) + 1;
    count.set(piloto, nth);
    if (perfil?.nick) return perfil.nick;
    const alone = seats.filter((seat) => seat.piloto === piloto).length === 1;
    return alone ? piloto.toUpperCase() : `${piloto.toUpperCase()} ${nth}`;
  });
}

/** Only the last lines stay. */
const LINES = 60;
export function hear(state: TableDialogState, lines: readonly TableChatMessage[], last: number): void {
  state.falas = [...state.falas, ...lines].slice(-LINES);
  state.ultimaFala = last;
}
