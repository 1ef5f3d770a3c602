// The sponsors' page. The order of these steps is behaviour: later ones rely on earlier ones.
import '../../ui/ui.css';
import './sponsors.css';
import './choosing.css';
import './ordering.css';
import { i18n } from '../../i18n/i18n.ts';
import { element, noticeTouch } from '../../ui/page.ts';
import { parametro } from '../../ui/parameter.ts';
import { toasts } from '../../ui/toast.ts';
import { sessao } from '../../wallet/sessao.ts';
import { solana } from '../../wallet/solana-config.ts';
import { onSignIn, setUpAccount } from './account.ts';
import { erro } from './api.ts';
import { setUpArtwork } from './artwork.ts';
import { setUpBoards } from './boards.ts';
import { alternar, carregarPistas, setUpCart } from './cart.ts';
import { setUpCircuits } from './circuits.ts';
import { setUpDock } from './dock.ts';
import { setUpFrame } from './frame.ts';
import { setUpHeldBar } from './held-bar.ts';
import { restore } from './hold.ts';
import { aplicarIdioma, setUpLanguageMenu, wantedLanguage } from './language.ts';
import { setUpLive } from './live.ts';
import { setUpMap } from './map.ts';
import { setUpMine } from './mine.ts';
import { pagar } from './payment.ts';
import { setUpPayStep } from './pay-step.ts';
import { total } from './prices.ts';
import { showcase } from './showcase.ts';
import { atualizar, passo, S } from './state.ts';

globalThis.ZNK_I18N = i18n;
globalThis.ZNK_SOLANA = solana;
globalThis.ZNK_SESSAO = sessao;
// S is the page's living state, not a copy: what is changed through here changes the page.
globalThis.ZNK_LOJA_TESTE = { S, alternar, total };

Object.assign(toasts, { duration: 4200, most: 1 });
noticeTouch();

// These steps register painters and listeners, so they come before anything below that sets off a
// repaint.
setUpLanguageMenu();
setUpFrame();
setUpCart();
setUpCircuits();
setUpMap();
setUpBoards();
setUpDock();
setUpArtwork();
setUpHeldBar();
setUpPayStep();
setUpLive();
setUpMine();
// The repaint relies on the count in paint.ts, whose listener was added on import: with an
// unchanged count paint() would keep the old words.
i18n.aoTrocar(atualizar);
i18n.aoTrocar(() => void showcase());
onSignIn(() => {
  // False also covers a hold without a transfer, which restore() has put at step 3, and a paid
  // one, shown at step 5.
  if (!restore()) return;
  // restore() left the page at step 3; a transfer that was asked for is followed up at step 4.
  passo(4);
  void pagar();
});

// Apps carry their pages in files, where the site's root leads nowhere.
if (parametro('jogo') ?? parametro('lang')) {
  element<HTMLAnchorElement>('footer-back').href = './';
  element('volta').hidden = false;
}
// Comes after the listeners for a change of language: English needs no words to be fetched and is
// set within this very call.
void aplicarIdioma(wantedLanguage(location.search));
void carregarPistas().catch(erro);
// The sign-in listener above has to be in place before the account is set up, or a sign-in during
// that could pass unnoticed.
void setUpAccount().catch(erro);
