// A link of the player's, ready to be passed on.
import { copyText } from '../../ui/clipboard.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { bringShare } from '../share/arrival.ts';
import type { ShareOptions } from '../share/buttons.ts';

/** Milliseconds for which the button says that it has copied. */
const COPIED = 1800;

export function linkField(link: string, label: string): HTMLElement {
  const field = h('input', { class: 'ui-field', readonly: true, value: link, 'aria-label': T(label), on: { focus: () => field.select() } });
  const click = async (): Promise<void> => {
    if (!(await copyText(link))) return field.focus();
    button.textContent = T('COPIED');
    button.classList.replace('main', 'go');
    setTimeout(() => {
      button.textContent = T('COPY LINK');
      button.classList.replace('go', 'main');
    }, COPIED);
  };
  const button = h('button', { type: 'button', class: 'ui-btn main', on: { click } }, T('COPY LINK'));
  return h('div', { class: 'link' }, field, button);
}

/** The share kit's buttons, as soon as it is there. The link has a field of its own, which copies it. */
export function shareButtons(extras: readonly string[], options: Omit<ShareOptions, 'texto'>): HTMLElement {
  const host = h('div', { class: 'ways' });
  const fillIn = (): void => {
    const kit = globalThis.ZNK_SHARE;
    host.insertAdjacentHTML('beforeend', kit?.botoesHtml(extras) ?? '');
    host.querySelector('[data-way="copiar"]')?.remove();
    kit?.ligar(host, { texto: kit.textoIndicacao, ...options });
  };
  if (globalThis.ZNK_SHARE) fillIn();
  else bringShare().then(fillIn, console.warn);
  return host;
}
