// The player's choices for sound, picture and view. Their dialog comes when it is first opened.
import { h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { T } from '../../ui/translate.ts';
import { applyLevels, levels } from './volumes.ts';

const dialog = () => import('./settings-dialog.ts');

export const config = {
  abrir: (): void => void dialog().then(({ open }) => open(), console.error),
  fechar: (): void => void dialog().then(({ close }) => close(), console.error),
  aplicar: applyLevels,
  /** The live record itself, in percent. */
  som: () => levels,
};
export type SettingsDialog = typeof config;

export function setUpSettings(): void {
  const button = h('button', { id: 'b-cfg', on: { click: config.abrir } }, icon('gear'), h('span', null, 'SETTINGS'));
  const named = (): void => button.setAttribute('aria-label', T('Settings'));
  named();
  globalThis.ZNK_I18N?.aoTrocar(named);
  const place = (bar: string, before: string): boolean => {
    const host = document.getElementById(bar);
    host?.insertBefore(button, [...host.children].find(({ id }) => id === before) ?? null);
    return host !== null;
  };
  if (!place('barra-esq', 'b-rank') && !place('barra', 'wallet')) document.body.append(button);
  applyLevels();
}
