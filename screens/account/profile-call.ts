// Asks the server for a player's profile.
import { readProfile } from '../../protocol/profile.ts';
import { ask } from '../../wallet/server.ts';

export const profileOf = (wallet: string) => ask(readProfile, { wallet });
