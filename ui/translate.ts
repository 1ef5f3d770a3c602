// Every text is written in English and translated at the moment it is painted.
import { count } from './format.ts';

/** The text in the player's language; English without the translation engine. */
export const T = (text: string): string => globalThis.ZNK_I18N?.t(text) ?? text;

/** A translated text with values in the place of its `{0}`, `{1}` … */
export const say = (text: string, ...values: (string | number)[]): string =>
  T(text).replace(/\{(\d)\}/g, (_, index: string) => String(values[Number(index)]));

/** How many there are: one of a thing has a text of its own. */
export const counted = (number: number, one: string, many: string): string => (number === 1 ? T(one) : say(many, count(number)));
