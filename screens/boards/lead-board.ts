// The board of players who signed up with an account of another site: they race for the ranking without a wallet.
import { readLeadBoard } from '../../protocol/boards.ts';
import type { Reply } from '../../protocol/call.ts';
import { PAISES } from '../../protocol/countries.ts';
import { nameLead } from '../../protocol/leads.ts';
import { messageOf } from '../../ui/attempt.ts';
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { count } from '../../ui/format.ts';
import { whileOff } from '../../ui/focus.ts';
import { fill, h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { ask } from '../../wallet/server.ts';
import { bandeira, paisProvavel } from './countries.ts';
import { storedLead, storeLead } from './lead.ts';
import styles from './lead-board.css' with { type: 'text' };

wear(styles);

type Board = Reply<typeof readLeadBoard>;

let built: Dialog | null = null;
/** What the sign-up goes on with once the board is closed. */
let aoFechar: (() => void) | null = null;
const list = h('div', { class: 'list' });
const notice = h('p', { class: 'aviso', role: 'status' });

const eu = () => globalThis.ZNK_RANKING?.eu() ?? null;

export function abrir(): void {
  built ??= dialog({ id: 'rk', title: h('h1'), label: 'GLOBAL RANKING', onClose: () => passOn() });
  built.box.dataset['noI18n'] = '';
  dizer('');
  paint(built);
  built.open();
  void load();
}

export function fechar(): void {
  built?.close();
}

export function pedirNick(next: () => void): void {
  aoFechar = next;
  abrir();
  dizer(T('Pick the name you want on the global board.'), true);
}

function passOn(): void {
  const next = aoFechar;
  aoFechar = null;
  next?.();
}

function dizer(text: string, good = false): void {
  notice.textContent = text;
  notice.classList.toggle('go', good);
}

function paint({ box, body, footer }: Dialog): void {
  const lead = eu();
  fill(box.querySelector('h1')!, T('GLOBAL RANKING'));
  fill(
    body,
    h('p', null, T('Championship points from races the server re-simulated. Practice races do not count.')),
    lead && nameForm(lead.nick, lead.pais || paisProvavel()),
    list,
  );
  fill(
    footer,
    h('button', { class: 'ui-btn', on: { click: fechar } }, T('CLOSE')),
    h('button', { class: 'ui-btn main', disabled: !lead?.nick, on: { click: correr } }, T('RANKED RACE')),
  );
}

function nameForm(nick: string, pais: string): HTMLElement {
  const name = h('input', { class: 'ui-field', maxlength: 16, spellcheck: 'false', autocomplete: 'off', placeholder: T('your nickname'), 'aria-label': T('your nickname'), value: nick });
  const options = ['', ...PAISES].map((code) => h('option', { value: code, selected: code === pais }, code ? `${bandeira(code)} ${code}` : '—'));
  const country = h('select', { class: 'ui-field', 'aria-label': T('Country of origin') }, options);
  const save = h('button', { class: 'ui-btn' }, T(nick ? 'CHANGE' : 'SAVE'));
  const submit = (event: Event): void => {
    event.preventDefault();
    void whileOff([save], () => salvar(name.value, country.value));
  };
  return h('form', { on: { submit } }, h('div', null, name, country, save), notice);
}

async function salvar(typed: string, country: string): Promise<void> {
  const { leadId } = eu()!;
  try {
    const { nick, pais } = await ask(nameLead, { leadId, nick: typed, pais: country as '' });
    storeLead({ ...storedLead(), leadId, nick, pais: pais ?? '' });
    globalThis.ZNK_RANKING?.definirLead(leadId, nick, pais ?? '');
    paint(built!);
    dizer(T('Saved.'), true);
    void load();
  } catch (error) {
    dizer(messageOf(error) || T('could not save'));
  }
}

async function load(): Promise<void> {
  fill(list, h('p', { class: 'ui-empty' }, '…'));
  const board = await ask(readLeadBoard, { eu: eu()?.leadId }).catch(() => null);
  fill(list, board ? rows(board) : h('p', { class: 'ui-empty' }, T('Could not reach the ranking server.')));
}

function rows({ top, eu: own }: Board): Child {
  if (top.length === 0) return h('p', { class: 'ui-empty' }, T('No one on the board yet. Be the first.'));
  const mine = eu()?.nick;
  const heads = ['#', '', 'DRIVER', 'PTS', 'WINS', 'RACES'].map((word, index) => h('th', { class: index > 2 ? 'n' : '' }, word && T(word)));
  const row = ({ pos, nick, pais, pontos, vitorias, corridas }: Board['top'][number]): HTMLElement =>
    h(
      'tr',
      { class: `m${pos} ${nick === mine ? 'me' : ''}` },
      h('td', null, pos),
      h('td', { title: pais }, bandeira(pais)),
      h('td', null, nick),
      [pontos, vitorias, corridas].map((figure) => h('td', { class: 'n' }, count(figure))),
    );
  return [
    h('table', { class: 'ui-table' }, h('thead', null, h('tr', null, heads)), h('tbody', null, top.map(row))),
    own && !top.some(({ nick }) => nick === own.nick) && h('p', { class: 'ui-row me' }, `${bandeira(own.pais)} #${own.pos} ${own.nick}`, h('b', null, `${count(own.pontos)} ${T('PTS')}`)),
  ];
}

/** The race takes the place of whatever was to come after the sign-up. */
function correr(): void {
  aoFechar = null;
  fechar();
  globalThis.ZNK_CORRER_RANKING?.();
}
