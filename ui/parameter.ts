// What the page's address asks for.

/** The value of a parameter of the address, null when it is absent, empty or malformed. */
export function parametro(nome: string): string | null {
  const query = globalThis.location?.search ?? '';
  const pair = query.slice(1).split('&').find((part) => part.startsWith(`${nome}=`));
  try {
    return decodeURIComponent(pair?.slice(nome.length + 1) ?? '') || null;
  } catch {
    return null;
  }
}
