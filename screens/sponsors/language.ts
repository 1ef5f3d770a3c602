// The page's language: what the game asks for, else what was chosen here, else the game's, else the time zone's.
import { i18n, type Language } from '../../i18n/i18n.ts';
import type { Dictionary } from '../../i18n/words.ts';
import { fill, h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { local } from '../../ui/store.ts';
import { say, T } from '../../ui/translate.ts';
import type { Days } from './state.ts';

const KEY = 'znk.patro.lang';
const GAME_KEY = 'kq_lang_v2';

export const LOCALE: Record<Language, string> = { en: 'en-US', pt: 'pt-BR', es: 'es-ES', ru: 'ru-RU', zh: 'zh-CN', ko: 'ko-KR' };
const NAMES: Record<Language, string> = { en: 'English', pt: 'Português', es: 'Español', ru: 'Русский', zh: '中文', ko: '한국어' };

const FUSOS_PT = `America/Sao_Paulo America/Bahia America/Fortaleza America/Recife America/Belem America/Manaus America/Cuiaba
  America/Campo_Grande America/Porto_Velho America/Rio_Branco America/Noronha America/Araguaina America/Maceio America/Boa_Vista
  America/Santarem America/Eirunepe Europe/Lisbon Atlantic/Madeira Atlantic/Azores`.split(/\s+/);

export function wantedLanguage(query: string, timeZone = new Intl.DateTimeFormat().resolvedOptions().timeZone): Language {
  const asked = /[?&]lang=([a-z]{2})/.exec(query)?.[1];
  const known = [asked, local.get(KEY), local.get(GAME_KEY)].find((id) => id && Object.hasOwn(LOCALE, id));
  return (known as Language | undefined) ?? (FUSOS_PT.includes(timeZone) ? 'pt' : 'en');
}

/** The page's words come in a part of their own; without them it speaks English. */
const WORDS: Record<Exclude<Language, 'en'>, () => Promise<{ words: Dictionary }>> = {
  pt: () => import('./languages/pt.ts'),
  es: () => import('./languages/es.ts'),
  ru: () => import('./languages/ru.ts'),
  zh: () => import('./languages/zh.ts'),
  ko: () => import('./languages/ko.ts'),
};

let asked: Language;

/** The last choice counts, however late its words are. */
export async function aplicarIdioma(id: Language): Promise<void> {
  asked = id;
  const words = id === 'en' ? null : await WORDS[id]().catch(() => ({ words: {} }));
  if (asked !== id) return;
  if (id !== 'en') globalThis.ZNK_I18N_EXTRA = { ...globalThis.ZNK_I18N_EXTRA, [id]: words!.words };
  i18n.definir(id, false);
  document.documentElement.lang = LOCALE[id];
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
    local.set(KEY, id);
    void aplicarIdioma(id);
    open(false);
    button.focus();
  };
  i18n.aoTrocar((now) => {
    fill(button, flag(now), now.toUpperCase(), ' ▾');
    fill(menu, (Object.keys(NAMES) as Language[]).map((id) => h('button', { 'aria-current': String(id === now), lang: id, on: { click: choose(id) } }, flag(id), NAMES[id])));
  });
  button.addEventListener('click', () => open(menu.hidden === true));
  document.addEventListener('click', ({ target }) => {
    if (!button.contains(target as Node)) open(false);
  });
  element('lang').addEventListener('keydown', ({ key }) => {
    if (key !== 'Escape') return;
    open(false);
    button.focus();
  });
}

export const diasTxt = (days: number): string => (days === 1 ? T('1 day') : say('{0} days', days));

export const prazoNome = (days: Days): string => T(({ 1: 'Daily', 7: 'Weekly', 30: 'Monthly' } as const)[days]);

/** 05 Jan 2027 */
export function data(ms: number): string {
  const language = i18n.idioma();
  const form = { day: '2-digit', month: 'short', year: 'numeric' } as const;
  return new Date(ms).toLocaleDateString(language === 'en' ? 'en-GB' : LOCALE[language], form);
}
