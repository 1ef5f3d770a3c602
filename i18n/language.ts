// Which language the player reads, and its words: a part of the page of their own.
import { local } from '../ui/store.ts';
import { TRANSLATED, type Dictionary, type Translated } from './words.ts';

export type Language = 'en' | Translated;

/** The maker's web site keeps its visitors' language under the same name. */
const KEY = 'kq_lang_v2';

/** The stored language, else the browser's, else English. */
export function preferred(): Language {
  const stored = local.get(KEY);
  const wanted = (globalThis.navigator?.language ?? 'en').toLowerCase();
  const languages: readonly Language[] = ['en', ...TRANSLATED];
  return languages.find((id) => id === stored) ?? languages.find((id) => wanted.startsWith(id)) ?? 'en';
}

export const remember = (language: Language): boolean => local.set(KEY, language);

/** Brings the words of a language under the name by which the engine finds them. Raises when they can't be had. */
export async function fetchWords(language: Language): Promise<void> {
  if (language === 'en' || globalThis.ZNK_I18N_EXTRA?.[language]) return;
  const part = (await import(`./languages/${language}.ts`)) as { words: Dictionary };
  (globalThis.ZNK_I18N_EXTRA ??= {})[language] = part.words;
}
