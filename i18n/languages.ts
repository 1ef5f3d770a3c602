// What a language is beside its words. They stand in `languages/`, a file for each.

interface Facts {
  name: string;
  /** How it writes figures and dates. Its country lends the flag. */
  tag: string;
  /** What stands behind a place; the last one stands for all further places. */
  ordinals: readonly string[];
  /** What the game's page says that it is written in, where that isn't the id. */
  page?: string;
}

/** In the order of the menu. A new one needs its row here, its words, and its flag in `public/assets/ui/`. */
const languages = {
  en: { name: 'English', tag: 'en-US', ordinals: ['st', 'nd', 'rd', 'th'] },
  pt: { name: 'Português', tag: 'pt-BR', ordinals: ['º'], page: 'pt-BR' },
  es: { name: 'Español', tag: 'es-ES', ordinals: ['.º'] },
  ru: { name: 'Русский', tag: 'ru-RU', ordinals: ['-й'] },
  zh: { name: '中文', tag: 'zh-CN', ordinals: [''] },
  ko: { name: '한국어', tag: 'ko-KR', ordinals: [''] },
} satisfies Record<string, Facts>;

export type Language = keyof typeof languages;
export const LANGUAGES: Readonly<Record<Language, Facts>> = languages;

/** English is written where it is said; the others have words. */
export type Translated = Exclude<Language, 'en'>;
export const TRANSLATED = (Object.keys(LANGUAGES) as Language[]).filter((id) => id !== 'en');

/** English text to translation. */
export type Dictionary = Readonly<Record<string, string>>;

/** A language's words in parts: each page loads those that it names as it imports the file. */
export interface Words {
  /** Stands in the game's page itself. */
  markup: Dictionary;
  /** What a browser says that is too old for the game. */
  outdated: Dictionary;
  game: Dictionary;
  /** The game and the sponsors' page. */
  shared: Dictionary;
  sponsors: Dictionary;
  /** The page that a wallet's app opens to lead back to the game. */
  handover: Dictionary;
}

/** The parts that have come, as one. */
export const dictionary = (words: Partial<Words>): Dictionary => Object.assign({}, ...Object.values(words));
