// A table's race over one WebSocket for each player. The server numbers the ticks, confirms them with everybody's
// commands, and judges; the page runs nothing else than confirmed ticks. Frames are JSON, their kind stands in `t`.
import * as v from 'valibot';
import type { RaceHeader } from '../sim/header.ts';
import { decodeBytes } from '../sim/input.ts';
import { Amount, Id, Levels, Rules } from './fields.ts';

export const TABLE_SOCKET = '/ws/mesa';
/** A close with this code refuses the player; its reason says why. */
export const REFUSED = 1008;
/** A page that closes its line without a code has left the race for good. Whatever else it closes gets this one. */
export const HUNG_UP = 1000;
/** Why a page is refused, or loses its line. */
export const ELSEWHERE = 'This race goes on in another window.';
export const LEFT = 'You left this race.';
export const UNKNOWN = 'There is no such table.';
/** Seconds from the first car home to the end for all others. */
export const BEHIND = 60;
/** Ticks in a second. */
export const HZ = 60;
/** Ticks by which the page's commands run ahead of its clock, and at most ahead of the last confirmed tick. */
export const LEAD = 6;
export const AHEAD = 8 * LEAD;

const Tick = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(2 ** 31));
/** One check for the whole list: hundreds of players send dozens of them a second. */
const Bytes = v.custom<number[]>(
  (list) => Array.isArray(list) && list.length > 0 && list.length <= AHEAD && list.every((byte) => Number.isInteger(byte) && byte >= 0 && byte < 256),
);
/** Would steer harder than a wheel can. */
const NO_STEER = 128;

/** Whether a page is on show that opened its line by itself. */
const Alone = v.picklist(['visivel', 'oculta']);
export type Alone = v.InferOutput<typeof Alone>;

/**
 * As soon as the socket is open. The token stands here so that it never stands in a logged address. `sozinha`: no press of
 * the player has opened this line, so it takes the race from no page that plays it.
 */
const Enter = v.object({ t: v.literal('entrar'), token: v.nullable(v.string()), mesa: Id, regras: Rules, sozinha: v.optional(Alone) });
/** The answer to every "sala". */
const Ready = v.object({ t: v.literal('pronto') });
/** Buttons and steer, a byte of each for each tick from `de` on; the last command for a tick counts until it is confirmed. */
const Command = v.pipe(
  v.object({ t: v.literal('cmd'), de: Tick, i: Bytes, s: Bytes }),
  v.check(({ i, s }) => i.length === s.length && !s.includes(NO_STEER)),
);
/** The player's car has crossed the line, once. The server knows better. */
const LineCrossed = v.object({ t: v.literal('fim') });
const Ping = v.object({ t: v.literal('ping'), n: v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(2 ** 32 - 1)) });

export type TableEnterMessage = v.InferOutput<typeof Enter>;
export type TableReadyMessage = v.InferOutput<typeof Ready>;
export type TableCommandMessage = v.InferOutput<typeof Command>;
export type TableLineCrossedMessage = v.InferOutput<typeof LineCrossed>;
export type TablePingMessage = v.InferOutput<typeof Ping>;
export type PageMessage = TableEnterMessage | TableReadyMessage | TableCommandMessage | TableLineCrossedMessage | TablePingMessage;

/** Consecutive ticks of one human: buttons and steer, a byte for each tick, as base64. */
const Lane = v.object({ i: v.string(), s: v.string() });
export type Lane = v.InferOutput<typeof Lane>;

const orNothing = <Schema extends v.GenericSchema>(schema: Schema) => v.optional(v.nullable(schema), null);

/** What a race is built from: told as soon as it is drawn, so that pages can be ready for its start. */
export const Built = v.object({
  track: v.string(),
  seed: v.number(),
  /** Drivers in seat order; a seat is its index here, never its driver. */
  humans: v.array(v.string()),
  field: v.optional(v.number()),
  laps: v.optional(v.number()),
  /** Bought levels of each seat. */
  upgradesPorVaga: v.optional(v.array(Levels)),
});

export type BuiltFrom = v.InferOutput<typeof Built>;

export function builtFrom({ track, seed, humans = [], field, laps, upgradesPorVaga }: RaceHeader): BuiltFrom {
  return { track, seed, humans, field, laps, ...(upgradesPorVaga && { upgradesPorVaga }) };
}

/** Who is in the room, by seat. */
const Room = v.object({ t: v.literal('sala'), jogadores: v.array(v.object({ ligado: v.boolean() })), corrida: v.optional(Built) });

const Start = v.object({
  t: v.literal('largar'),
  mesa: Id,
  ...Built.entries,
  /** The receiver's own seat. */
  voce: v.optional(v.number()),
  hz: v.optional(v.number()),
  /** The first tick that will be sent; above 0 for whoever joins a running race. */
  tick: v.optional(v.number()),
  atraso: v.optional(v.number()),
  /** Everybody's commands from tick 0 up to `tick`, to be run before the first picture. */
  historico: v.optional(v.array(Lane)),
});
export type TableStartMessage = v.InferOutput<typeof Start>;

/** A lane for each human, in seat order; `de` is their first tick. Whether they can be read is told by `ticksOf`. */
const Ticks = v.object({ t: v.literal('ticks'), de: Tick, j: v.optional(v.array(v.custom<Lane>(() => true)), []) });
export type TableTicksMessage = v.InferOutput<typeof Ticks>;

const Standing = v.object({
  slot: v.optional(v.number()),
  piloto: v.string(),
  posicao: v.number(),
  /** Nothing where the seat did not finish. */
  tempoMs: orNothing(v.number()),
  abandonou: v.optional(v.boolean(), false),
  premioRaw: v.optional(Amount, '0'),
});
export type TableStanding = v.InferOutput<typeof Standing>;

/** In finishing order: the first row has won. */
const Result = v.object({ classificacao: v.array(Standing), boloRaw: Amount, taxaRaw: Amount });
export type TableResult = v.InferOutput<typeof Result>;

/** Without a result nobody has won, and every entry goes back. */
const End = v.object({ t: v.literal('fim'), resultado: orNothing(Result), erro: orNothing(v.string()) });
export type TableEndMessage = v.InferOutput<typeof End>;

const Pong = v.object({ t: v.literal('pong'), n: v.number() });
export type TableRoomMessage = v.InferOutput<typeof Room>;
export type TablePongMessage = v.InferOutput<typeof Pong>;
export type ServerMessage = TableRoomMessage | TableStartMessage | TableTicksMessage | TableEndMessage | TablePongMessage;
/** As it is written: amounts are text. */
export type SentByServer = v.InferInput<typeof Room | typeof Start | typeof Ticks | typeof End | typeof Pong>;

const PAGE = v.variant('t', [Enter, Ready, Command, LineCrossed, Ping]);
const SERVER = v.variant('t', [Room, Start, Ticks, End, Pong]);

/** Null for a frame that isn't one of these: it is ignored. */
export const readPageMessage = (frame: unknown): PageMessage | null => read(PAGE, frame);
export const readServerMessage = (frame: unknown): ServerMessage | null => read(SERVER, frame);

function read<Schema extends v.GenericSchema>(schema: Schema, frame: unknown): v.InferOutput<Schema> | null {
  try {
    const message = v.safeParse(schema, JSON.parse(String(frame)));
    return message.success ? message.output : null;
  } catch {
    return null; // no JSON
  }
}

/** One tick as the server confirmed it: the bytes of buttons and steer for each human, in seat order. */
export type ConfirmedTick = (readonly [buttons: number, steer: number] | readonly [])[];

/**
 * The ticks of some lanes, as many as the first one has. A shorter lane leaves an empty pair: a released input. Throws
 * when a lane is none.
 */
export function ticksOf(lanes: readonly Lane[]): ConfirmedTick[] {
  const read = lanes.map((lane) => {
    const { i, s } = v.parse(Lane, lane);
    return { buttons: decodeBytes(i), steer: decodeBytes(s) };
  });
  return (read[0]?.buttons ?? []).map((_, tick) =>
    read.map(({ buttons, steer }) => (tick < buttons.length && tick < steer.length ? ([buttons[tick]!, steer[tick]!] as const) : [])),
  );
}
