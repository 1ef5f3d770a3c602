// `npm run reconcile`: after a backup was restored and before a server runs, brings the database up to what the chain knows.
import { CHAIN } from '../protocol/chain.ts';
import { families } from '../server/families.ts';
import { openGame } from '../server/game.ts';
import { reconcile } from '../server/reconcile.ts';
import { complain, settings } from './settings.ts';

const told = (amount: bigint | string, currency: string): string =>
  `${(Math.abs(Number(amount)) / 10 ** CHAIN.DECIMALS).toLocaleString('en-US')} ${currency === 'MUZZO' ? CHAIN.SYMBOL : currency}`;

const game = await openGame(await settings(), families.flatMap(({ tables = [] }) => tables)).catch(complain);
if (!game.chain?.treasury) {
  console.error('This needs the settings that the server has, with its treasury.');
  process.exit(1);
}
console.log('What was sent last may still arrive: that takes up to two minutes.');
const { sent, owed, unknown } = await reconcile(game).catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
console.log(`Payouts of the treasury ${game.chain.treasury} since this backup, now written down as paid: ${sent.length}`);
if (owed.length) console.log('The server will pay what is still owed:');
for (const { wallet, amount, currency, memo } of owed) console.log(`  ${wallet}  ${told(amount, currency)}  ${memo}`);
if (unknown.length) console.log('These have paid since for something that the backup does not know, boards for instance. Decide yourself:');
for (const { wallet, amount, currency, signature } of unknown) console.log(`  ${wallet}  ${told(amount, currency)}  ${signature}`);
await game.database.close();
