// What a token is worth, for information only.
import * as v from 'valibot';
import { call } from './call.ts';

/** USDT for one whole token; null while nobody knows. */
export const readPrice = call({
  method: 'GET',
  path: '/api/token/preco',
  session: 'none',
  refusal: 'detail',
  sends: v.object({}),
  replies: v.object({ usdt: v.nullable(v.union([v.number(), v.string()])) }),
});
