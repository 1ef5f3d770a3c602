// Everything that the server answers. To add a family of calls:
// 1. Describe each call in a file of `protocol/`: path, what is sent, what is replied, whether one must be signed in.
// 2. Answer them in a file or folder here: `export const boards: Family = { tables, jobs, answers: [answer(readBoard, …)] }`.
//    `answer` has checked what was sent and knows the wallet; throw a `Refusal` to say no. All changes of money, and what
//    they buy, go through one `database.atomic`; whoever only reads takes `database.read`. Keep nothing in the process
//    that another server would have to know.
// 3. Name it in this list; and each call that begins a race in `leaving.ts`, each that asks for money or looks for it in `shares.ts`.
// Something new that costs a burn is a `Kind` in `burns/`; what is paid to the treasury is a kind of `chain/transfers.ts`,
// and what it gives away one of `chain/gifts.ts`.
// A race for tokens enters its results through `boards/token-race.ts`.
import type { Family } from './answers.ts';
import { boards } from './boards/boards.ts';
import { burns } from './burns/burns.ts';
import { gifts } from './chain/gifts.ts';
import { payout } from './chain/payout.ts';
import { leads } from './leads/leads.ts';
import { signUp } from './leads/sign-up.ts';
import { price } from './price.ts';
import { profiles } from './profiles/profiles.ts';
import { ranked } from './ranked/ranked.ts';
import { relay } from './relay.ts';
import { signIn } from './sign-in.ts';
import { solo } from './solo/solo.ts';
import { sponsors } from './sponsors/sponsors.ts';
import { tables } from './tables/tables.ts';
import { weather } from './weather.ts';

export const families: Family[] = [signIn, burns, payout, gifts, price, profiles, ranked, boards, signUp, leads, sponsors, tables, solo, relay, weather];
