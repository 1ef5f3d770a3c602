// A "no" of the server that its caller can understand. Every other error is a fault of ours and stays in the log.
import type { Code } from '../protocol/errors.ts';

export class Refusal extends Error {
  readonly code: Code;

  constructor(code: Code, message: string) {
    super(message);
    this.code = code;
  }
}

export const tooMany = (): Refusal => new Refusal('TOO_MANY', 'Too many requests at once. Try again in a moment.');
