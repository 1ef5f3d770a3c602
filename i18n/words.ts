// The form in which translations are written: one row for each English text, so that a missing one is seen at once.

export const TRANSLATED = ['pt', 'es', 'ru', 'zh', 'ko'] as const;
export type Translated = (typeof TRANSLATED)[number];

/** By English text, in the order of TRANSLATED. */
export type Words = Readonly<Record<string, readonly [pt: string, es: string, ru: string, zh: string, ko: string]>>;

/** English text to translation, for each language. */
export type Dictionaries = Record<Translated, Record<string, string>>;

export function dictionaries(words: Words): Dictionaries {
  const of = (index: number): Record<string, string> =>
    Object.fromEntries(Object.entries(words).map(([english, texts]) => [english, texts[index]!]));
  return { pt: of(0), es: of(1), ru: of(2), zh: of(3), ko: of(4) };
}
