// Takes a table's race off the page. What it was stays in the state for the results.
import { state } from '../state.ts';
import { takeRaceOff } from '../take-off.ts';
import { forgetQuestion } from './leave.ts';
import { forgetWeather } from './memory.ts';
import { forgetNotice } from './notice.ts';

export function takeTableOff(): void {
  state.mesa = null;
  document.body.classList.remove('mesa');
  forgetNotice();
  forgetWeather();
  forgetQuestion();
  takeRaceOff();
}
