// The choice of language, and what is rebuilt after it.
import { audio } from '../../audio/audio.ts';
import { LANGUAGES, type Language } from '../../i18n/languages.ts';
import { semErro } from '../../ui/attempt.ts';
import { fill, h } from '../../ui/h.ts';
import { onKeys } from '../../ui/keys.ts';
import { element } from '../../ui/page.ts';
import { state } from '../../race/state.ts';
import { bandeira } from '../boards/countries.ts';
import { buildStages } from '../city/city.ts';
import { buildGarage } from '../drivers/driver-select.ts';
import { buildModes } from '../stake/stake.ts';
import { buildShop } from '../garage/workshop.ts';
import './language-menu.css';

/** What screens that were on already have painted in another language, by the element that it stands in. */
const BUILT = [
  ['driver-grid', buildGarage],
  ['stage-grid', buildStages],
  ['mode-grid', buildModes],
] as const;

export function setUpLanguageMenu(): void {
  const i18n = globalThis.ZNK_I18N;
  const area = element('lang');
  area.hidden = !i18n;
  if (!i18n) return;
  const button = element('langBtn');
  const menu = element('langMenu');
  let stopKeys = (): void => {};
  const open = (wanted: boolean): void => {
    menu.hidden = !wanted;
    button.setAttribute('aria-expanded', String(wanted));
    stopKeys();
    if (wanted) stopKeys = onKeys('dialog', onKey);
  };
  const onKey = (event: KeyboardEvent): boolean => {
    if (event.key === 'Escape') {
      open(false);
      button.focus();
    } else if (event.key === 'Tab') {
      open(false);
    } else {
      moveIn(menu, event);
    }
    return true;
  };
  const entry = ({ id, nome }: { id: Language; nome: string }): HTMLElement => {
    const click = (): void => {
      i18n.definir(id);
      paint();
      open(false);
      button.focus();
      audio.sfx.ui();
    };
    return h('button', { 'aria-current': String(id === i18n.idioma()), lang: id, on: { click } }, flag(id), nome);
  };
  const paint = (): void => {
    const id = i18n.idioma();
    fill(button, flag(id), `${id.toUpperCase()} ▾`);
    fill(menu, i18n.IDIOMAS.map(entry));
  };

  button.addEventListener('click', (event) => {
    event.stopPropagation();
    open(menu.hidden === true);
    menu.querySelector<HTMLElement>('[aria-current="true"]')?.focus();
  });
  document.addEventListener('click', () => open(false));
  i18n.aoTrocar(() => {
    paint();
    for (const [inside, build] of BUILT) if (element(inside).hasChildNodes()) semErro(build);
    if (state.screen === 's-shop') semErro(buildShop);
    i18n.aplicar();
  });
  paint();
  i18n.definir(i18n.idioma(), false);
}

/** A drawn flag over its sign, since not every system has flags among its signs. */
const flag = (id: Language): (Node | string)[] => [
  h('span', { class: 'flag', style: { 'background-image': `url("assets/ui/flag-${id}.svg")` } }, bandeira(LANGUAGES[id].tag.slice(-2))),
  '\u00A0 ',
];

/** Walks through the entries by arrow keys. */
function moveIn(menu: HTMLElement, event: KeyboardEvent): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  event.preventDefault();
  const entries = [...menu.querySelectorAll('button')];
  const at = entries.indexOf(document.activeElement as HTMLButtonElement);
  entries.at((at + step) % entries.length)?.focus();
}
