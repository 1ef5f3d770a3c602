// How the server refuses. A failure is a status outside 2xx with one of three envelopes, each read by its own callers.

/** Codes that callers steer by. */
export type Code =
  /** The burn or payment isn't final on chain yet: ask the same again in RETRY milliseconds. */
  | 'PAGAMENTO_NAO_CONFIRMADO'
  /** It will never count: another amount, another wallet, failed on chain. The message tells why. */
  | 'PAGAMENTO_RECUSADO'
  /** Nothing was burned for this quote, and nothing can be any more: take a new one. */
  | 'QUEIMA_EXPIRADA'
  /** Nobody can judge this race yet, or what was sent came too slowly: keep it, and send it again later. */
  | 'NOT_YET'
  /** This race was scored before; its result is told by `readBonus`. */
  | 'JA_ENVIADA'
  | 'COTACAO_MUDOU'
  | 'COTACAO_INDISPONIVEL'
  | 'PLACA_INDISPONIVEL'
  /** Sign in once more and repeat the call. */
  | 'SESSION_INVALID'
  | 'BAD_REQUEST'
  | 'NOT_FOUND'
  /** No paid modes here: the chain can't be reached, or there is none. */
  | 'CHAIN_UNAVAILABLE'
  /** This server ends soon and begins nothing more: another one does, or the next one in its place. */
  | 'SERVER_LEAVES'
  /** Nothing was done: too much is asked at once by this wallet, or from this network. */
  | 'TOO_MANY'
  /** No page sends so much. */
  | 'TOO_LONG'
  | 'SERVER_ERROR';

/** Milliseconds between two asks while a payment isn't confirmed. */
export const RETRY = 3000;

/** `record`: {error: {message, code}}; `detail`: {error: code, detail: message}; `message`: {message}. */
export type Envelope = 'record' | 'detail' | 'message';

export function refusal(envelope: Envelope, code: Code, message: string): object {
  if (envelope === 'record') return { error: { message, code } };
  return envelope === 'detail' ? { error: code, detail: message } : { message };
}
