// The one road from a chosen mode to a race: a table, a free race, or a raise round and a payment first.
import { audio } from '../../audio/audio.ts';
import { content } from '../../content/content.ts';
import type { DriverDef } from '../../content/drivers.ts';
import type { ModeDef } from '../../content/modes.ts';
import type { RaceLog } from '../../sim/recorder.ts';
import { messageOf } from '../../ui/attempt.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { CONFIG } from '../../wallet/config.ts';
import { paidEntryLocks } from './locks.ts';
import type { RaiseRound } from '../tables/bid.ts';
import { element } from '../../ui/page.ts';
import { fetchTables } from './table-modes.ts';
import { counted, startRace } from '../../race/start.ts';
import { updateStakeNote } from './stake.ts';
import { chosenMode, state } from '../../race/state.ts';
import { activeWager, refreshWallet, wallet } from '../../wallet/connection.ts';

const TOKEN = 10 ** CONFIG.DECIMALS;

export function goToGrid(): void {
  const mode = chosenMode();
  if (mode.entry === 0) {
    startRace();
  } else if (state.apostaReal) {
    void sitDown(mode);
  } else {
    void payAndRace(mode);
  }
}

/** The same race again: for the entry of its mode, or a free one. */
export function raceAgain(mode: ModeDef | null): void {
  if (mode) state.mode = mode.key;
  else if (chosenMode().entry > 0) state.mode = 'practice';
  goToGrid();
}

/** Resolves to whether the player is still where they pressed: whoever went on is not called back. */
async function tablesHere(): Promise<boolean> {
  const { screen } = state;
  await fetchTables();
  return state.screen === screen;
}

/** A real wager: the table's dialog takes it from here. */
async function sitDown(mode: ModeDef): Promise<void> {
  const modo = globalThis.ZNK_MESA_INFO?.find((table) => table.modo === mode.key);
  if (!modo) return toast(T('No table open right now.'));
  try {
    if (await tablesHere()) globalThis.ZNK_MESA_TELA?.abrir({ modo, piloto: state.driver });
  } catch {
    toast(T('The server did not answer. Try again in a moment.'), 'harm');
  }
}

const entries = () =>
  import('../../wallet/payments/solo-entry.ts').catch(() => {
    throw new Error(T('The server did not answer. Try again in a moment.'));
  });

let paying = false;

/** A paid race against the computer. Two presses must not pay twice. */
async function payAndRace(mode: ModeDef): Promise<void> {
  const service = activeWager();
  const [lock] = service === wallet ? paidEntryLocks() : [];
  if (lock) return toast(T(lock), 'harm');
  if (paying) return;
  paying = true;
  const button = element<HTMLButtonElement>('b-race');
  try {
    // Without its room there is no raise round, and the entry stands.
    if ((await tablesHere().catch(console.warn)) === false) return;
    const { paid, prizes } = await counted();
    const bet = (globalThis.ZNK_BID && (await raise(globalThis.ZNK_BID, mode))) || mode.entry;
    button.disabled = true;
    button.textContent = T('SIGNING…');
    const { stage } = state;
    const ref = globalThis.ZNK_REF?.forMemo(wallet.address);
    const meta = { game: 'znk', stage, mode: mode.key, bet, ...(ref && { ref }) } as const;
    const entry = service === wallet ? await (await entries()).payEntry(meta, state.driver) : null;
    const ficha = entry ? { ref: entry.signature, signature: entry.signature } : await service.charge(bet / TOKEN, meta);
    if (ref) globalThis.ZNK_REF?.markUsed(ficha.signature);
    void refreshWallet();
    // The player may have looked around while the wallet was asked, or raced for an entry that was paid before.
    const { stage: city, mode: key, bet: stake } = entry?.meta ?? meta;
    Object.assign(state, { stage: city, mode: key });
    const raceRef = ficha.ref;
    const about = entry && { raceRef, raceId: entry.issued.raceId, payer: entry.payer };
    const settle = (prize: number, log?: RaceLog) =>
      (about && log ? prizes.handIn({ prize, log, ...about }) : service.settle({ prize, raceRef })).finally(refreshWallet);
    const keep = (prize: number, log: RaceLog): void => void (about && prizes.keep({ prize, log, ...about }));
    startRace(paid({ mode: content.MODES[key] ?? mode, stake, settle, keep, spent: entry?.spent }), entry?.issued.race);
  } catch (error) {
    toast(messageOf(error) || T('payment failed'), 'harm');
  } finally {
    paying = false;
    button.disabled = false;
    updateStakeNote();
  }
}

/** The raise round's stake in base units. It runs in the player's own page, so its bounds are set again here. */
function raise(round: RaiseRound, { entry, field }: ModeDef): Promise<number> {
  return new Promise((resolve) => {
    round.abrir({
      base: entry / TOKEN,
      euId: state.driver,
      pilotos: players(Math.max(2, field)).map(({ id, name }) => ({ id, nome: name })),
      audio,
      aoFechar(value) {
        resolve(Math.min(entry * round.TETO_MULT, Math.max(entry, Math.round(value) * TOKEN)));
      },
    });
  });
}

/** So many drivers, the player's among them. */
function players(count: number): DriverDef[] {
  const first = content.DRIVERS.slice(0, count);
  const own = content.DRIVERS.find(({ id }) => id === state.driver);
  return !own || first.includes(own) ? first : [own, ...first.slice(0, -1)];
}
