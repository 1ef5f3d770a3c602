// What a player can do after a race.
import { audio } from '../../audio/audio.ts';
import { inNextRace } from '../../render/next-race.ts';
import { inTurn } from '../../ui/load-order.ts';
import { T } from '../../ui/translate.ts';
import { drawPortrait } from '../drivers/portraits.ts';
import { pedirGaragem } from '../garage/garage-read.ts';
import { raceAgain } from '../stake/grid-entry.ts';
import { element, onClick } from '../../ui/page.ts';
import type { PlayerCar } from '../../race/identity.ts';
import { trackDef } from '../../race/profile.ts';
import { buildShop } from '../garage/workshop.ts';
import { openDrivers } from '../routes.ts';
import { show } from '../screens.ts';
import { loadCeremony, repaintResults, shownResult } from './results.ts';
import { state } from '../../race/state.ts';

export function setUpResults(): void {
  onClick('b-again', () => raceAgain(shownResult()?.again ?? null));
  onClick('b-menu', () => {
    audio.sfx.ui();
    openDrivers();
  });
  onClick('b-shop', () => {
    audio.sfx.ui();
    void pedirGaragem();
    buildShop();
    show('s-shop');
  });
  // There once sharing has arrived.
  element('b-share').hidden = !globalThis.ZNK_SHARE;
  onClick('b-share', openShareCard);
  nameShareButton();
  globalThis.ZNK_I18N?.aoTrocar(nameShareButton);
  globalThis.ZNK_I18N?.aoTrocar(repaintResults);
  fetchCeremony();
}

/** It comes while the first race runs. Until then the plain results serve. */
function fetchCeremony(): void {
  inTurn('flag', loadCeremony).catch(() => inNextRace(fetchCeremony));
}

/** The ceremony puts pictures into the button: only its last text is ours, and its sign gives way to a drawn one. */
export function nameShareButton(): void {
  const button = element('b-share');
  const text = [...button.childNodes].findLast((node) => node instanceof Text);
  text?.replaceWith(button.querySelector('.ui-icon') ? T('SHARE') : `📸 ${T('SHARE')}`);
}

function openShareCard(): void {
  const { hero, race } = state;
  if (!globalThis.ZNK_SHARE || !hero || !race) return;
  // A table's race goes on without this page: only its results know the place.
  const place = shownResult()?.sheet().rows.find(({ me }) => me)?.place ?? null;
  const { name, subtitle } = trackDef(state.stage);
  void globalThis.ZNK_SHARE.abrirCartao({
    titulo: 'WINNER',
    cor: '#39FF88',
    vencedor: state.vencedorNome,
    pista: name,
    sub: subtitle,
    premio: place === 1 ? (element('res-prize').textContent ?? '') : '',
    minhaPos: place,
    meuNome: globalThis.ZNK_PERFIL?.perfil()?.nick ?? hero.name,
    rosto: faceOf(race.order[0]!),
    quadro: state.quadroFinal ?? element<HTMLCanvasElement>('game'),
    bonus: state.bonusPendente,
  });
}

/** As the results show it. Whoever has no photo shares the cat, not a letter. */
function faceOf({ fotoUrl, perfilNick, driver }: PlayerCar): HTMLCanvasElement {
  const shown = element<HTMLCanvasElement>('res-face');
  if (fotoUrl || !perfilNick || !driver) return shown;
  const cat = document.createElement('canvas');
  drawPortrait(cat, driver);
  return cat;
}
