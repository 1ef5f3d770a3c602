// The page's one line to a table's race, published when it has come.
import { solana } from '../../wallet/solana-config.ts';
import { lockstep } from './lockstep.ts';

globalThis.ZNK_MESA ??= lockstep({
  now: () => performance.now(),
  every(pause, act) {
    const timer = setInterval(act, pause);
    return () => clearInterval(timer);
  },
  server: () => solana.SERVER,
  open: (address) => new WebSocket(address),
});
