// The way out of a table's race. Its style shows it while one is on.
import { h } from '../../ui/h.ts';
import { escapeRace } from '../pause.ts';

export function setUpQuitButton(): void {
  // The page's own translation turns its word into the player's language.
  const button = h('button', { id: 'quitbtn', on: { click: escapeRace } }, 'QUIT');
  document.getElementById('pausabtn')!.after(button);
  globalThis.ZNK_I18N?.aplicar(button);
}
