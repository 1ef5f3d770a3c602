// The wallet that this tab was connected to: a reload finds it again, a game opened afresh does not.
import { local, session } from '../../ui/store.ts';

const KEY = 'znk2_wallet_name';

export const remembered = (): string | null => session.get(KEY);

export function remember(name: string): void {
  session.set(KEY, name);
}

export function forget(): void {
  session.remove(KEY);
  // Older releases kept it here.
  local.remove(KEY);
}
