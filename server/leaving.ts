// What a server no longer does once it was told to end: whatever begins a race, or asks a wallet for money. All that was
// begun goes on. Pages ask again for some minutes, and reach another server then, or the next one in its place.
import { quoteUpgrade, quoteVehicle } from '../protocol/burns.ts';
import type { Call } from '../protocol/call.ts';
import { quoteNick } from '../protocol/profile.ts';
import { issueLeadRace, issueRace } from '../protocol/ranked.ts';
import { orderEntry } from '../protocol/solo.ts';
import { holdBoards } from '../protocol/sponsors.ts';
import { chargeSeat, takeSeat } from '../protocol/tables.ts';
import type { Game } from './game.ts';
import { Refusal } from './refusal.ts';

const BEGINNINGS: Pick<Call, 'path'>[] = [
  quoteUpgrade, quoteVehicle, quoteNick, issueRace, issueLeadRace, orderEntry, holdBoards, takeSeat, chargeSeat,
];

export const isLeaving = ({ leavesAt }: Game): boolean => Date.now() >= leavesAt;

export const laterRefusal = (): Refusal => new Refusal('SERVER_LEAVES', 'The server is being updated. Try again in a few minutes.');

export const begins = (call: Pick<Call, 'path'>): boolean => BEGINNINGS.includes(call);

export function refuseBeginning(game: Game, call: Pick<Call, 'path'>): void {
  if (isLeaving(game) && begins(call)) throw laterRefusal();
}
