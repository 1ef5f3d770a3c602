// Turns an upright phone's page before the game comes, which would do it then: nobody sees the title jump.
import { local } from '../../ui/store.ts';

/** "1": the player turned the page; "0": turned it back, and it is left alone from then on. */
export const TURNED = 'znk2_app_deitado';

export function lieDownEarly(): void {
  follow();
  addEventListener('resize', follow);
}

function follow(): void {
  // The game has its own eye on it.
  if (globalThis.ZNK_MODO_APP) return;
  const chosen = local.get(TURNED);
  const turned = innerHeight > innerWidth && (chosen === '1' || (chosen !== '0' && matchMedia('(pointer: coarse)').matches));
  for (const name of ['app-deitado', 'girado']) document.body.classList.toggle(name, turned);
}
