// What is loaded comes in the order in which the player gets to it: what is on the screen, what is next, then the race.

/** Places of the game, in the order of the way. */
const WAY = ['s-title', 's-garage', 's-shop', 's-stage', 's-stake'] as const;

/**
 * A screen; `race` for what a race can't begin without, `grid` for what it should have by the green light; `quiet` for
 * what waits until nothing else is wanted, `road` for what only a race that runs can need.
 */
export type Turn = (typeof WAY)[number] | 'race' | 'grid' | 'quiet' | 'road';

/** Files under way at once: enough for a line with long answers, and few enough to keep the order. */
const AT_ONCE = 3;

interface Job {
  turn: Turn;
  start: () => Promise<unknown>;
}

let waiting: Job[] = [];
const underWay = new Set<Job>();
let here: Turn = 's-title';

/** Lower comes first; infinity not from here. */
function urgency(turn: Turn): number {
  const atRace = here === 'race' || here === 'road';
  if (turn === 'road') return here === 'road' ? 2 : Infinity;
  if (turn === 'quiet') return atRace ? Infinity : 100;
  if (turn === 'race') return atRace ? 0 : 1.5;
  if (turn === 'grid') return atRace ? 1 : 50;
  const ahead = WAY.indexOf(turn) - (WAY as readonly Turn[]).indexOf(here);
  return ahead < 0 || atRace ? ahead + 20 : ahead;
}

/** Loads something when its turn has come. Answers what `start` does. */
export function inTurn<T>(turn: Turn, start: () => Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    waiting.push({ turn, start: () => start().then(resolve, reject) });
    goOn();
  });
}

/** The player is here now: `race` from its start, `road` from the green light on. What belongs here goes first. */
export function lookAt(turn: Turn): void {
  here = turn;
  goOn();
}

function goOn(): void {
  while (underWay.size < AT_ONCE) {
    const next = waiting.reduce<Job | null>((best, job) => (best && urgency(best.turn) <= urgency(job.turn) ? best : job), null);
    // What can wait stays off the line until all before it has come.
    const first = Math.min(...[...underWay].map(({ turn }) => urgency(turn)));
    if (!next || urgency(next.turn) === Infinity || urgency(next.turn) > first) return;
    waiting = waiting.filter((job) => job !== next);
    underWay.add(next);
    void next.start().finally(() => {
      underWay.delete(next);
      goOn();
    });
  }
}
