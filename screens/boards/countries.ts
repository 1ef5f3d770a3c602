// Countries as players see them.
import { PAISES } from '../../protocol/countries.ts';

const A = 0x1f1e6;
/** For languages whose tag names no country of ours. */
const HOME: Record<string, string> = { pt: 'BR', es: 'ES', ru: 'RU', zh: 'CN', ko: 'KR', ja: 'JP', en: 'US' };

/** The flag's sign, from its country's two letters. */
export function bandeira(code: string | null | undefined): string {
  if (!/^[a-z]{2}$/i.test(code ?? '')) return '';
  return String.fromCodePoint(...[...code!.toUpperCase()].map((letter) => A + letter.charCodeAt(0) - 65));
}

/** Where the player probably comes from, by the browser's language; empty when nobody can tell. */
export function paisProvavel(language = globalThis.navigator?.language ?? ''): string {
  const region = /[-_]([a-z]{2})$/i.exec(language)?.[1]?.toUpperCase();
  return PAISES.find((code) => code === region) ?? HOME[language.slice(0, 2).toLowerCase()] ?? '';
}
