// The share button's sign, drawn like those of the buttons beside it.
import { nameShareButton } from '../results/results-buttons.ts';
import { line } from './icons.ts';

export function drawShareSign(): void {
  const button = document.getElementById('b-share');
  if (!button?.querySelector('.ui-icon')) button?.prepend(line('partilha'));
  nameShareButton();
}
