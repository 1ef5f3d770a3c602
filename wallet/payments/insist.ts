// Asks again while a payment is not final, and while no answer comes: both mean "not yet", never "no".
import { RETRY } from '../../protocol/errors.ts';
import { RequestError, TOO_MANY } from '../../ui/request.ts';

/** The server has not spoken: the line broke, or something else answered in its place. */
export const unanswered = (error: unknown): boolean =>
  error instanceof RequestError && (error.status === 0 || error.status >= 500 || error.code === 'NO_JSON');

/** Asked again, the server may say something else. */
export const notYet = (error: unknown): boolean =>
  unanswered(error) || (error instanceof RequestError && (error.code === 'PAGAMENTO_NAO_CONFIRMADO' || error.status === TOO_MANY));

interface Patience {
  /** How many more times it asks after the first. */
  more?: number;
  /** Milliseconds between two asks. */
  pause?: number;
  /** Called with the reason before each further ask. */
  again?(error: unknown): void;
}

export async function insist<T>(ask: () => Promise<T>, { more = 40, pause = RETRY, again }: Patience = {}): Promise<T> {
  for (let left = more; ; left--) {
    try {
      return await ask();
    } catch (error) {
      if (left === 0 || !notYet(error)) throw error;
      again?.(error);
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
}
