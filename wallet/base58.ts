// Base58 as wallets write it.

const ALPHABET = '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz';

export function b58enc(bytes: Uint8Array): string {
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  let text = '';
  for (let rest = BigInt(`0x0${hex}`); rest > 0n; rest /= 58n) text = ALPHABET[Number(rest % 58n)]! + text;
  // A number has no zeros in front; bytes do.
  const zeros = bytes.findIndex((byte) => byte !== 0);
  return ALPHABET[0]!.repeat(zeros < 0 ? bytes.length : zeros) + text;
}

export function b58dec(text: string): Uint8Array {
  let value = 0n;
  for (const letter of text) {
    const digit = ALPHABET.indexOf(letter);
    if (digit < 0) throw new Error('base58 invalido');
    value = value * 58n + BigInt(digit);
  }
  const bytes: number[] = [];
  for (; value > 0n; value >>= 8n) bytes.unshift(Number(value & 255n));
  return Uint8Array.from([.../^1*/.exec(text)![0]].map(() => 0).concat(bytes));
}

/** Bytes as base58 text; no bytes at all read "1". */
export const b58 = (bytes: Uint8Array): string => b58enc(bytes) || '1';

export const isSolanaAddress = (address: unknown): address is string =>
  typeof address === 'string' && /^[1-9A-HJ-NP-Za-km-z]{32,44}$/.test(address);
