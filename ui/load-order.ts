// What is loaded comes in the order in which the player gets to it: what is on the screen, what is next, then the race.

/** Places of the game, in the order of the way. */
const WAY = ['s-title', 's-garage', 's-shop', 's-stage', 's-stake'] as const;

/**
 * A screen; `races` for what the next race will probably need, `race` for what a race can't begin without, `grid` for
 * what it should have by the green light; `quiet` for what waits until nothing else is wanted, `rest` for what waits
 * until the player stays on a screen, too; `road` for what only a race that runs can need, `flag` for its end.
 */
export type Turn = (typeof WAY)[number] | 'races' | 'race' | 'grid' | 'quiet' | 'rest' | 'road' | 'flag';

/** Files under way at once: enough for a line with long answers, and few enough to keep the order. */
const AT_ONCE = 3;
/** Milliseconds after which a player stays on a screen: who hurries on pays for nothing that is not on the way. */
const RESTING = 2500;

interface Job {
  turns: readonly Turn[];
  start: () => Promise<unknown>;
}

let waiting: Job[] = [];
const underWay = new Set<Job>();
let here: Turn = 's-title';
let rests = false;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Lower comes first; infinity not from here. */
function urgency(turn: Turn): number {
  const atRace = here === 'race' || here === 'road';
  if (turn === 'road') return here === 'road' ? 2 : Infinity;
  if (turn === 'flag') return here === 'road' && rests ? 3 : Infinity;
  if (turn === 'quiet') return atRace ? Infinity : 100;
  if (turn === 'rest') return atRace || !rests ? Infinity : 101;
  if (turn === 'race') return atRace ? 0 : 1.5;
  if (turn === 'races') return atRace ? Infinity : 1.6;
  if (turn === 'grid') return atRace ? 1 : 50;
  const ahead = WAY.indexOf(turn) - (WAY as readonly Turn[]).indexOf(here);
  if (ahead >= 0 && !atRace) return ahead;
  // What the player has left behind: after a race there is time for it, and during one a phone needs the memory.
  return atRace || !rests ? Infinity : ahead + 20;
}

/** Loads something when the first of its turns has come. Answers what `start` does. */
export function inTurn<T>(turns: Turn | readonly Turn[], start: () => Promise<T>): Promise<T> {
  if (!timer) awaitRest();
  return new Promise((resolve, reject) => {
    waiting.push({ turns: [turns].flat(), start: () => start().then(resolve, reject) });
    goOn();
  });
}

/** The player is here now: `race` from its start, `road` from the green light on. What belongs here goes first. */
export function lookAt(turn: Turn): void {
  here = turn;
  awaitRest();
  goOn();
}

function awaitRest(): void {
  rests = false;
  clearTimeout(timer);
  timer = setTimeout(() => {
    rests = true;
    goOn();
  }, RESTING);
}

function goOn(): void {
  const when = ({ turns }: Job): number => Math.min(...turns.map(urgency));
  while (underWay.size < AT_ONCE) {
    const next = waiting.reduce<Job | null>((best, job) => (best && when(best) <= when(job) ? best : job), null);
    // What can wait stays off the line until all before it has come.
    if (!next || when(next) === Infinity || when(next) > Math.min(...[...underWay].map(when))) return;
    waiting = waiting.filter((job) => job !== next);
    underWay.add(next);
    void next.start().finally(() => {
      underWay.delete(next);
      goOn();
    });
  }
}
