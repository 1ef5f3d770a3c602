// The player in the top bar: nickname and face open the profile.
import { photoUrl } from '../../race/identity.ts';
import { fill, h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { element, onClick } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { heldProfile } from './held-profile.ts';

export function setUpCorner(open: () => void): void {
  element('b-perfil').dataset['noI18n'] = '';
  onClick('b-perfil', open);
  element('wav').addEventListener('click', (event) => {
    // The chip around it connects and disconnects.
    event.stopPropagation();
    open();
  });
  paintCorner();
  globalThis.ZNK_I18N?.aoTrocar(paintCorner);
}

export function paintCorner(): void {
  const { nick, foto } = heldProfile() ?? {};
  const label = T('PROFILE');
  element('b-perfil').textContent = `👤 ${nick || label}`;
  const face = element('wav');
  face.title = nick ? `${nick} · ${label}` : label;
  face.setAttribute('aria-label', face.title);
  fill(face, nick && foto ? h('img', { src: photoUrl(foto), alt: '' }) : nick ? [...nick][0]!.toUpperCase() : icon('pessoa'));
}
