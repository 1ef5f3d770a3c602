// Whoever still drives when the first car is home reads how long the race goes on.
import { BEHIND } from '../../protocol/table-race.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { say } from '../../ui/translate.ts';
import { hudTxt } from '../hud/writer.ts';

const sign = h('div', { id: 'mesa-ends', role: 'timer', 'data-no-i18n': true });

export const setUpTimeLeft = (): void => element('hud').append(sign);

export function showTimeLeft({ results: [first], time }: Race, { finished }: Vehicle): void {
  const left = first && !finished ? Math.ceil(BEHIND + first.finishTime - time) : 0;
  hudTxt(sign, left > 0 ? say('The race ends in {0} s', left) : '');
}
