// How much one address may ask for, beside what any call counts for: a school shares one, and so does a phone network.
import { confirmBurn, quoteUpgrade, quoteVehicle } from '../protocol/burns.ts';
import type { Call } from '../protocol/call.ts';
import { confirmNick, quoteNick } from '../protocol/profile.ts';
import { orderEntry } from '../protocol/solo.ts';
import { confirmBoards, holdBoards } from '../protocol/sponsors.ts';
import { chargeSeat, paySeat, takeSeat } from '../protocol/tables.ts';
import { tooMany, type Refusal } from './refusal.ts';
import { atMost, homeOf } from './visitor.ts';

type Named = Pick<Call, 'path'>[];

/** What asks a wallet for money: the server asks its node first what it holds. */
export const CHARGES: Named = [quoteUpgrade, quoteVehicle, quoteNick, orderEntry, holdBoards, takeSeat, chargeSeat];
/** What looks for a payment on the chain. A page asks every three seconds until it is there. */
const PAYMENTS: Named = [confirmBurn, confirmNick, confirmBoards, paySeat];

const SPAN = 10_000;
const mayBuy = atMost(100, SPAN);
const mayPay = atMost(200, SPAN);
/** Whatever else is posted is written to the disk. Five hundred who sign in within a minute need half of it. */
const mayPost = atMost(1500, SPAN);

/** No player has such an address, unless the server stands in their own network. */
const OURS = /^((127|10|192\.168|172\.(1[6-9]|2\d|3[01])|100\.(6[4-9]|[7-9]\d|1[01]\d|12[0-7]))\.|0:0:0:0$|f[cd]..:)/;
let isTold = false;

/** For whoever has had their share. The log says once when that may be the fault of a setting. */
export function beyondShare(visitor: string): Refusal {
  if (!isTold && OURS.test(visitor)) {
    isTold = true;
    console.error(`Calls from ${visitor} are refused: too many for one address. If a proxy of yours has it, PROXIES must be larger.`);
  }
  return tooMany();
}

/** Refuses an address that has had its share. */
export function needShare(call: Pick<Call, 'method' | 'path'>, visitor: string): void {
  if (call.method !== 'POST') return;
  // In this order: who asks for too many seats keeps nobody beside him from signing in.
  const may = (!CHARGES.includes(call) || mayBuy(homeOf(visitor))) && (!PAYMENTS.includes(call) || mayPay(homeOf(visitor))) && mayPost(visitor);
  if (!may) throw beyondShare(visitor);
}
