// The races that this server runs, and the players' lines into them. The database knows which server has which table: one
// that ends in the middle of a race has lost it, and every entry goes back.
import { HZ, LEFT, readPageMessage, type SentByServer, type TableEnterMessage } from '../../protocol/table-race.ts';
import { RULES_VERSION, type RaceHeader } from '../../sim/header.ts';
import { report, type Guest, type Job, type Listener } from '../answers.ts';
import type { Game } from '../game.ts';
import { laterRefusal } from '../leaving.ts';
import { CLOSED } from '../lines.ts';
import { Refusal, tooMany } from '../refusal.ts';
import { walletOf } from '../sessions.ts';
import { atMost } from '../visitor.ts';
import { cancel, payOut } from './ends.ts';
import { hostName, isReachable, passOn } from './passed-on.ts';
import { seatOf, seatsOf, tableOf, type Table } from './records.ts';
import { Room } from './room.ts';
import { needRules } from './rules.ts';

/** Milliseconds. */
const STEP = 1000 / HZ;
/** After the last entry, the race starts without those who are missing. */
const GATHER = 30_000;
const RETRY = 2_000;
/** Between two looks at all races. */
const LOOK = 5_000;
/**
 * Looks in a row without a new sign after which a race is opened that nobody has come to, sooner where others can pass players
 * on: they may have reached a server of other rules. And those after which it is lost. Clocks differ, so they say nothing; and a
 * server whose line to the database falls silent needs half a minute to take another one.
 */
const SILENT = { open: GATHER / LOOK, reachable: 2, lost: 8 };
/** Of one player. Whoever comes back in the middle of a race is told all of it. */
const mayEnter = atMost(20, 10_000);
/** Close code of a server that begins nothing more. */
const RESTARTS = 1012;

class Hall {
  readonly #game: Game;
  /** Names this server, until it ends. */
  readonly #host: string;
  /** By table. */
  readonly #rooms = new Map<string, Promise<Room>>();
  readonly #running = new Set<Room>();
  /** Whose race another server runs. */
  readonly #passed = new Set<Guest>();
  /** The last sign of each race, and how many looks since have found no newer one. */
  #signs = new Map<string, { at: number | null; looks: number }>();
  #timer: NodeJS.Timeout | undefined;
  #closed = false;

  constructor(game: Game) {
    this.#game = game;
    this.#host = hostName(game.setup.peer, game.key);
  }

  /** The first message says who it is, and for which table. */
  welcome(guest: Guest): Listener {
    let place: { room: Room; slot: number } | null = null;
    /** To the server that runs the race. */
    let passed: Listener | null = null;
    let asked = false;
    let gone = false;
    return {
      hear: (frame) => {
        if (passed) return passed.hear(frame);
        const message = readPageMessage(frame);
        if (place && message) place.room.hear(place.slot, message, performance.now());
        if (asked || message?.t !== 'entrar') return;
        asked = true;
        this.#enter(message, guest).then(
          (entered) => {
            if (!entered || gone) return;
            if ('host' in entered) {
              passed = passOn(entered.host, frame, guest);
              this.#passed.add(guest);
              return;
            }
            if (!entered.room.join(entered.slot, guest, performance.now(), message.sozinha)) return;
            place = entered;
            this.#mark(entered.room, [entered.slot], 'pago').catch(report);
          },
          (error: Error) => {
            if (!(error instanceof Refusal)) report(error);
            // Its page comes back by itself, and finds a server that stays.
            if (error instanceof Refusal && error.code === 'SERVER_LEAVES') guest.close('', RESTARTS);
            else guest.close(error instanceof Refusal ? error.message : 'Something broke here. Try again.');
          },
        );
      },
      gone: (code) => {
        gone = true;
        passed?.gone(code);
        this.#passed.delete(guest);
        if (!place) return;
        place.room.leave(place.slot, guest, performance.now(), code === CLOSED);
        // What fails is written at the next look.
        if (code === CLOSED) this.#mark(place.room, place.room.left(), 'abandonou').catch(report);
      },
    };
  }

  async #enter({ token, mesa: id, regras }: TableEnterMessage, guest: Guest): Promise<{ room: Room; slot: number } | { host: string } | null> {
    const { database } = this.#game;
    const wallet = token && (await walletOf(this.#game, token));
    if (!wallet) throw new Refusal('SESSION_INVALID', 'Sign in with your wallet again.');
    if (!mayEnter(wallet)) throw tooMany();
    const table = await tableOf(database.read, id);
    const seat = (await seatsOf(database.read, table)).find((one) => one.wallet === wallet);
    if (!seat || seat.status === 'reservado') throw new Refusal('BAD_REQUEST', 'Your entry for this table is not paid.');
    guest.admit?.();
    if (table.result || table.status === 'cancelada') {
      // Whoever was away at the end hears of it all the same.
      const end: SentByServer = { t: 'fim', resultado: table.result && JSON.parse(table.result) };
      guest.send(JSON.stringify(end));
      guest.close();
      return null;
    }
    // It would show another race than the one that counts.
    needRules(regras, table.rules);
    // Nobody races at two tables.
    if (seat.status === 'abandonou' && (await seatOf(database.read, wallet))) throw new Refusal('BAD_REQUEST', LEFT);
    try {
      return { room: await this.open(table), slot: seat.slot };
    } catch (error) {
      const host = await this.#hostOf(id);
      if (!host || host === this.#host || !isReachable(host)) throw error;
      return { host };
    }
  }

  /** Another server has the race, maybe only since a moment ago. One of other rules still has to come for it. */
  async #hostOf(id: string): Promise<string | null> {
    const { host, rules, status } = await tableOf(this.#game.database.read, id);
    if (host || rules === RULES_VERSION || status !== 'correndo' || this.#closed) return host;
    await new Promise((again) => setTimeout(again, RETRY).unref());
    return this.#hostOf(id);
  }

  /** The room of a table whose race nobody else runs. */
  open(table: Table): Promise<Room> {
    let opened = this.#rooms.get(table.id);
    if (!opened) {
      opened = this.#claim(table);
      this.#rooms.set(table.id, opened);
      opened.catch(() => this.#rooms.delete(table.id));
    }
    return opened;
  }

  async #claim({ id }: Table): Promise<Room> {
    const { database, chain } = this.#game;
    const now = Date.now();
    const claim = `update stake_tables set host = $1, alive_at = $2 where id = $3 and status = 'correndo' and host is null and rules = $4 returning *`;
    const before = await tableOf(database.read, id);
    if (before.alive_at! > this.#game.leavesAt) throw laterRefusal();
    const [table] = await database.atomic((query) => query<Table>(claim, this.#host, now, id, RULES_VERSION));
    if (!table) {
      const racing = before.status === 'correndo';
      throw new Refusal('BAD_REQUEST', racing ? 'This race was cut off. If it does not go on, every entry is paid back.' : 'This table is not racing yet.');
    }
    const seats = await seatsOf(database.read, table);
    const room = new Room({
      table: id,
      header: JSON.parse(table.header!) as RaceHeader,
      robots: seats.map(({ wallet }) => chain?.robots.has(wallet) === true),
      now: performance.now(),
      latest: performance.now() + before.alive_at! + GATHER - now,
    });
    this.#running.add(room);
    this.#timer ??= setInterval(() => this.#step(), STEP).unref();
    return room;
  }

  /** Resolves once every race has ended that was drawn before this server was told to end. */
  async rest(): Promise<void> {
    const { database, leavesAt } = this.#game;
    // Their players are on the way here, or to another server.
    const drawn = `select id from stake_tables where status = 'correndo' and host is null and alive_at <= $1`;
    for (;;) {
      const waiting = await database.read(drawn, leavesAt).catch(report);
      if (waiting && !waiting.length && !this.#rooms.size && !this.#passed.size) return;
      await new Promise((again) => setTimeout(again, RETRY));
    }
  }

  close(): void {
    this.#closed = true;
    clearInterval(this.#timer);
  }

  #step(): void {
    for (const room of this.#running) {
      try {
        room.step(performance.now());
      } catch (error) {
        report(error as Error);
        room.broken = true;
      }
      if (!room.over && !room.broken) continue;
      this.#running.delete(room);
      void this.#settle(room);
    }
    if (this.#running.size) return;
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  /** Until the database has it, nobody has won anything. */
  async #settle(room: Room): Promise<void> {
    const { database, chain } = this.#game;
    const { id } = room;
    const robots = new Set(chain?.robots.keys());
    while (!this.#closed) {
      try {
        const resultado = await database.atomic(async (query) => {
          const table = await tableOf(query, id);
          // Another server took this one for dead; or all is written down, and the answer got lost.
          if (table.status !== 'correndo' || table.host !== this.#host) return table.result && JSON.parse(table.result);
          return payOut(query, table, room.broken ? [] : room.standings(), robots);
        });
        this.#rooms.delete(id);
        return room.end({ t: 'fim', resultado });
      } catch (error) {
        report(error as Error);
        await new Promise((again) => setTimeout(again, RETRY).unref());
      }
    }
  }

  /** Whoever has left may sit down elsewhere; whoever comes back may not. */
  async #mark({ id }: Room, slots: number[], status: 'pago' | 'abandonou'): Promise<void> {
    const mark = `update stake_seats set status = $1 where table_id = $2 and slot = $3 and status in ('pago', 'abandonou') and status <> $1`;
    for (const slot of slots) await this.#game.database.atomic((query) => query(mark, status, id, slot));
  }

  /** Tells the other servers that its races are alive, and finds those that nobody runs. */
  async watch(): Promise<void> {
    const { database } = this.#game;
    const now = Date.now();
    if (this.#rooms.size) {
      // One by one: a race that this server has claimed and could not open is lost.
      const alive = `update stake_tables set alive_at = $1 where id = $2 and host = $3 and status = 'correndo'`;
      await database.atomic(async (query) => {
        for (const id of this.#rooms.keys()) await query(alive, now, id, this.#host);
      });
    }
    for (const room of this.#running) await this.#mark(room, room.left(), 'abandonou');
    const racing = await database.read<Table>(`select * from stake_tables where status = 'correndo'`);
    const last = this.#signs;
    const patience = isReachable(this.#host) ? SILENT.reachable : SILENT.open;
    this.#signs = new Map(racing.map(({ id, alive_at: at }) => [id, { at, looks: last.get(id)?.at === at ? last.get(id)!.looks + 1 : 0 }]));
    for (const table of racing) {
      const { looks } = this.#signs.get(table.id)!;
      // Nobody came: it runs all the same, for whoever still does.
      if (!table.host && looks >= patience) await this.open(table).catch(() => undefined);
      if (looks < SILENT.lost) continue;
      await database.atomic(async (query) => {
        const current = await tableOf(query, table.id);
        if (current.status === 'correndo' && current.alive_at === table.alive_at) await cancel(query, current);
      });
    }
  }
}

const halls = new WeakMap<Game, Hall>();

export function hallOf(game: Game): Hall {
  const hall = halls.get(game) ?? new Hall(game);
  halls.set(game, hall);
  return hall;
}

export const watchRaces: Job = { pause: LOOK, run: (game) => hallOf(game).watch() };
