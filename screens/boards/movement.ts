// Who has gained or lost places since this device last took note of a board.
import { local } from '../../ui/store.ts';

/** Milliseconds for which a note counts. */
const FOTO_MS = 21_600_000;
const KEY = 'znk-rk-foto-';

interface Placed {
  wallet: string;
  pos: number;
}

interface Note {
  /** When it was taken, in milliseconds. */
  t?: number;
  pos?: Record<string, number>;
}

export interface Movement {
  desde: number;
  /** Places gained, by wallet. */
  por: Map<string, number | 'novo'>;
}

/** Compares with the last note; an old one is compared with once more, and then replaced. */
export function movimentos(board: string, rows: readonly Placed[]): Movement | null {
  const note = local.getJson(KEY + board) as Note | null;
  const { t, pos } = note ?? {};
  const moved = (row: Placed): number | 'novo' => (pos?.[row.wallet] ? pos[row.wallet]! - row.pos : 'novo');
  const movement = t && pos ? { desde: t, por: new Map(rows.map((row) => [row.wallet, moved(row)])) } : null;
  if (!t || Date.now() - t > FOTO_MS) {
    local.setJson(KEY + board, { t: Date.now(), pos: Object.fromEntries(rows.map((row) => [row.wallet, row.pos])) } satisfies Note);
  }
  return movement;
}
