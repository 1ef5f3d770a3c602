// The settings dialog: eight rows, each painted from whoever owns the choice.
import { dialog } from '../../ui/dialog.ts';
import { fill, h, type Child } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { graphics, MODES, nextGraphics, nextResolution, resolution, RESOLUTIONS } from './picture.ts';
import styles from './settings.css' with { type: 'text' };
import { applyLevels, levels, resetLevels, setLevel, storeLevels, type Volume } from './volumes.ts';

wear(styles);

/** Stands in the text for the sign on the race's own button, which not every system can write. */
const CAMERA = '🎥';

interface Row {
  element: HTMLElement;
  paint(): void;
}

interface Choice {
  label: string;
  value(): string;
  text(): Child;
  press(): void;
  /** Of a switch, whether it is on. */
  on?: () => boolean;
}

function row(label: string, control: HTMLElement, value: () => string, paint: () => void): Row {
  const name = h('b');
  const output = h('output');
  return {
    element: h('div', { class: 'row' }, h('p', null, name, output), control),
    paint() {
      name.textContent = T(label);
      output.textContent = value();
      control.setAttribute('aria-label', `${name.textContent} ${output.textContent}`);
      paint();
    },
  };
}

function slider(label: string, volume: Volume): Row {
  const input = h('input', { class: 'ui-slider', type: 'range', min: 0, max: 100, step: 1, 'data-som': volume });
  input.addEventListener('input', () => {
    setLevel(volume, input.value);
    applyLevels();
    paint();
  });
  input.addEventListener('change', storeLevels);
  return row(label, input, () => `${levels[volume]}%`, () => {
    input.value = String(levels[volume]);
    input.style.setProperty('--v', input.value);
  });
}

function choice({ label, value, text, press, on }: Choice): Row {
  const click = (): void => {
    press();
    paint();
  };
  const button = h('button', { class: 'ui-btn small', on: { click } });
  return row(label, button, value, () => {
    fill(button, text());
    if (on) button.setAttribute('aria-pressed', String(on()));
  });
}

function toggle(label: string, owner: () => { ligado(): boolean; ligar(on: boolean): void } | undefined, texts: [on: string, off: string]): Row {
  const on = (): boolean => owner()?.ligado() ?? false;
  return choice({
    label,
    on,
    value: () => T(on() ? 'ON' : 'OFF'),
    text: () => T(texts[on() ? 0 : 1]),
    press: () => owner()?.ligar(!on()),
  });
}

function cameraText(): HTMLElement {
  const [before, after] = T(`TAP TO CHANGE THE CAMERA · IN THE RACE: ${CAMERA} OR KEY Q`).split(CAMERA);
  return h('span', null, before, icon('camera'), after);
}

const rows = [
  slider('MUSIC', 'musica'),
  slider('EFFECTS', 'efeitos'),
  slider('DRIVER VOICES', 'voz'),
  toggle('ROTATE IN RACE', () => globalThis.ZNK_MODO_APP, ['RACE SIDEWAYS', 'RACE UPRIGHT']),
  choice({
    label: 'RESOLUTION',
    value: () => RESOLUTIONS[resolution()].name,
    text: () => T(RESOLUTIONS[resolution()].text),
    press: nextResolution,
  }),
  choice({
    label: 'DRIVING MODE',
    value: () => T(globalThis.ZNK_VISAO?.atual().nome ?? ''),
    text: cameraText,
    press: () => void globalThis.ZNK_VISAO?.proximo(),
  }),
  choice({ label: 'GRAPHICS', value: () => T(MODES[graphics()].name), text: () => T(MODES[graphics()].text), press: nextGraphics }),
  toggle('PERFORMANCE METER', () => globalThis.ZNK_PERF, ['SHOWING DURING THE RACE', 'HIDDEN']),
];

const title = h('span');
const hint = h('p', { class: 'hint' });
/** Whose maps, typefaces and programs the game is made with. */
const licences = h('a', { class: 'ui-btn small bare', href: 'licences.txt', target: '_blank', rel: 'noopener' });
const reset = h('button', { class: 'ui-btn bare', on: { click: () => (resetLevels(), paint()) } });
const done = h('button', { class: 'ui-btn main', on: { click: () => close() } });
const frame = dialog({ id: 'cfg', title, onClose: storeLevels });
frame.box.dataset['noI18n'] = '';
frame.body.append(...rows.map(({ element }) => element), hint);
frame.footer.append(licences, reset, done);
// Its words may come after it.
globalThis.ZNK_I18N?.aoTrocar(() => frame.isOpen && paint());

function paint(): void {
  title.textContent = T('SOUND');
  frame.box.setAttribute('aria-label', T('Settings'));
  for (const each of rows) each.paint();
  licences.textContent = T('LICENCES');
  hint.textContent = T('Zero turns it off. Rotating only applies to the race — menus stay upright. Your choices are remembered on this device.');
  reset.textContent = T('DEFAULT');
  done.textContent = T('DONE');
}

export function open(): void {
  paint();
  frame.open();
}

export function close(): void {
  frame.close();
}
