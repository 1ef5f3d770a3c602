// The doors as they stand on the screen: built once, painted at every opening.
import type { ModeChoice } from '../../race/neighbours.ts';
import { assetUrl } from '../../render/images.ts';
import { curto } from '../../ui/format.ts';
import { fill, h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { T } from '../../ui/translate.ts';
import { decorations, particles, widget } from './decorations.ts';
import { COMPARED, META, MODOS, type Mode } from './mode-table.ts';
import { enderecoConectado, situacao, taxaAposta, type ModeStatus } from './status.ts';

/**
 * The full scale of a comparison: a value of 3 lights three of five pips and is read out as 3/5.
 */
const MOST_LIT = 5;
/**
 * Icons by status. An open door has none, because paintState gives it a light instead.
 */
const SIGNS = { carteira: 'carteira', breve: 'relogio' } as const;

export interface Door {
  mode: Mode;
  panel: HTMLElement;
  art: HTMLImageElement;
  /** The picture again, blurred behind all doors. */
  car: HTMLCanvasElement;
  /** All words, from top to bottom. */
  column: HTMLElement;
  /** The row with the name. */
  title: HTMLElement;
  /**
   * Shows the mode's own words, or a padlock and MODE LOCKED while it is to come.
   */
  chip: HTMLElement;
  /**
   * The headline's figure. paintDoor only places it; its text comes from paintState.
   */
  big: HTMLElement;
  /** Below the headline. Its whole text stands in `data-full` while it counts. */
  line: HTMLElement;
  status: HTMLElement;
  button: HTMLButtonElement;
}

/**
 * Taken from what buildDoors returns, so a method added there is part of the type at once.
 */
export type Doors = ReturnType<typeof buildDoors>;

export const artOf = (id: ModeChoice): string => assetUrl(`modes/${id}.webp`);

const capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);
const canvas = (width: number, height: number, name: string): HTMLCanvasElement => h('canvas', { width, height, class: name });

/**
 * Makes the elements and leaves nearly all of them without words. `paint` and `paintStatus` must
 * both run before the doors can be read, and again after a change of language, as each writes
 * texts that the other doesn't. Clicks are not handled here: the buttons only carry data
 * attributes that say what they are for.
 */
export function buildDoors(onArt: (door: Door) => void) {
  const all = MODOS.map((mode) => buildDoor(mode, onArt));
  // Expects an id that is in MODOS; for another one the assertion hides an undefined.
  const of = (id: ModeChoice): Door => all.find(({ mode }) => mode.id === id)!;
  const city = canvas(256, 144, 'cidade');
  const row = h('div', { class: 'doors' }, all.map(({ panel }) => panel));
  const top = h('header', { class: 'hud' });
  const title = h('h1', { id: 'modo-t', class: 'ui-title' });
  const subtitle = h('p');
  const [before, after] = [arrow(-1), arrow(1)];
  const dots = all.map(({ mode }) => h('button', { 'data-ponto': mode.id }));
  const backButton = h('button', { class: 'ui-btn harm', 'data-voltar': true });
  const note = h('p');
  const strip = h('dl');
  const overlay = h(
    'div',
    { id: 'modo', role: 'dialog', 'aria-modal': 'true', 'aria-labelledby': 'modo-t', tabindex: -1, 'data-no-i18n': true },
    h('div', { class: 'fundo', 'aria-hidden': 'true' }, city, all.map(({ car }) => car), h('i', { class: 'beam' }), h('i', { class: 'beam' }), particles()),
    h(
      'div',
      { class: 'palco' },
      top,
      h('header', { class: 'question' }, title, subtitle),
      h('div', { class: 'pista' }, before, row, after),
      h('div', { class: 'pontos' }, dots),
      h('footer', null, backButton, note, strip),
    ),
  );

  return {
    overlay, row, city, all, of,
    isOpen: (): boolean => overlay.classList.contains('on'),
    // Read back from the attribute that `mark` writes, so there is one record of the choice.
    // Before the first `mark` it is undefined, whatever the type says.
    chosen: (): ModeChoice => overlay.dataset['sel'] as ModeChoice,

    /** Every text, in the language of now. */
    paint(): void {
      title.textContent = T('HOW DO YOU WANT TO RACE?');
      subtitle.textContent = T('PICK YOUR STYLE. THE TRACK IS THE SAME — THE RISK IS NOT.');
      row.setAttribute('aria-label', T('Race modes'));
      before.setAttribute('aria-label', T('Previous mode'));
      after.setAttribute('aria-label', T('Next mode'));
      fill(backButton, icon('voltar'), T('BACK'), ' ', h('kbd', null, 'ESC'));
      fill(note, icon('info'), T('YOU CAN SWITCH MODES AT ANY TIME'));
      all.forEach(paintDoor);
      // Dots were made from the same list as the doors, so equal indices belong together.
      for (const [i, dot] of dots.entries()) dot.setAttribute('aria-label', nameOf(all[i]!.mode)[0]);
    },

    /** Whether each is open. */
    paintStatus(): void {
      for (const door of all) paintState(door, situacao(door.mode.id));
    },

    paintStrip(id: ModeChoice): void {
      const address = enderecoConectado();
      // Judged by whether the global is set at this moment; nothing is asked of a server here, so
      // the strip must be painted again to show a change.
      const online = Boolean(globalThis.ZNK_MESA_ESTADO);
      // Relies on the order in `mode.meta`: the second entry is the risk, the third the reward.
      const [, risk, reward] = of(id).mode.meta;
      const value = (label: string, text: string, off = false): HTMLElement => h('div', null, h('dt', null, T(label)), h('dd', { class: off ? 'off' : '' }, text));
      fill(
        top,
        h('p', null, h('img', { src: assetUrl('ui/muzzo-logo.webp'), alt: '' }), h('b', null, 'ZNK SYSTEM'), h('span', null, `/ ${T('MODE SELECT')}`)),
        h('dl', null, value('SERVER', T(online ? 'ONLINE' : 'NO RESPONSE'), !online), value('NETWORK', 'SOLANA')),
      );
      fill(
        strip,
        value('WALLET', address ? curto(address) : T('NOT CONNECTED'), !address),
        value('DRIVER', globalThis.ZNK_PERFIL?.nick() || '—'),
        value('RISK', T(plain(risk))),
        value('REWARD', T(plain(reward))),
      );
    },

    // Changes classes and attributes only, so it needs no repaint. The strip also depends on the
    // mode and has to be painted separately.
    mark(id: ModeChoice): void {
      overlay.dataset['sel'] = id;
      for (const { mode, panel, car } of all) {
        const chosen = mode.id === id;
        panel.classList.toggle('sel', chosen);
        car.classList.toggle('sel', chosen);
        // Only the chosen panel is a Tab stop; the others can still be focused by script.
        panel.tabIndex = chosen ? 0 : -1;
        if (chosen) panel.setAttribute('aria-current', 'true');
        else panel.removeAttribute('aria-current');
      }
      for (const dot of dots) dot.setAttribute('aria-current', String(dot.dataset['ponto'] === id));
      // The row has ends and does not wrap: the first mode has no arrow back, the last none
      // onward.
      before.hidden = id === MODOS[0]!.id;
      after.hidden = id === MODOS.at(-1)!.id;
    },

    /** Shakes the reason for which a door stays shut. */
    refuse(id: ModeChoice): void {
      const { status } = of(id);
      status.classList.remove('nega');
      // Reading the width makes the browser apply the removal first. Without it, taking the class
      // off and putting it back would count as no change, and a second refusal would not shake.
      void status.offsetWidth;
      status.classList.add('nega');
    },
  };
}

const arrow = (by: number): HTMLButtonElement => h('button', { class: 'ui-btn passo', 'data-passo': by }, icon(by < 0 ? 'voltar' : 'seta'));
/**
 * A "!" in a value marks it as strong. It is taken off before translation, so the translated key
 * must be written without it.
 */
const plain = (value: string): string => value.replace('!', '');

function nameOf(mode: Mode): [name: string, suffix: string] {
  // Splits after translating, so translations have to keep " · " as the separator. "A · B · C"
  // gives "A" and "B · C"; without a separator the suffix is empty.
  const [name = '', ...rest] = T(mode.nome).split(' · ');
  return [name, rest.join(' · ')];
}

function buildDoor(mode: Mode, onArt: (door: Door) => void): Door {
  const art = h('img', { alt: '', draggable: 'false' });
  const column = h('div', { class: 'texto' });
  const panel = h(
    'article',
    { class: 'door', 'data-mode': mode.id, role: 'group', tabindex: -1, 'aria-labelledby': `modo-${mode.id}`, 'aria-describedby': `modo-${mode.id}-d modo-${mode.id}-s` },
    h('i', { class: 'volta' }, h('i')),
    h('div', { class: 'inner' }, h('div', { class: 'arte' }, art), decorations(mode.id), column),
    h('p', { class: 'selo' }),
  );
  // These elements live as long as the door. Painting refills or moves them, so references held
  // elsewhere stay good.
  const door: Door = {
    mode, panel, art, column,
    car: canvas(160, 160, 'carro'),
    title: h('div', { class: 'titulo' }),
    chip: h('span', { class: 'ui-chip own' }),
    big: h('b', { class: 'ui-num' }),
    line: h('small'),
    status: h('div', { id: `modo-${mode.id}-s`, class: 'estado', 'aria-live': 'polite' }),
    button: h('button', { class: 'ui-btn' }),
  };
  // Listeners are in place before paintDoor sets the address, so no load can slip by. A picture
  // that fails also makes the panel ready, but `onArt` is not called, as there is nothing to blur.
  art.addEventListener('load', () => {
    panel.classList.add('pronta');
    onArt(door);
  });
  art.addEventListener('error', () => panel.classList.add('pronta'));
  return door;
}

function paintDoor({ mode, panel, art, column, title, chip, big, line, status, button }: Door): void {
  const [name, suffix] = nameOf(mode);
  const ticks = mode.feats.map((feature, i) => {
    // Where a mode warns, it is always the last feature that carries the warning, so the order of
    // `feats` matters.
    const warns = mode.warns && i === mode.feats.length - 1;
    return h('li', { class: warns ? 'aviso' : '' }, icon(warns ? 'aviso' : 'cheque'), capital(T(feature)));
  });
  // Both get the whole text: the attribute keeps it while a count replaces what is shown.
  line.dataset['full'] = line.textContent = T(mode.dest[1]);
  fill(title, chip, comparison(mode), h('h2', { id: `modo-${mode.id}` }, name, suffix && [' ', h('small', null, suffix)]));
  // The old column is replaced, but `title`, `status`, `button`, `big` and `line` are the door's
  // own elements put back in, with what paintState wrote into them.
  fill(
    column,
    h(
      'header',
      null,
      h('p', { class: 'number' }, h('b', { class: 'ui-num' }, mode.n), h('span', null, ` / ${T(mode.sob)}`), h('small', null, T(mode.tag))),
      h('div', { class: 'headline' }, big, line, widget(mode.id)),
    ),
    h('i', { class: 'stretch' }),
    title,
    h('p', { class: 'head' }, T(mode.head)),
    h('p', { id: `modo-${mode.id}-d`, class: 'desc' }, T(mode.desc)),
    h('ul', { class: 'feats' }, ticks),
    status,
    button,
    h('dl', null, mode.meta.map((value, i) => h('div', null, h('dt', null, T(META[i]!)), h('dd', { class: value.endsWith('!') ? 'strong' : '' }, T(plain(value)))))),
  );
  fill(panel.querySelector('.selo')!, icon('cheque'), T('SELECTED MODE'));
  // Without an address `src` reads as empty, so the picture is fetched at the first painting and
  // not again at later ones.
  if (!art.src) art.src = artOf(mode.id);
}

function comparison({ comp }: Mode): HTMLElement {
  // The pips are only shapes, so the whole comparison is one image to a screen reader, with the
  // figures in its label.
  const words = COMPARED.map((label, i) => `${T(label)} ${comp[i]}/${MOST_LIT}`);
  const lights = (lit: number): HTMLElement => h('span', { class: 'pips' }, Array.from({ length: MOST_LIT }, (_, i) => h('i', { class: i < lit ? 'f' : '' })));
  return h('div', { class: 'comp', role: 'img', 'aria-label': words.join(', ') }, COMPARED.map((label, i) => h('p', null, T(label), lights(comp[i]!))));
}

function paintState({ mode, panel, chip, big, status, button }: Door, { tipo, acao, tag, txt, motivos }: ModeStatus): void {
  panel.dataset['estado'] = status.dataset['tipo'] = tipo;
  // A mode still to come can list several reasons; any other status has a single text.
  const reasons = tipo === 'breve' ? motivos.map(capital) : [T(txt)];
  fill(status, h('b', null, tipo === 'ok' ? h('i', { class: 'luz' }) : icon(SIGNS[tipo]), T(tag)), reasons.map((reason) => h('span', null, reason)));
  fill(chip, tipo === 'breve' ? icon('padlock') : h('i', { class: 'luz' }), T(tipo === 'breve' ? 'MODE LOCKED' : mode.chip));
  // The label follows the action, not the status. `nada` gets a padlock and no arrow, `conectar`
  // the wallet, and `jogar` only the arrow.
  const label = { jogar: mode.cta, conectar: 'CONNECT WALLET', nada: 'COMING SOON' }[acao];
  fill(button, acao !== 'jogar' && icon(acao === 'nada' ? 'padlock' : 'carteira'), h('span', null, T(label)), acao !== 'nada' && icon('seta'));
  button.dataset['acao'] = acao;
  // It still takes presses: they tell what is missing.
  if (acao === 'nada') button.setAttribute('aria-disabled', 'true');
  else button.removeAttribute('aria-disabled');
  // Filled here rather than in paintDoor, so the stake is read again with every status. A text
  // without `{n}` stays as it is.
  big.textContent = T(mode.dest[0]).replace('{n}', String(taxaAposta()));
}
