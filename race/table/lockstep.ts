// The line to a table's race. It sends the player's command for the ticks to come and hands over, in order, the ticks that
// the server has confirmed; of cars it knows nothing. A command reaches the race about 100 ms after it was given.
import {
  AHEAD, HUNG_UP, HZ, LEAD, readServerMessage, REFUSED, TABLE_SOCKET, ticksOf,
  type Alone, type ConfirmedTick, type PageMessage, type ServerMessage,
  type TableEndMessage, type TableResult, type TableRoomMessage, type TableStartMessage, type TableTicksMessage,
} from '../../protocol/table-race.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import { byteToSteer, packInput, steerToByte } from '../../sim/input.ts';
import type { VehicleInput } from '../../sim/vehicle.ts';

/** What is used of a browser's socket. */
export type Line = Pick<WebSocket, 'readyState' | 'send' | 'close' | 'addEventListener'>;

export interface Surroundings {
  /** Milliseconds on a clock that nobody sets. */
  now(): number;
  /** Calls again and again, until what it returns is called. */
  every(pause: number, act: () => void): () => void;
  /** Base address of the game server; empty without one. */
  server(): string;
  open(address: string): Line;
}

export interface TableHooks {
  sala?(message: TableRoomMessage): void;
  largar?(message: TableStartMessage): void;
  fim?(message: TableEndMessage): void;
  erro?(reason: string): void;
  fechou?(close: { code: number; reason: string }): void;
}

export interface TableLinkStatus {
  fase: 'desligado' | 'sala' | 'correndo' | 'fim';
  mesa: string;
  /** The next tick that the game will run. */
  tick: number;
  /** Ticks confirmed up to here. */
  confirmados: number;
  /** Ticks that wait for the game. */
  atrasoFila: number;
  /** Milliseconds there and back, smoothed; null before the first answer. */
  rtt: number | null;
  resultado: TableResult | null;
  erro: string | null;
}

/** Milliseconds. The server gathers commands for some 51 ms; pictures may stop without notice, this beat doesn't. */
const BEAT = 25;
const PING = 2000;
/** Between two messages with one and the same command. */
const QUIET = 30;
/** Pings that wait for an answer. */
const MOST_PINGS = 8;
/**
 * Looks in a row, one every PING, that find no new word of the server on a line that lives. A room may say nothing for the half minute
 * in which it waits for players.
 */
const MOST_SILENT = { room: 20, race: 8 };
/** Ticks that one picture may catch up. */
const MOST_TICKS = 10;
const OPEN = 1;
/** The start's origin is a fraction: without this the clock is a tick short in a quarter of all starts. */
const ROUNDING = 1e-6;

/** What the page says of a line that broke, unlike one that the server refused: the race goes on without its player. */
const BROKEN = { failed: 'a conexao caiu', closed: 'conexao encerrada' };
export const isBroken = (reason: string | null): boolean => Object.values(BROKEN).includes(reason ?? '');

const fresh = (mesa = '', hooks: TableHooks = {}) => ({
  mesa,
  hooks,
  phase: 'desligado' as TableLinkStatus['fase'],
  line: null as Line | null,
  /** Takes every listener off the line. */
  listening: new AbortController(),
  start: null as TableStartMessage | null,
  queue: [] as ConfirmedTick[],
  next: 0,
  confirmed: 0,
  hz: HZ,
  /** When tick 0 was, by this page's clock. */
  origin: 0,
  input: null as Readonly<VehicleInput> | null,
  sent: { from: -1, to: -1, buttons: -1, steer: -1, at: -Infinity },
  crossed: false,
  result: null as TableResult | null,
  error: null as string | null,
  pings: new Map<number, number>(),
  pingNumber: 0,
  rtt: null as number | null,
  /** Looks since the server's last word. */
  silent: 0,
  timers: [] as (() => void)[],
});

export function lockstep({ now, every, server, open }: Surroundings) {
  // A new one for each connection: nothing survives from one race to the next.
  let link = fresh();

  /** `sozinha`: no press has asked for it. */
  function conectar({ token, mesaId, ganchos = {}, sozinha }: { token: string | null; mesaId: string; ganchos?: TableHooks; sozinha?: Alone }): void {
    hangUp(HUNG_UP);
    link = fresh(mesaId, ganchos);
    if (!server()) return fail('servidor nao configurado');
    let line: Line;
    try {
      line = open(server().replace(/^http/, 'ws') + TABLE_SOCKET);
    } catch {
      return fail('nao deu para abrir a conexao');
    }
    link.line = line;
    link.phase = 'sala';
    link.timers = [every(PING, watch)];
    const { signal } = link.listening;
    line.addEventListener('open', () => void send({ t: 'entrar', token, mesa: mesaId, regras: RULES_VERSION, sozinha }), { signal });
    const read = ({ data }: MessageEvent): void => {
      link.silent = 0;
      const message = readServerMessage(data);
      if (message) hear(message);
    };
    line.addEventListener('message', read, { signal });
    line.addEventListener('error', () => fail(BROKEN.failed), { signal });
    const closed = ({ code, reason }: CloseEvent): void => {
      if (link.phase !== 'fim') fail(code === REFUSED ? reason || 'recusado' : BROKEN.closed);
      tell('fechou', { code, reason });
    };
    line.addEventListener('close', closed, { signal });
  }

  function hear(message: ServerMessage): void {
    if (message.t === 'sala') tell('sala', message);
    if (message.t === 'largar') start(message);
    if (message.t === 'ticks') take(message);
    if (message.t === 'fim') {
      link.phase = 'fim';
      link.result = message.resultado;
      link.error = message.erro;
      const ended = link;
      tell('fim', message);
      // The hook may have begun another race.
      if (link === ended) hangUp();
    }
    if (message.t === 'pong') {
      const asked = link.pings.get(message.n);
      if (asked === undefined) return;
      link.pings.delete(message.n);
      const sample = Math.max(0, now() - asked);
      link.rtt = link.rtt === null ? sample : 0.7 * link.rtt + 0.3 * sample;
    }
  }

  function start(message: TableStartMessage): void {
    const tick = message.tick ?? 0;
    const isFirst = !link.start;
    link.start = message;
    link.phase = 'correndo';
    link.hz = message.hz || HZ;
    link.origin = now() - (tick * 1000) / link.hz;
    link.next = link.confirmed = tick;
    if (isFirst) {
      const beat = (): void => {
        if (link.input) enviarEntrada(link.input);
      };
      link.timers.push(every(PING, ping), every(BEAT, beat));
      ping();
    }
    tell('largar', message);
  }

  function take({ de, j }: TableTicksMessage): void {
    let ticks: ConfirmedTick[];
    try {
      ticks = ticksOf(j);
    } catch {
      const broken = link;
      fail('lote invalido do servidor');
      // What comes after it would be another race.
      if (link === broken) hangUp(HUNG_UP);
      return;
    }
    const known = Math.max(0, link.confirmed - de);
    if (known >= ticks.length) return;
    link.queue.push(...ticks.slice(known));
    // It was ahead of this page's clock before, too: the clock is late, as the start message was, and would never let a command go.
    if (link.confirmed > tickNow() + LEAD) link.origin = now() - ((de + ticks.length) * 1000) / link.hz;
    link.confirmed = de + ticks.length;
  }

  /** Where the race should be by this page's clock. */
  const tickNow = (): number => Math.floor(((now() - link.origin) * link.hz) / 1000 + ROUNDING);

  /**
   * Offers the player's controls for all ticks that aren't confirmed yet, up to a little past this page's clock. The
   * record itself is kept, and sent again as it then is.
   */
  function enviarEntrada(input?: Readonly<VehicleInput> | null): void {
    if (link.phase !== 'correndo') return;
    link.input = input ?? link.input;
    if (!link.input) return;
    const { confirmed: from, sent } = link;
    const at = now();
    const to = Math.min(tickNow() + LEAD, from + AHEAD);
    if (to <= from) return;
    const buttons = packInput(link.input);
    const steer = steerToByte(link.input.steer);
    if (buttons === sent.buttons && steer === sent.steer) {
      if (from === sent.from && to === sent.to) return;
      if (at - sent.at < QUIET) return;
    }
    sent.at = at;
    const fill = (byte: number): number[] => Array<number>(to - from).fill(byte);
    if (send({ t: 'cmd', de: from, i: fill(buttons), s: fill(steer) })) link.sent = { from, to, buttons, steer, at };
  }

  /** Hands over the oldest ticks; each call of `aplicar` must run exactly one. */
  function consumir(aplicar: (tick: ConfirmedTick) => void, teto?: number): number {
    if (link.phase !== 'correndo' && link.phase !== 'fim') return 0;
    const running = link;
    let count = 0;
    while (running.queue.length && count < (teto || MOST_TICKS)) {
      aplicar(running.queue.shift()!);
      running.next++;
      count++;
    }
    return count;
  }

  function avisarFim(): void {
    if (link.crossed || link.phase !== 'correndo') return;
    link.crossed = true;
    send({ t: 'fim' });
  }

  /** Ends the line; no hook hears of it. Without a code the server takes it that the player has left the race for good. */
  function hangUp(code?: number): void {
    for (const stop of link.timers) stop();
    link.timers = [];
    // A socket that is closed while it connects reports an error, which would reach the next race.
    link.listening.abort();
    link.line?.close(code);
    link.line = null;
  }

  function ping(): void {
    if (link.phase !== 'correndo') return;
    link.pingNumber = (link.pingNumber + 1) >>> 0;
    link.pings.set(link.pingNumber, now());
    const [oldest] = link.pings.keys();
    if (link.pings.size > MOST_PINGS) link.pings.delete(oldest!);
    send({ t: 'ping', n: link.pingNumber });
  }

  /** A line may die without a word to the browser. A new one may work. */
  function watch(): void {
    // One that has ended was told of. By the clock, a page that stood still itself would take its line for dead.
    if (link.line!.readyState > OPEN || ++link.silent <= (link.start ? MOST_SILENT.race : MOST_SILENT.room)) return;
    const dead = link;
    fail(BROKEN.closed);
    if (link === dead) hangUp(HUNG_UP);
  }

  function send(message: PageMessage): boolean {
    if (link.line?.readyState !== OPEN) return false;
    try {
      link.line.send(JSON.stringify(message));
      return true;
    } catch {
      return false;
    }
  }

  function fail(reason: string): void {
    link.error = reason;
    tell('erro', reason);
  }

  /** A hook that breaks never breaks the line. */
  function tell<Name extends keyof TableHooks>(name: Name, ...what: Parameters<NonNullable<TableHooks[Name]>>): void {
    try {
      (link.hooks[name] as ((...what: unknown[]) => void) | undefined)?.(...what);
    } catch (error) {
      console.error('[mesa]', error);
    }
  }

  return {
    conectar,
    pronto: () => void send({ t: 'pronto' }),
    enviarEntrada,
    consumir,
    avisarFim,
    desligar: () => hangUp(),
    estado: (): TableLinkStatus => ({
      fase: link.phase,
      mesa: link.mesa,
      tick: link.next,
      confirmados: link.confirmed,
      atrasoFila: link.queue.length,
      rtt: link.rtt === null ? null : Math.round(link.rtt),
      resultado: link.result,
      erro: link.error,
    }),
    largada: (): TableStartMessage | null => link.start,
    byteToSteer,
  };
}
export type TableLink = ReturnType<typeof lockstep>;
