// The choice of the mode, and what it costs.
import { content } from '../../content/content.ts';
import type { ModeDef } from '../../content/modes.ts';
import { assetUrl } from '../../render/images.ts';
import { fill, h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { fmtRaw, pot } from '../../wallet/amounts.ts';
import { CONFIG } from '../../wallet/config.ts';
import { audio } from '../../audio/audio.ts';
import { paidEntryLocks } from './locks.ts';
import { element } from '../../ui/page.ts';
import { buildAhead } from '../../race/place.ts';
import { realWager, state } from '../../race/state.ts';
import { economy } from '../../race/upgrades.ts';
import { refill } from '../refill.ts';
import './stake.css';

const TOKEN = '$MUZZO';
const withToken = (): boolean => economy.currency === TOKEN;

/** An amount with its worth, where that is known: "10.0K $MUZZO (≈ 12 USDT)". */
const worth = (raw: number): string => `${fmtRaw(raw)} ${TOKEN}${globalThis.ZNK_PRECO?.entre(raw) ?? ''}`;

export function buildModes(): void {
  const modes = visibleModes();
  if (!modes.some(({ key }) => key === state.mode)) state.mode = modes[0]?.key ?? '';
  const waiting = realWager() && !globalThis.ZNK_MESA_MODOS;
  const none = waiting
    ? h('p', { class: 'ui-wait' }, 'Asking the server which tables are open…')
    : h('p', { class: 'ui-empty' }, 'No table open right now.');
  refill(element('mode-grid'), modes.length > 0 ? modes.map(modeCard) : none);
  element('s-stake').style.setProperty('--cidade', `url("${assetUrl(`cidade/${state.stage}.webp`)}")`);
  if (!withToken()) element('s-stake').querySelector('h1')!.textContent = T('PRACTICE');
  updateStakeNote();
  void buildAhead();
}

/** Free modes; after the choice of real stakes, the paid ones that have an open table. */
function visibleModes(): ModeDef[] {
  const real = realWager();
  return Object.values(content.MODES).filter(({ key, entry }) =>
    real ? entry > 0 && globalThis.ZNK_MESA_MODOS?.includes(key) : entry === 0,
  );
}

function modeCard(mode: ModeDef): HTMLElement {
  const { key, name, desc, entry, field } = mode;
  const table = globalThis.ZNK_MESA_INFO?.find(({ modo }) => modo === key);
  const seats = Number(table?.capacidade) || field;
  const sitting = Number(table?.esperando) || 0;
  const { net, splits } = pot(mode, field);
  const line = (label: string, ...value: string[]): HTMLElement =>
    h('div', null, h('dt', null, label), h('dd', null, value.map((part) => h('span', null, part))));
  const chosen = key === state.mode;
  const click = (): void => {
    audio.sfx.ui();
    state.mode = key;
    buildModes();
  };
  return h(
    'button',
    {
      class: `ui-card choice card ${entry ? 'paid' : 'free'} ${chosen ? 'sel' : ''}`,
      'aria-pressed': String(chosen),
      on: { click },
    },
    sitting > 0 && h('p', { class: 'queue' }, h('span', null, 'GETTING READY'), ` ${sitting}/${seats}`),
    h('span', { class: 'ui-chip own' }, entry ? 'PAID · $MUZZO' : 'FREE'),
    h('h2', { class: 'ui-name' }, name),
    // Without a token there is nothing to explain about it.
    withToken() && h('p', null, desc),
    h(
      'dl',
      null,
      withToken() && line(TOKEN, entry ? worth(entry) : 'FREE'),
      line('GRID', `${field} racers`),
      entry > 0 && line('POT', `${fmtRaw(net)} ${TOKEN}`),
      entry > 0 && line('1ST', fmtRaw(splits[0]!)),
    ),
  );
}

/** Repaints warning, go button and pot note for the chosen mode. */
export function updateStakeNote(): void {
  const mode = content.MODES[state.mode];
  const locks = mode?.entry ? paidEntryLocks() : [];
  const warning = element('chain-warn');
  const go = element<HTMLButtonElement>('b-race');
  warning.classList.toggle('hidden', !mode?.entry);
  warning.classList.toggle('locked', locks.length > 0);
  go.disabled = !mode || locks.length > 0;
  fill(element('pot-note'), mode && potNote(mode));
  if (!mode?.entry) {
    go.textContent = T('TO THE GRID');
  } else if (locks.length > 0) {
    fill(warning, h('b', null, T('NOT AVAILABLE YET')), locks.map((lock) => h('p', null, `· ${T(lock)}`)));
    go.textContent = T('LOCKED');
  } else if (state.apostaReal) {
    const how = T('You sit at a table and agree the amount with the other zinko. Nothing is charged until then.');
    fill(warning, h('b', null, `${T('REAL WAGER')} · ${TOKEN}`), ' ', how);
    go.textContent = T('GET IN THE RACE');
  } else {
    const terms = ` leaves your wallet when you hit the grid. Rake ${CONFIG.RAKE_PCT}%. Quitting forfeits your $MUZZO.`;
    fill(warning, h('b', null, 'REAL $MUZZO.'), ` ${worth(mode.entry)}${terms}`);
    go.textContent = `PAY ${worth(mode.entry)}`;
  }
}

function potNote(mode: ModeDef): string {
  const { gross, rake, net } = pot(mode, mode.field);
  if (mode.entry === 0) return T('Practice mode. Nothing is charged, nothing is won.');
  if (!state.apostaReal) return `Gross pot ${fmtRaw(gross)} · rake ${fmtRaw(rake)} · paid out ${fmtRaw(net)} ${TOKEN}`;
  const least = `${T('minimum')}: ${mode.field} × ${fmtRaw(mode.entry)} = ${fmtRaw(gross)} ${TOKEN}`;
  return `${least} · ${T('fee')} ${CONFIG.RAKE_PCT}% · ${T('the amount is agreed at the table')}`;
}
