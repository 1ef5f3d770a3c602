// An hour at the tables, with honest players and others, and a server that is killed again and again: at its end every token
// is where it belongs, and the treasury has its fees and nothing else.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate as breathe } from 'node:timers/promises';
import { address, type Signature } from '@solana/kit';
import { getCloseAccountInstruction } from '@solana-program/token-2022';
import { expect, test, vi } from 'vitest';
import { claimVehicle } from '../protocol/burns.ts';
import { chargeSeat, leaveSeat, paySeat, readMyTable, takeSeat } from '../protocol/tables.ts';
import { accountOf, instructionsOf, type Payment } from '../protocol/transactions.ts';
import { Rng } from '../maths/numbers.ts';
import type { Api } from '../server/api.ts';
import { give, payGifts } from '../server/chain/gifts.ts';
import { payPrizes } from '../server/chain/payout.ts';
import { keepDeadlines } from '../server/tables/deadlines.ts';
import { cancel, payOut } from '../server/tables/ends.ts';
import { findEntries } from '../server/tables/entries.ts';
import { seatsOf, tableOf, type Table } from '../server/tables/records.ts';
import { openMortal, Player } from './server-fixture.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
/**
 * Amounts are counted in the smallest unit, a millionth of a token.
 */
const TOKEN = 1_000_000n;
/** In each place of KINDS. */
const PLAYERS = 7;

type Kind = 'honest' | 'pays twice' | 'closes the account' | 'never pays' | 'pays too late';
/**
 * Honest stands here twice, so with seven players for each place 14 of the 42 guests are honest.
 */
const KINDS: Kind[] = ['honest', 'honest', 'pays twice', 'closes the account', 'never pays', 'pays too late'];

const dice = new Rng(29);
const happens = (chance: number): boolean => dice.next() < chance;
/**
 * The test's own clock, which Date.now gives back once the test has begun. It moves only where
 * something is added to it.
 */
let now = Date.now();
/**
 * Replaced after each kill. Whoever needs the server reads this variable at that moment; an api
 * kept from before would belong to a dead one.
 */
let api: Api;
let end: () => Promise<void>;
let kills = 0;
const data = mkdtempSync(join(tmpdir(), 'hour-'));

async function start(): Promise<void> {
  // The same directory each time: a new server has to go on from what the killed one had written.
  ({ api, kill: end } = await openMortal({ data, finality: 5, idle: true }));
}

/** Does something, and now and then the server is killed in its middle. Whoever asked for it tries again later. */
async function attempt(work: () => Promise<unknown>): Promise<void> {
  // The work is under way before the dice decide on a kill, and its failure is swallowed, as the
  // next round tries again.
  const done = work().catch(() => undefined);
  if (happens(0.01)) {
    // Between 0 and 59 turns of the event loop, so that the kill hits the work at ever different
    // points.
    for (let step = Math.floor(dice.next() * 60); step > 0; step--) await breathe();
    const { close } = api;
    await end();
    // The interrupted work has to come to its end while api is still the old server. Started
    // earlier, the new one could be given the second half of it.
    await done;
    await close();
    await start();
    kills++;
  }
  await done;
}

class Guest {
  readonly player: Player;
  readonly kind: Kind;
  /** What the page keeps until the server's last word. */
  paid: { mesaId: string; assinatura: string } | null = null;
  /** What the wallet still shows, and when its owner says yes. */
  asked: { mesaId: string; entry: Payment; at: number } | null = null;
  /** What was paid already, and can be paid once more: that comes back, and fills the treasury in between. */
  again: { entry: Payment; until: number } | null = null;

  constructor(player: Player, kind: Kind) {
    this.player = player;
    this.kind = kind;
  }

  async play(sitsDown: boolean): Promise<void> {
    const { mesa, pago } = await this.player.ask(api, readMyTable, {});
    // A payment without the server's last word comes first, then one the wallet still shows. Only
    // a guest with neither looks at the table, or it could pay twice for one seat.
    if (this.paid) return this.confirm();
    if (this.asked) return this.pay(this.asked);
    if (!mesa) {
      if (!sitsDown || happens(0.3)) return;
      await this.player.ask(api, takeSeat, { modo: happens(0.7) ? 'duel' : 'street', piloto: 'luna' });
    } else if (mesa.status === 'cobrando' && !pago && this.kind !== 'never pays') await this.ask(mesa.id);
    else if (mesa.status === 'aberta' && happens(0.1)) await this.player.ask(api, leaveSeat, { mesaId: mesa.id });
  }

  async ask(mesaId: string): Promise<void> {
    const entry = this.player.entry(api, await this.player.ask(api, chargeSeat, { mesaId }));
    // Half of the late payers' entries wait six minutes. pay() returns at once for these, and
    // play() takes them up again in a later round.
    this.asked = { mesaId, entry, at: now + (this.kind === 'pays too late' && happens(0.5) ? 6 * MINUTE : 0) };
    await this.pay(this.asked);
  }

  async pay({ mesaId, entry, at }: NonNullable<Guest['asked']>): Promise<void> {
    if (at > now) return;
    // Forgotten before the payment goes out. If that fails, neither asked nor paid is set, and the
    // next round asks for a new charge if the seat is still unpaid.
    this.asked = null;
    this.paid = { mesaId, assinatura: await this.player.pay(api, entry) };
    if (this.kind === 'pays twice') this.again = { entry, until: now + 50 * MINUTE };
    // Closed right after paying, so a prize or a refund may find no account to go to until open()
    // has run.
    if (this.kind === 'closes the account') await this.close();
    now += 3 * SECOND;
    await this.confirm();
  }

  async confirm(): Promise<void> {
    const known = this.paid!;
    // The two codes are final answers and end the matter. Any other error is thrown on and leaves
    // paid in place, so the same signature is sent again next round.
    await this.player.ask(api, paySeat, known).catch((error) => {
      if (error.code !== 'PAGAMENTO_RECUSADO' && error.code !== 'BAD_REQUEST') throw error;
    });
    this.paid = null;
  }

  /** All tokens go to the bank, and the account's SOL too. */
  async close(): Promise<void> {
    const { token } = api.game.chain!;
    const { signer } = this.player;
    const account = await accountOf(signer.address, token);
    const amount = await tokensIn(this.player.wallet);
    // An account that still holds tokens cannot be closed, so the transfer of the whole balance
    // comes before the closing.
    const rest = await instructionsOf({ token, from: signer, to: bank.signer.address, amount, memo: '' });
    await this.player.send(api, [...rest, getCloseAccountInstruction({ account, destination: bank.signer.address, owner: signer }, { programAddress: token.program })]);
  }

  /** The bank opens it again, with enough for the next entries. */
  async open(): Promise<void> {
    const { token } = api.game.chain!;
    // A missing account counts as 0 tokens, so this covers a closed one and one that has merely
    // run low.
    if ((await tokensIn(this.player.wallet)) < 50_000n * TOKEN) {
      await bank.pay(api, { token, from: bank.signer, to: this.player.signer.address, amount: 100_000n * TOKEN, memo: '' });
    }
  }
}

/**
 * Set in the test once the guests have joined; close() and open() need it. It is also the guests'
 * referrer and gets the treasury's first stock, and its wallet is counted in the sums.
 */
let bank: Player;

async function tokensIn(wallet: string): Promise<bigint> {
  const { rpc, token } = api.game.chain!;
  // Asked by owner, not by account: a wallet whose account is closed gives an empty list and so
  // 0n, where asking for that account's balance would fail.
  const { value } = await rpc.getTokenAccountsByOwner(address(wallet), { mint: token.mint }, { encoding: 'jsonParsed' }).send();
  return value.reduce((sum, { account }) => sum + BigInt(account.data.parsed.info.tokenAmount.amount), 0n);
}

/** Of a wallet and its token account. */
async function solIn(wallet: string): Promise<bigint> {
  const { rpc, token } = api.game.chain!;
  const [own, account] = [address(wallet), await accountOf(address(wallet), token)];
  // The SOL that a token account holds moves to the bank when it is closed. Counting both places
  // keeps such moves out of the final sum.
  return (await rpc.getBalance(own).send()).value + (await rpc.getBalance(account).send()).value;
}

const sumOf = async (wallets: string[], what: (wallet: string) => Promise<bigint>): Promise<bigint> =>
  (await Promise.all(wallets.map(what))).reduce((sum, one) => sum + one, 0n);

/** The fees of all that stands in the chain's file. */
const feesPaid = (): bigint =>
  readFileSync(join(data, 'chain.log'), 'utf8').split('\n').slice(1, -1).reduce((sum, line) => sum + BigInt(JSON.parse(line).meta.fee), 0n);

async function race({ id }: Table): Promise<void> {
  await api.game.database.atomic(async (query) => {
    const table = await tableOf(query, id);
    // The row passed in was read earlier. Inside the transaction the table is read anew, so one
    // that has ended since is not paid out twice.
    if (table.status !== 'correndo') return;
    const seats = await seatsOf(query, table);
    const standings = seats.map(({ slot }, index) => ({ slot, place: index + 1, timeMs: happens(0.9) ? 1000 : null, left: false }));
    // One race in ten is called off. For the others, cars without a time go last and places are
    // given anew: times of null and 1000 become 1000 in place 1 and null in place 2.
    if (happens(0.1)) await cancel(query, table);
    else await payOut(query, table, standings.toSorted((a, b) => (b.timeMs ?? 0) - (a.timeMs ?? 0)).map((one, index) => ({ ...one, place: index + 1 })), new Set());
  });
}

/** What belongs to players and is still in the treasury. */
async function owedToPlayers(): Promise<bigint> {
  const { read } = api.game.database;
  const entries = await read<{ amount: string }>(`select amount from stake_seats s join stake_tables t on t.id = table_id
    where s.status = 'pago' and t.status in ('cobrando', 'correndo')`);
  // Gifts are left out: they are the treasury's own to give, and do not belong to players yet.
  const owed = await read<{ amount: string; signature: Signature | null }>('select amount, signature from payouts where paid = 0 and gift is null');
  const sent = owed.flatMap(({ signature }) => signature ?? []);
  const { value } = await api.game.chain!.rpc.getSignatureStatuses(sent).send();
  // The statuses come in the order of the signatures. One that the chain knows has already left
  // the treasury, even if its payout is not marked as paid, and must not be counted as owed.
  const arrived = new Set(sent.filter((_, index) => value[index]));
  return [...entries, ...owed.filter(({ signature }) => !signature || !arrived.has(signature))].reduce((sum, { amount }) => sum + BigInt(amount), 0n);
}

test('after an hour at the tables every token is where it belongs', async () => {
  vi.spyOn(Date, 'now').mockImplementation(() => now);
  vi.spyOn(console, 'error').mockReturnValue();
  await start();
  const guests: Guest[] = [];
  for (const kind of KINDS) for (let n = 0; n < PLAYERS; n++) guests.push(new Guest(await Player.join(api), kind));
  bank = await Player.join(api);
  const { treasury, cashier, token } = api.game.chain!;
  const wallets = [...guests.map(({ player }) => player.wallet), bank.wallet, treasury];
  for (const { player } of guests) {
    await player.ask(api, claimVehicle, { piloto: 'luna' });
    // All of them were brought by the same one.
    const insert = `insert into profiles (wallet, nick, country, made_at, referrer) values ($1, $1, 'BR', 0, $2)`;
    await api.game.database.atomic((query) => query(insert, player.wallet, bank.wallet));
  }
  // This gift is promised just before the treasury is emptied, so it can only be paid from what
  // comes in later.
  await api.game.database.atomic((query) => give(query, 'style', 'last week', bank.wallet, 300_000n * TOKEN));
  // The treasury starts at zero. That is why its balance at the end can be compared with fees
  // minus gifts directly, without a value from before.
  const all: Payment = { token, from: cashier!, to: bank.signer.address, amount: await tokensIn(treasury), memo: '' };
  await new Player(cashier!).pay(api, all);
  // Taken after all preparations, so that their fees and transfers stay out of the comparison.
  const before = { tokens: await sumOf(wallets, tokensIn), sol: await sumOf(wallets, solIn), fees: feesPaid() };

  const from = now;
  let races = 0;
  // Guests sit down during the first hour only. The other three let open tables, late payments and
  // refunds come to their end.
  while (now - from < 4 * 60 * MINUTE) {
    const open = now - from < 60 * MINUTE;
    for (const guest of guests) {
      // While tables are open the account often stays closed for some rounds. Afterwards it is
      // reopened in each round, so that what is owed can arrive.
      if (guest.kind === 'closes the account' && (!open || happens(0.3))) await attempt(() => guest.open());
      await attempt(() => guest.play(open));
    }
    for (const table of await api.game.database.read<Table>(`select * from stake_tables where status = 'correndo'`)) {
      races++;
      await attempt(() => race(table));
    }
    // With four seconds for each of the six jobs below, a round takes at least 44 seconds in the
    // first hour and over ten minutes later.
    now += open ? 20 * SECOND : 10 * MINUTE;
    // They run every few seconds.
    for (let time = open ? 0 : 5; time > 0; time--) await findEntries.run(api.game);
    for (const job of [keepDeadlines.run, findEntries.run, payPrizes, payGifts, payPrizes, payGifts]) {
      // The second payments arrive just before gifts are paid. That money is going back to its
      // players, and a treasury that looks full because of it must not give it away.
      for (const { player, again } of job === payGifts ? guests : []) {
        if (again && now < again.until && happens(0.2)) await attempt(() => player.pay(api, again.entry));
      }
      now += SECOND;
      await attempt(() => job(api.game));
      now += 3 * SECOND;
    }
    // Checked in each round, not just at the end: a shortfall in between could be filled again by
    // later entries.
    expect(await tokensIn(treasury)).toBeGreaterThanOrEqual(await owedToPlayers());
  }

  const { read } = api.game.database;
  expect(await read('select memo from payouts where paid = 0 and gift is null')).toEqual([]);
  expect(await sumOf(wallets, tokensIn)).toBe(before.tokens);
  // SOL may only shrink, and by no more than the fees of the transactions since the start.
  expect(await sumOf(wallets, solIn)).toBe(before.sol - (feesPaid() - before.fees));
  const results = await read<{ result: string }>('select result from stake_tables where result is not null');
  const fees = results.reduce((sum, { result }) => sum + BigInt(JSON.parse(result).taxaRaw), 0n);
  const gifts = await read<{ amount: string }>('select amount from payouts where gift is not null and paid > 0');
  expect(await tokensIn(treasury)).toBe(fees - gifts.reduce((sum, { amount }) => sum + BigInt(amount), 0n));
  // Guards against a run in which little happened: with no kills, races or gifts the sums above
  // would hold by themselves.
  expect(Math.min(races, kills, gifts.length)).toBeGreaterThan(5);
  await api.close();
  rmSync(data, { recursive: true });
  vi.restoreAllMocks();
});
