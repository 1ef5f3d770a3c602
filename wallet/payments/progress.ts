// How the payment stands that the player looks at, and what came of it. One pair of lights tells it wherever money moves.
import { semErro } from '../../ui/attempt.ts';

/**
 * `asking`: the wallet has the word; `confirming`: sent, the chain makes it final; `lost`: the line broke, and what was
 * paid is looked for; `refused`: nothing was taken.
 */
export type Stage = 'asking' | 'confirming' | 'done' | 'lost' | 'refused';

/** Milliseconds for which an end is looked at. */
const SEEN = 6000;

let current: Stage | null = null;
let fading: ReturnType<typeof setTimeout> | undefined;
const stages: ((stage: Stage | null) => void)[] = [];
const buyers: ((kind: Goods) => void)[] = [];

export function showStage(stage: Stage | null): void {
  current = stage;
  clearTimeout(fading);
  if (stage === 'done' || stage === 'refused') fading = setTimeout(() => showStage(null), SEEN);
  for (const listener of stages) semErro(() => listener(stage));
}

/** The lights follow every payment from now on. */
export function followWithLights(lights: HTMLElement): void {
  const paint = (stage: Stage | null): void => {
    lights.hidden = stage === null;
    lights.className = `ui-gaze ${stage ?? ''}`;
  };
  stages.push(paint);
  paint(current);
}

/** The wallet or the chain has the word: nobody should take the page away now. */
export const isPaying = (): boolean => current === 'asking' || current === 'confirming';

/** What can be bought. */
export type Goods = 'upgrade' | 'vehicle' | 'nick';

/** Called once something is the player's, also when the page was loaded anew since the payment. */
export function onDelivery(listener: (kind: Goods) => void): void {
  buyers.push(listener);
}

export function deliver(kind: Goods): void {
  for (const listener of buyers) semErro(() => listener(kind));
}
