// Which language the player reads, and its words: a part of the page of their own.
import { local } from '../ui/store.ts';
import { dictionary, LANGUAGES, type Language, type Words } from './languages.ts';

/** The maker's web site keeps its visitors' language under the same name. */
const KEY = 'kq_lang_v2';

/** The stored language, else the browser's, else English. */
export function preferred(): Language {
  const stored = local.get(KEY);
  const wanted = (globalThis.navigator?.language ?? 'en').toLowerCase();
  const languages = Object.keys(LANGUAGES) as Language[];
  return languages.find((id) => id === stored) ?? languages.find((id) => wanted.startsWith(id)) ?? 'en';
}

export const remember = (language: Language): boolean => local.set(KEY, language);

/** Brings the words of a language under the name by which the engine finds them. Raises when they can't be had. */
export async function fetchWords(language: Language): Promise<void> {
  if (language === 'en' || globalThis.ZNK_I18N_EXTRA?.[language]) return;
  const { words } = (await import(`./languages/${language}.ts`, { with: { parts: 'markup game shared' } })) as { words: Partial<Words> };
  (globalThis.ZNK_I18N_EXTRA ??= {})[language] = dictionary(words);
}
