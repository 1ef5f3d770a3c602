// The way back to a seat, for whoever has loaded the page anew or closed the table's dialog: a button in the top bar. A race
// that begins takes its player along, since a minute away from it costs the entry.
import type { Reply } from '../../protocol/call.ts';
import { readMyTable } from '../../protocol/tables.ts';
import { state } from '../../race/state.ts';
import { raceOfTab } from '../../race/table/memory.ts';
import { semErro } from '../../ui/attempt.ts';
import { stayAwake } from '../../ui/awake.ts';
import { h } from '../../ui/h.ts';
import { watchKeys } from '../../ui/keys.ts';
import { element } from '../../ui/page.ts';
import { local } from '../../ui/store.ts';
import { T } from '../../ui/translate.ts';
import { onWalletChange, playerAddress } from '../../wallet/connection.ts';
import { ask } from '../../wallet/server.ts';
import { sessao } from '../../wallet/sessao.ts';
import { hasSession, infoOf, stage } from './actions.ts';
import { goesOn, readMark } from './other-rules.ts';

/** Milliseconds between two looks at a table where the player sits. */
const PAUSE = 3000;
/** The longest of them on a dead line. Who has a seat may miss the start meanwhile, and with it the entry. */
const LONGEST = { withSeat: 12_000, without: 60_000 };

/** In this browser's store. A session ends with its tab, a seat doesn't. */
const SEAT = 'znk.mesa';

type Seat = Reply<typeof readMyTable>;

let seat: Seat | null = null;
/** Nobody is asked about a seat that can't be there. */
let maySit = true;
let asking = false;
/** On a dead line: the last pause, and when it ends by the clock. */
const quiet = { pause: PAUSE, until: 0 };

export function offerWayBack(): void {
  readMark();
  const button = h('button', { id: 'znk-mesa', class: 'ui-reach', 'data-no-i18n': true, hidden: true, on: { click: () => goBack() } });
  element('barra-esq').append(button);
  const paint = (): void => {
    button.hidden = !seat && (hasSession() || !storedMode());
    const label = `${T(isRacing(seat) ? 'YOUR RACE' : 'YOUR TABLE')} →`;
    if (button.textContent !== label) button.textContent = label;
  };
  const follow = (): void => void look().then(paint);
  onWalletChange(() => {
    maySit = true;
    follow();
  });
  globalThis.ZNK_I18N?.aoTrocar(paint);
  addEventListener('online', askSoon);
  addEventListener('pointerdown', askSoon);
  watchKeys({ pressed: askSoon });
  setInterval(follow, PAUSE);
  follow();
}

const isRacing = (at: Seat | null): boolean => at?.mesa?.status === 'correndo';

/** In the table's dialog, in the room before its race, or in the race. */
function isThere(): boolean {
  const link = globalThis.ZNK_MESA?.estado();
  return stage.open || state.mesa !== null || (link?.fase === 'sala' && link.erro === null);
}

/** The kind of table at which this wallet sat when it was last seen. */
function storedMode(): string | null {
  const { wallet, modo } = Object(local.getJson(SEAT));
  return wallet && wallet === playerAddress() ? modo : null;
}

async function look(): Promise<void> {
  if (isThere()) {
    maySit = true;
    if (stage.state?.mesaId) local.setJson(SEAT, { wallet: playerAddress(), modo: stage.state.modo.modo });
  }
  if (isThere() || !hasSession()) seat = null;
  else if (maySit && !asking && Date.now() >= quiet.until) await askForSeat();
  // Others may take minutes to pay, and whoever is away when the race begins loses the entry.
  void stayAwake(Boolean(seat ?? (isThere() && stage.state?.mesaId))).catch(() => {});
}

function rest(): void {
  quiet.pause = Math.min(quiet.pause * 2, seat || storedMode() ? LONGEST.withSeat : LONGEST.without);
  quiet.until = Date.now() + quiet.pause;
}

/** The line is back, or the player is there. */
function askSoon(): void {
  Object.assign(quiet, { pause: PAUSE, until: 0 });
}

async function askForSeat(): Promise<void> {
  asking = true;
  const found = await ask(readMyTable, {}).catch(() => null);
  asking = false;
  if (found) askSoon();
  else rest();
  // On a dead line the last answer stays.
  if (!found || isThere()) return;
  const begins = isRacing(found) && (goesOn() || (seat !== null && !isRacing(seat)));
  if (begins) semErro(() => ZNK_AUDIO.sfx.lap());
  seat = found.mesa ? found : null;
  const lost = lostRace();
  maySit = seat !== null || lost !== null;
  if (!maySit) local.remove(SEAT);
  // Another tab may be the one that plays; and what was paid or is ranked isn't broken off for anybody.
  if (document.hidden || (state.running && !(state.kind?.treino && isRacing(seat)))) return;
  if (lost) globalThis.ZNK_ENTRAR_MESA?.(lost, sessao.token(), 'visivel');
  else if (begins) goBack(true);
}

/**
 * The table whose race broke off for this page: its line comes back by itself, and if it is over by now, the player hears how
 * it ended. After a reload nobody is thrown into a race that still runs.
 */
function lostRace(): string | null {
  const own = raceOfTab();
  return !seat?.mesa || (seat.mesa.id === own && globalThis.ZNK_MESA?.estado().mesa === own) ? own : null;
}

/** Whoever has no session any more signs in at the table. */
function goBack(sozinha = false): void {
  const modo = seat?.mesa?.modo ?? storedMode();
  if (modo) globalThis.ZNK_MESA_TELA?.abrir({ modo: infoOf(modo), piloto: seat?.piloto ?? state.driver, sozinha });
}
