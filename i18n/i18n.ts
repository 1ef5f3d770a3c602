// The translation engine. English is the source and the key: a text without a translation stays English.
import { semErro } from '../ui/attempt.ts';
import { fetchWords, preferred, remember } from './language.ts';
import { LANGUAGES, TRANSLATED, type Language, type Translated } from './languages.ts';
import { words as portuguese } from './languages/pt.ts' with { parts: 'markup' };

const IDIOMAS = (Object.keys(LANGUAGES) as Language[]).map((id) => ({ id, nome: LANGUAGES[id].name.toUpperCase() }));

const UNTRANSLATED = '[data-no-i18n], script, style, canvas';

/** By language, from the moment its words are there. */
const CACHE = new Map<Translated, ReadonlyMap<string, string>>();
/** Each text as a page pass first saw it: a translation is never made from a translation. */
const ORIG = new WeakMap<Text, string>();
/** From a translated text to its English one, and all English ones; null when a language has come since. */
let back: { REV: ReadonlyMap<string, string>; KEYS: ReadonlySet<string> } | null = null;

const listeners: ((language: Language) => void)[] = [];
let current = preferred();

/** The words of a language; none while they are on their way. */
function dicionario(language: Translated): ReadonlyMap<string, string> | undefined {
  const words = globalThis.ZNK_I18N_EXTRA?.[language];
  if (words && !CACHE.has(language)) {
    CACHE.set(language, new Map(Object.entries(words)));
    back = null;
  }
  return CACHE.get(language);
}

/** What has never been loaded can't stand on the page, but for its markup: that is Portuguese. */
function reverso(): NonNullable<typeof back> {
  const loaded = TRANSLATED.map(dicionario);
  if (back) return back;
  const REV = new Map<string, string>();
  const KEYS = new Set<string>();
  for (const words of [...loaded, Object.entries(portuguese.markup)]) {
    for (const [english, text] of words ?? []) {
      KEYS.add(english);
      if (text !== english && !REV.has(text)) REV.set(text, english);
    }
  }
  return (back = { REV, KEYS });
}

/** Puts a text in the place of another's words; the white space around them stays. */
const inPlace = (text: string, words: string): string => text.replace(text.trim(), () => words);

function t(text: string): string {
  if (current === 'en' || typeof text !== 'string') return text;
  const words = dicionario(current);
  if (!words) return text;
  const found = words.get(text);
  if (found !== undefined) return found;
  const inner = words.get(text.trim());
  return inner === undefined ? text : inPlace(text, inner);
}

/** Translates the texts that stand on the page, whatever language they were painted in. */
function aplicar(root: Element | null = document.body): void {
  if (!root) return;
  const { REV, KEYS } = reverso();
  for (const node of textsUnder(root)) {
    const base = ORIG.get(node) ?? node.data;
    ORIG.set(node, base);
    const bare = base.trim();
    const english = KEYS.has(bare) ? bare : (REV.get(bare) ?? bare);
    const shown = inPlace(base, t(english));
    if (node.data !== shown) node.data = shown;
  }
}

function textsUnder(root: Element): Text[] {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) {
    const node = walker.currentNode as Text;
    if (node.data.trim() && !node.parentElement?.closest(UNTRANSLATED)) texts.push(node);
  }
  return texts;
}

/** Sets the language and remembers it unless `salvar` is false. Page and listeners hear of it once its words are there. */
function definir(id: string, salvar?: boolean): void {
  const language = IDIOMAS.find((known) => known.id === id)?.id ?? 'en';
  current = language;
  if (salvar !== false) remember(language);
  document.documentElement.lang = LANGUAGES[language].page ?? language;
  if (language === 'en' || dicionario(language)) return repaint();
  // Without its words the page stays English.
  const arrived = (): void => {
    if (current === language) repaint();
  };
  fetchWords(language).then(arrived, arrived);
}

function repaint(): void {
  aplicar();
  for (const listener of listeners) semErro(() => listener(current));
}

export const i18n = {
  IDIOMAS,
  t,
  aplicar,
  definir,
  idioma: (): Language => current,
  aoTrocar(listener: (language: Language) => void): void {
    if (typeof listener === 'function') listeners.push(listener);
  },
};
export type Translation = typeof i18n;
