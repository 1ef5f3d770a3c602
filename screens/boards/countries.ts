// Countries as players see them.
import { LANGUAGES } from '../../i18n/languages.ts';
import { PAISES } from '../../protocol/countries.ts';

const A = 0x1f1e6;
/** For browsers whose language names no country of ours. */
const HOMES = [...Object.values(LANGUAGES).map(({ tag }) => tag), 'ja-JP'];

/** The flag's sign, from its country's two letters. */
export function bandeira(code: string | null | undefined): string {
  if (!/^[a-z]{2}$/i.test(code ?? '')) return '';
  return String.fromCodePoint(...[...code!.toUpperCase()].map((letter) => A + letter.charCodeAt(0) - 65));
}

/** Where the player probably comes from, by the browser's language; empty when nobody can tell. */
export function paisProvavel(language = globalThis.navigator?.language ?? ''): string {
  const region = /[-_]([a-z]{2})$/i.exec(language)?.[1]?.toUpperCase();
  const own = language.slice(0, 2).toLowerCase();
  return PAISES.find((code) => code === region) ?? HOMES.find((tag) => tag.slice(0, 2) === own)?.slice(-2) ?? '';
}
