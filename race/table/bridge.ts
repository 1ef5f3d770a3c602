// Between the line to a table and the page: the room, the start, the result, and a line that breaks.
import { audio } from '../../audio/audio.ts';
import { content } from '../../content/content.ts';
import {
  ELSEWHERE, LEFT, ticksOf, UNKNOWN, type Alone, type BuiltFrom, type TableEndMessage, type TableRoomMessage, type TableStartMessage,
} from '../../protocol/table-race.ts';
import { buildRace, type BuiltRace } from '../../sim/builder.ts';
import { sim } from '../../sim/sim.ts';
import { semErro } from '../../ui/attempt.ts';
import { closeDialogs } from '../../ui/dialog.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { raceHooks } from '../hooks.ts';
import { guardarQuadroFinal } from '../identity.ts';
import { table } from '../kinds/table.ts';
import { renderer } from '../picture.ts';
import { getReady } from '../place.ts';
import { trackDef } from '../profile.ts';
import { putRaceOn } from '../put-on.ts';
import { chosenMode, realWager, state } from '../state.ts';
import { Controls } from './controls.ts';
import { SETTLING } from './line.ts';
import { isBroken } from './lockstep.ts';
import { forgetRace, raceOfTab, rememberDoors, rememberRace, rememberWeather } from './memory.ts';
import { forgetNotice, notice } from './notice.ts';
import { namePlayers } from './players.ts';
import { setUpQuitButton } from './quit-button.ts';
import { ownRow, tableSheet, winnerName, type TableFigures } from './sheet.ts';
import styles from './table.css' with { type: 'text' };
import type { TableRace } from './table-race.ts';
import { takeTableOff } from './take-off.ts';
import { command } from './ticks.ts';
import { setUpTimeLeft } from './time-left.ts';
import './mesa.ts';

wear(styles);
setUpQuitButton();
setUpTimeLeft();
// A hidden page gets no frames, but its line goes on. One that is loaded anew is hidden first.
document.addEventListener('visibilitychange', () => {
  if (!document.hidden || !state.mesa) return;
  state.mesa.controls.letGo();
  if (state.ready) rememberWeather();
});
// The last picture of a race that waits for its result is painted by nobody else.
addEventListener('resize', () => {
  const { mesa, race, hero } = state;
  if (mesa?.esperando && race && hero) renderer.draw(race, hero, 0);
});

/** `sozinha`: no press of the player has asked for it. */
export function entrarNaMesaAoVivo(mesaId: string, token: string | null, sozinha?: Alone): void {
  const link = globalThis.ZNK_MESA;
  if (!link) return toast('multiplayer indisponivel');
  if (coming?.table !== mesaId) coming = null;
  const returns = sozinha !== undefined && raceOfTab() === mesaId;
  // From now on this page comes back by itself when its line breaks.
  rememberRace(mesaId);
  const ganchos = { sala, largar: largarMesa, fim: resultadoDaMesa, erro: (reason: string) => erro(reason, returns) };
  link.conectar({ token, mesaId, sozinha, ganchos });
}

/** The race to come, and when it can be seen. */
let coming: { table: string; built: BuiltRace; ready: Promise<unknown> } | null = null;

function build({ track, seed, humans, field, laps, upgradesPorVaga }: BuiltFrom): BuiltRace {
  return buildRace(sim, content, { track, seed, driver: humans[0], humans, field, laps, upgradesPorVaga });
}

/** Resolves when it can be seen. */
export function prepare(table: string, race: BuiltFrom): Promise<unknown> {
  // Its place would take that of the race that is on.
  if (state.running) return Promise.resolve();
  if (coming?.table !== table) {
    const built = build(race);
    const own = Math.max(0, race.humans.indexOf(state.driver));
    coming = { table, built, ready: getReady(built, built.heroes[own]!).catch(console.warn) };
  }
  return coming.ready;
}

/** The entry is paid: nobody is asked again whether they want to race. A page is ready when it can show the race. */
function sala({ jogadores, corrida }: TableRoomMessage): void {
  globalThis.ZNK_MESA_TELA?.tell('');
  const missing = jogadores.filter(({ ligado }) => !ligado).length;
  notice(missing ? `${T('waiting for')} ${missing}` : T('everyone is here'), 'you');
  const link = globalThis.ZNK_MESA!;
  if (corrida) void prepare(link.estado().mesa, corrida).then(link.pronto);
  else link.pronto();
}

function largarMesa(message: TableStartMessage): void {
  const { mesa: id, humans, historico = [] } = message;
  const built = coming?.table === id ? coming.built : build(message);
  coming = null;
  const { race, heroes } = built;
  const seat = message.voce ?? humans.indexOf(state.driver);
  const slot = heroes[seat] ? seat : 0;
  const now = performance.now();
  const mesa: TableRace = {
    id, slot, humans: [...humans], heroes, perfis: {}, esperando: false,
    controls: new Controls(), accT: 0, tickAt: now, silent: false, judgedFrom: now + SETTLING,
  };
  // Whoever comes back finds the race as it is by now, without the noise of what they missed.
  for (const tick of ticksOf(historico)) {
    command(heroes, tick);
    race.tick();
  }
  race.fx = [];
  race.events = [];

  closeDialogs();
  takeTableOff();
  namePlayers(mesa);
  rememberRace(id);
  refused = '';
  state.mesa = mesa;
  document.body.classList.add('mesa');
  putRaceOn({ kind: table, built, hero: heroes[slot]!, recorder: null });
}

function resultadoDaMesa({ resultado, erro }: TableEndMessage): void {
  const { mesa, race, driver } = state;
  closeDialogs();
  takeTableOff();
  if (resultado) rememberDoors();
  forgetRace();
  if (!resultado) {
    raceHooks.left();
    toast(`${T('No result: the $MUZZO goes back')}${erro ? ` — ${erro}` : ''}`);
    return;
  }
  if (mesa && race) semErro(guardarQuadroFinal);
  const { name, subtitle } = trackDef(state.stage);
  const figures: TableFigures = { resultado, mesa, driver, place: mesa ? `${name} · ${subtitle}` : '' };
  state.vencedorNome = winnerName(figures);
  const mode = chosenMode();
  raceHooks.ends({ sheet: () => tableSheet(figures), again: realWager() && mode.entry ? mode : null, figures: null });
  const own = ownRow(figures);
  semErro(() => (own?.posicao === 1 ? audio.sfx.win() : own?.premioRaw ? audio.sfx.coin(true) : audio.sfx.lose()));
}

/** The last refusal since there was a race. */
let refused = '';

function erro(reason: string, returns: boolean): void {
  forgetNotice();
  const left = reason === ELSEWHERE || reason === LEFT;
  const words = left ? T(reason) : `${T('connection')}: ${T(reason)}`;
  const again = reason === refused;
  if (!isBroken(reason)) refused = reason;
  if (again && reason === UNKNOWN) forgetRace();
  if (!left && globalThis.ZNK_MESA_TELA?.tell(words)) return;
  if (state.mesa) {
    takeTableOff();
    raceHooks.left();
  } else if (returns) {
    // That the line broke has been told. The old one may look alive to the server for a moment: only who is refused twice plays
    // elsewhere. All else is told once.
    if (isBroken(reason) || (reason === ELSEWHERE ? !again : again)) return;
  }
  if (left) {
    forgetRace();
    globalThis.ZNK_MESA_TELA?.tell(null);
  }
  toast(words, 'harm');
}
