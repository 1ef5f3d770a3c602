// The cars that a wallet owns, as the game server keeps them: the first is free, others are burned for.
import { content } from '../../content/content.ts';
import { claimVehicle, readVehicles } from '../../protocol/burns.ts';
import type { Reply } from '../../protocol/call.ts';
import { buyByBurning } from '../payments/burn.ts';
import { deliver } from '../payments/progress.ts';
import { ask, type Say } from '../server.ts';

export type OwnedVehicles = Reply<typeof readVehicles>;

export const ownedVehicles = (wallet: string): Promise<OwnedVehicles> => ask(readVehicles, { wallet });

/** Resolves once the car is the player's. */
export async function claimFree(piloto: string, say: Say): Promise<void> {
  await ask(claimVehicle, { piloto }, say);
  deliver('vehicle');
}

export const buyVehicle = (piloto: string, say: Say): Promise<void> =>
  buyByBurning({ kind: 'vehicle', what: { piloto }, price: BigInt(content.VEICULO.precoRaw) }, say);
