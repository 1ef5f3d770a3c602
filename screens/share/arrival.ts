// Brings what sharing takes by the end of the next race, or at once for a bonus that waits to be claimed.
import { bonusGuardado } from '../../race/share-bonus.ts';
import { inTurn } from '../../ui/load-order.ts';
import { element } from '../../ui/page.ts';

export function setUpShare(): void {
  // That build has neither tokens nor a way out.
  if (globalThis.ZNK_LOJA) return;
  inTurn(bonusGuardado() ? 's-title' : ['races', 'road'], bringShare).catch(console.error);
}

let coming: Promise<void> | undefined;

/** At once, for whoever wants to share already. */
export const bringShare = (): Promise<void> =>
  (coming ??= import('./compartilhar.ts').then(({ compartilhar, qr, remind, resgateTela }) => {
    globalThis.ZNK_QR = qr;
    globalThis.ZNK_SHARE = compartilhar;
    globalThis.ZNK_RESGATE_TELA = resgateTela;
    element('b-share').hidden = false;
    remind();
  }));
