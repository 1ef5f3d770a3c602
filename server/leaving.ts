// What a server no longer does once it was told to end: whatever begins a race, or asks a wallet for money. All that was
// begun goes on. Pages ask again for some minutes, and reach another server then, or the next one in its place.
import type { Call } from '../protocol/call.ts';
import { issueLeadRace, issueRace } from '../protocol/ranked.ts';
import type { Game } from './game.ts';
import { Refusal } from './refusal.ts';
import { CHARGES } from './shares.ts';

const BEGINNINGS: Pick<Call, 'path'>[] = [...CHARGES, issueRace, issueLeadRace];

export const isLeaving = ({ leavesAt }: Game): boolean => Date.now() >= leavesAt;

export const laterRefusal = (): Refusal => new Refusal('SERVER_LEAVES', 'The server is being updated. Try again in a few minutes.');

export function refuseBeginning(game: Game, call: Pick<Call, 'path'>): void {
  if (isLeaving(game) && BEGINNINGS.includes(call)) throw laterRefusal();
}
