// The page's language: what the game asks for, else what was chosen here, else the game's, else the time zone's.
import { i18n } from '../../i18n/i18n.ts';
import { dictionary, LANGUAGES, type Dictionary, type Language, type Words } from '../../i18n/languages.ts';
import { fill, h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { local } from '../../ui/store.ts';
import { counted, T } from '../../ui/translate.ts';
import type { Days } from './state.ts';

const KEY = 'znk.patro.lang';
/**
 * Only read here: a choice made on this page is stored under KEY.
 */
const GAME_KEY = 'kq_lang_v2';

/**
 * Split at any run of white space, so the line breaks and indents of the text part the names as
 * single blanks do.
 */
const FUSOS_PT = `America/Sao_Paulo America/Bahia America/Fortaleza America/Recife America/Belem America/Manaus America/Cuiaba
  America/Campo_Grande America/Porto_Velho America/Rio_Branco America/Noronha America/Araguaina America/Maceio America/Boa_Vista
  America/Santarem America/Eirunepe Europe/Lisbon Atlantic/Madeira Atlantic/Azores`.split(/\s+/);

/**
 * The first known language wins: '?lang=pt-BR' gives 'pt', since two letters are taken, while
 * '?lang=xx' falls through to what is stored and then to the time zone.
 */
export function wantedLanguage(query: string, timeZone = new Intl.DateTimeFormat().resolvedOptions().timeZone): Language {
  const asked = /[?&]lang=([a-z]{2})/.exec(query)?.[1];
  // Object.hasOwn keeps a stored value such as 'constructor' from passing for a language.
  const known = [asked, local.get(KEY), local.get(GAME_KEY)].find((id) => id && Object.hasOwn(LANGUAGES, id));
  return (known as Language | undefined) ?? (FUSOS_PT.includes(timeZone) ? 'pt' : 'en');
}

/** The page's words come in a part of their own. */
async function fetchWords(id: Language): Promise<Dictionary> {
  const { words } = (await import(`../../i18n/languages/${id}.ts`, { with: { parts: 'shared sponsors' } })) as { words: Partial<Words> };
  return dictionary(words);
}

/**
 * The language asked for last; aplicarIdioma() compares it after its wait.
 */
let asked: Language;

/** The last choice counts, however late its words are. */
export async function aplicarIdioma(id: Language): Promise<void> {
  asked = id;
  // Without its words the page speaks English.
  const words = id === 'en' ? null : await fetchWords(id).catch(() => ({}));
  // With 'pt' chosen and then 'en', English is set at once, and the Portuguese words that arrive
  // afterwards stop here instead of switching the page back.
  if (asked !== id) return;
  // Spreading the old entries keeps the words of languages loaded before.
  if (words) globalThis.ZNK_I18N_EXTRA = { ...globalThis.ZNK_I18N_EXTRA, [id]: words };
  i18n.definir(id, false);
  document.documentElement.lang = LANGUAGES[id].tag;
  // A failed load gets here too, with an empty dictionary, so the class can't stay on for good.
  document.documentElement.classList.remove('carrega');
}

export function setUpLanguageMenu(): void {
  const [button, menu] = [element('idioma'), element('idiomas')];
  const open = (wanted: boolean): void => {
    menu.hidden = !wanted;
    button.setAttribute('aria-expanded', String(wanted));
  };
  const flag = (id: Language): HTMLElement => h('img', { src: `assets/ui/flag-${id}.svg`, alt: '', width: 20, height: 14 });
  const choose = (id: Language) => (): void => {
    // Stored before the words are fetched, so the choice outlasts a failed load.
    local.set(KEY, id);
    void aplicarIdioma(id);
    open(false);
    // The menu that held the focus is hidden now; the keyboard goes on from its button.
    button.focus();
  };
  i18n.aoTrocar((now) => {
    fill(button, flag(now), now.toUpperCase(), ' ▾');
    fill(menu, (Object.keys(LANGUAGES) as Language[]).map((id) => h('button', { 'aria-current': String(id === now), lang: id, on: { click: choose(id) } }, flag(id), LANGUAGES[id].name)));
  });
  button.addEventListener('click', () => open(menu.hidden === true));
  // A press on the button is left out, or this listener would close what the button's own has just
  // opened. Presses inside the menu do close it.
  document.addEventListener('click', ({ target }) => {
    if (!button.contains(target as Node)) open(false);
  });
  element('lang').addEventListener('keydown', ({ key }) => {
    if (key !== 'Escape') return;
    open(false);
    button.focus();
  });
}

export const diasTxt = (days: number): string => counted(days, '1 day', '{0} days');

export const prazoNome = (days: Days): string => T(({ 1: 'Daily', 7: 'Weekly', 30: 'Monthly' } as const)[days]);

/** 05 Jan 2027 */
export function data(ms: number): string {
  const language = i18n.idioma();
  const form = { day: '2-digit', month: 'short', year: 'numeric' } as const;
  // English takes the British form to keep the day in front: 05 Jan 2027, not Jan 05, 2027.
  return new Date(ms).toLocaleDateString(language === 'en' ? 'en-GB' : LANGUAGES[language].tag, form);
}
