// The form in which translations are written: one row for each English text, so that a missing one is seen at once.

export const TRANSLATED = ['pt', 'es', 'ru', 'zh', 'ko'] as const;
export type Translated = (typeof TRANSLATED)[number];

/** By English text, in the order of TRANSLATED. */
export type Words = Readonly<Record<string, readonly [pt: string, es: string, ru: string, zh: string, ko: string]>>;

/** English text to translation. */
export type Dictionary = Readonly<Record<string, string>>;

export function dictionary(words: Words, language: Translated): Dictionary {
  const column = TRANSLATED.indexOf(language);
  return Object.fromEntries(Object.entries(words).map(([english, texts]) => [english, texts[column]!]));
}
