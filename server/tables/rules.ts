// A race looks the same everywhere only by the same rules: a table keeps those of its first page, and only pages and servers
// of that release have to do with it. While a release goes out, there are others.
import { RULES_VERSION } from '../../sim/header.ts';
import { laterRefusal } from '../leaving.ts';
import { Refusal } from '../refusal.ts';

/** Whoever is behind loads the page anew; whoever is ahead finds a newer server soon. */
export function needRules(theirs: number, needed = RULES_VERSION): void {
  if (theirs > needed) throw laterRefusal();
  if (theirs < needed) throw new Refusal('BAD_REQUEST', 'This race needs another version of the game. Reload the page.');
}
