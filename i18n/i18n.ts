// The translation engine. English is the source and the key: a text without a translation stays English.
import { semErro } from '../ui/attempt.ts';
import { local } from '../ui/store.ts';
import { narration } from './narration.ts';
import { screenWords } from './screen-words.ts';
import { dictionaries, TRANSLATED, type Translated } from './words.ts';

export type Language = 'en' | Translated;

/** In the order of the menu. */
const IDIOMAS: readonly { id: Language; nome: string }[] = [
  { id: 'en', nome: 'ENGLISH' },
  { id: 'pt', nome: 'PORTUGUÊS' },
  { id: 'es', nome: 'ESPAÑOL' },
  { id: 'ru', nome: 'РУССКИЙ' },
  { id: 'zh', nome: '中文' },
  { id: 'ko', nome: '한국어' },
];

/** The maker's web site keeps its visitors' language under the same name. */
const KEY = 'kq_lang_v2';
const UNTRANSLATED = '[data-no-i18n], script, style, canvas';

const UI = dictionaries(screenWords);
const LOC = dictionaries(narration);

type Dictionary = ReadonlyMap<string, string>;
const CACHE = new Map<Language, Dictionary>();
/** Each text as a page pass first saw it: a translation is never made from a translation. */
const ORIG = new WeakMap<Text, string>();
let back: { REV: Dictionary; KEYS: ReadonlySet<string> } | null = null;

const listeners: ((language: Language) => void)[] = [];
let current = inicial();

/** All words of a language; the extra ones win over those that the engine brings. */
function dicionario(language: Translated): Dictionary {
  let words = CACHE.get(language);
  if (!words) {
    const sources = [UI, LOC, globalThis.ZNK_I18N_EXTRA];
    words = new Map(sources.flatMap((source) => Object.entries(source?.[language] ?? {})));
    CACHE.set(language, words);
  }
  return words;
}

/** From a translated text to its English one, and all English ones. */
function reverso(): NonNullable<typeof back> {
  if (back) return back;
  const REV = new Map<string, string>();
  const KEYS = new Set<string>();
  for (const language of TRANSLATED) {
    for (const [english, text] of dicionario(language)) {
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

/** Sets the language, tells the page and every listener, and remembers it unless `salvar` is false. */
function definir(id: string, salvar?: boolean): void {
  current = IDIOMAS.find((language) => language.id === id)?.id ?? 'en';
  if (salvar !== false) local.set(KEY, current);
  document.documentElement.lang = current === 'pt' ? 'pt-BR' : current;
  aplicar();
  for (const listener of listeners) semErro(() => listener(current));
}

/** The stored language, else the browser's, else English. */
function inicial(): Language {
  const stored = local.get(KEY);
  const wanted = (globalThis.navigator?.language ?? 'en').toLowerCase();
  const choice = IDIOMAS.find(({ id }) => id === stored) ?? IDIOMAS.find(({ id }) => wanted.startsWith(id));
  return choice?.id ?? 'en';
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
