// The price of a token, as the game server knows it.
import { readPrice as call } from '../../protocol/price.ts';
import type { Reply } from '../../protocol/call.ts';
import { send } from '../send.ts';

export const readPrice = (): Promise<Reply<typeof call>> => send(call, {});
