// `npm run reconcile`: after a backup was restored and before a server runs, brings the database up to what the chain knows.
import { existsSync } from 'node:fs';
import { CHAIN } from '../protocol/chain.ts';
import { pastOf } from '../server/chain/chain.ts';
import { WrongSetting } from '../server/environment.ts';
import { families } from '../server/families.ts';
import { databaseOf, openGame } from '../server/game.ts';
import { reconcile } from '../server/reconcile.ts';
import { complain, settings } from './settings.ts';

const told = (amount: bigint | string, currency: string): string =>
  `${(Math.abs(Number(amount)) / 10 ** CHAIN.DECIMALS).toLocaleString('en-US')} ${currency === 'MUZZO' ? CHAIN.SYMBOL : currency}`;

const setup = await settings();
// A new test chain would know of no payment, and all would be paid again.
if (!setup.node && !existsSync(pastOf(setup)!)) complain(new WrongSetting('SOLANA_RPC', `must be set as the server has it: there is no test chain in ${setup.data}`));
if (!setup.database && !existsSync(databaseOf(setup))) complain(new WrongSetting('DATABASE_URL', `or DATA must be set as the server has it: there is no ${databaseOf(setup)}`));
const game = await openGame(setup, families.flatMap(({ tables = [] }) => tables)).catch(complain);
if (!game.chain?.treasury) {
  console.error('This needs the settings that the server has, with its treasury.');
  process.exit(1);
}
if (game.chain.test) console.warn('SOLANA_RPC is not set: this asks the test chain. If the server has real tokens, stop this now.');
console.log('What was sent last may still arrive: that takes up to two minutes.');
const { sent, owed, unknown, short } = await reconcile(game).catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
console.log(`Payouts of the treasury ${game.chain.treasury} since this backup, now written down as paid: ${sent.length}`);
if (owed.length) console.log('The server will pay what is still owed:');
for (const { wallet, amount, currency, memo } of owed) console.log(`  ${wallet}  ${told(amount, currency)}  ${memo}`);
if (unknown.length) console.log('These have paid since for something that the backup does not know, boards for instance. Decide yourself:');
for (const { wallet, amount, currency, signature } of unknown) {
  // Boards that somebody else had by then.
  const back = sent.filter((one) => one.wallet === wallet && one.currency === currency && /^refund \S+-/.test(one.memo));
  const sum = back.reduce((all, one) => all + one.amount, 0n);
  console.log(`  ${wallet}  ${told(amount, currency)}  ${signature}${sum ? `  (${told(sum, currency)} went back to this wallet)` : ''}`);
}
if (short.length) console.log('Of these tables some prizes were paid, and this much was not. Decide yourself, those who paid there know:');
for (const { table, amount, wallets } of short) console.log(`  ${table}  ${told(amount, 'MUZZO')}  ${wallets.join(' ')}`);
await game.database.close();
