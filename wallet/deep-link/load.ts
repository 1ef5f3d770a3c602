// What only players with Phantom's app need. What did not come is asked for again by the next call.
import { T } from '../../ui/translate.ts';

async function orSay<Loaded>(loading: Promise<Loaded>): Promise<Loaded> {
  return loading.catch((cause: Error) => {
    throw new Error(T('Could not load the wallet module. Check your connection and try again.'), { cause });
  });
}

/** The library for sealed boxes: X25519 keys, XSalsa20 and Poly1305. */
export const carregarNacl = () => orSay(import('tweetnacl').then(({ default: nacl }) => nacl));
export type Nacl = Awaited<ReturnType<typeof carregarNacl>>;

export const requests = () => orSay(import('./requests.ts'));
export const sending = () => orSay(import('./submit.ts'));
