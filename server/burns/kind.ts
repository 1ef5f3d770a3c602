// Something that can be had for a burn.
import type { Query } from '../database.ts';

export interface Kind<Details> {
  /** What it costs this wallet now, in base units; refuses what can't be had. */
  price(query: Query, wallet: string, details: Details): Promise<bigint>;
  /** Runs with the entry of the burn, in one piece, and once. */
  deliver(query: Query, wallet: string, details: Details, paid: bigint): Promise<void>;
  /** What the page is told of it afterwards. */
  tell(query: Query, wallet: string, details: Details): Promise<object>;
}
