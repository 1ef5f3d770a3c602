// The page's one line to a table's race.
import { solana } from '../../wallet/solana-config.ts';
import { lockstep } from './lockstep.ts';

export const mesa = lockstep({
  now: () => performance.now(),
  every(pause, act) {
    const timer = setInterval(act, pause);
    return () => clearInterval(timer);
  },
  server: () => solana.SERVER,
  open: (address) => new WebSocket(address),
});
