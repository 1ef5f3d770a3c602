// What is loaded for a place of the game comes in the order in which players get there, so that a slow line
// brings what they look at now, then what is next.

/** From the first screen to the race; what no place waits for comes last. */
const WAY = ['s-title', 's-garage', 's-shop', 's-stage', 's-stake', 'race', 'rest'] as const;
export type Place = (typeof WAY)[number];

/** Files under way at once: enough for a line with long answers, and few enough to keep the order. */
const AT_ONCE = 6;

interface Job {
  place: Place;
  start: () => Promise<unknown>;
}

let waiting: Job[] = [];
const underWay = new Set<Job>();
let here: Place = 's-title';

/** This place, the next one, the race, the places after that; the rest when nothing else is wanted, and never before a race. */
function urgency(place: Place): number {
  if (place === 'rest') return here === 'rest' ? 0 : here === 'race' ? Infinity : WAY.length;
  if (place === 'race') return here === 'race' ? 0 : 1.5;
  const ahead = WAY.indexOf(place) - WAY.indexOf(here);
  return ahead < 0 ? ahead + WAY.length : ahead;
}

/** Loads something when its place's turn has come. Answers what `start` does. */
export function inTurn<T>(place: Place, start: () => Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    waiting.push({ place, start: () => start().then(resolve, reject) });
    goOn();
  });
}

/** The player is here now: what belongs here goes first. */
export function lookAt(place: Place): void {
  here = place;
  goOn();
}

function goOn(): void {
  while (underWay.size < AT_ONCE) {
    const next = waiting.reduce<Job | null>((best, job) => (best && urgency(best.place) <= urgency(job.place) ? best : job), null);
    // What can wait stays off the line until all before it has come.
    const first = Math.min(...[...underWay].map(({ place }) => urgency(place)));
    if (!next || urgency(next.place) === Infinity || urgency(next.place) > first) return;
    waiting = waiting.filter((job) => job !== next);
    underWay.add(next);
    void next.start().finally(() => {
      underWay.delete(next);
      goOn();
    });
  }
}
