// The button over a race that changes the view, and its key.

import { fill, h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { isShortcut, onKeys } from '../../ui/keys.ts';
import { T } from '../../ui/translate.ts';
import { atual, isComing, onChoice, proximo, readChoice } from './views.ts';

const KEY = 'KeyQ';

export function setUpViews(): void {
  readChoice();
  const click = (event: Event): void => {
    event.preventDefault();
    proximo();
    button.blur();
  };
  const button = h('button', { id: 'visaobtn', type: 'button', 'data-no-i18n': true, on: { click } });
  (document.getElementById('app') ?? document.body).append(button);
  const paint = (): void => {
    const { id, nome } = atual();
    fill(button, icon('camera'), `${T(nome)}${isComing() ? ' …' : ''}`);
    button.setAttribute('aria-label', T('driving view'));
    button.setAttribute('aria-busy', String(isComing()));
    document.body.classList.toggle('visao-dentro', id === 'dentro');
  };
  onChoice(paint);
  globalThis.ZNK_I18N?.aoTrocar(paint);
  paint();
  onKeys('race', (event) => {
    if (event.code !== KEY || isShortcut(event) || !document.body.classList.contains('racing')) return false;
    if (!event.repeat) proximo();
    return true;
  });
}
