// The row of buttons over every menu.
import { audio } from '../../audio/audio.ts';
import { h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { T } from '../../ui/translate.ts';
import { element, onClick } from '../../ui/page.ts';
import { setSound, soundOn } from '../../race/sound.ts';
import { state } from '../../race/state.ts';
import { solana } from '../../wallet/solana-config.ts';
import { fitSplashNow } from '../title/painting.ts';
import './top-bar.css';

/** From left to right. */
const ORDER = ['lang', 'snd', 'b-rank', 'b-afil', 'b-perfil', 'wbal-chip', 'wallet', 'b-patro', 'fsbtn'];
const SPONSORS_PAGE = 'patrocinadores';
const ICONS = { 'b-rank': 'trofeu', 'b-afil': 'pessoas', 'b-patro': 'megaphone' } as const;

export function setUpTopBar(): void {
  for (const [id, name] of Object.entries(ICONS)) element(id).prepend(icon(name));
  const row = h('div', { id: 'barra-esq' }, ORDER.map((id) => element(id)));
  const bar = h('header', { id: 'barra' }, row);
  document.body.prepend(bar);
  const measure = (): void => {
    // Words that would need a second line give way to their signs.
    row.classList.remove('short');
    row.classList.toggle('short', row.offsetHeight > 1.5 * element('snd').offsetHeight);
    document.documentElement.style.setProperty('--barra', `${bar.offsetHeight}px`);
    fitSplashNow();
  };
  measure();
  addEventListener('resize', measure);
  if (globalThis.ResizeObserver) {
    const sizes = new ResizeObserver(measure);
    for (const one of [bar, element('wallet'), element('wbal-chip')]) sizes.observe(one);
  }

  // Without a server there is nobody to race against for a place.
  const server = solana.SERVER !== '';
  offer('b-rank', server && Boolean(globalThis.ZNK_PERFIL ?? globalThis.ZNK_RANKING), () => {
    if (globalThis.ZNK_PERFIL) globalThis.ZNK_PERFIL.abrir('ranking');
    else globalThis.ZNK_RANKING?.abrir();
  });
  offer('b-afil', server && Boolean(globalThis.ZNK_PERFIL), () => globalThis.ZNK_PERFIL?.abrir('afiliados'));
  offer('b-patro', server, openSponsors);

  onClick('snd', () => {
    setSound(!soundOn());
    paintSound();
  });
  paintSound();
  globalThis.ZNK_I18N?.aoTrocar(paintSound);
  // The page's words change after this call.
  globalThis.ZNK_I18N?.aoTrocar(() => requestAnimationFrame(measure));
}

/** Shows a button only where there is something behind it. */
function offer(id: string, there: boolean, open: () => void): void {
  element(id).hidden = !there;
  onClick(id, open);
}

function openSponsors(): void {
  if (state.running && !state.paused) return;
  audio.sfx.ui();
  const lang = globalThis.ZNK_I18N?.idioma() ?? 'en';
  location.assign(`${SPONSORS_PAGE}?${new URLSearchParams({ jogo: '1', lang })}`);
}

function paintSound(): void {
  const on = soundOn();
  const button = element('snd');
  button.classList.toggle('off', !on);
  button.title = T(on ? 'SOUND: ON' : 'SOUND: OFF');
  button.setAttribute('aria-label', T('sound on / off'));
  button.setAttribute('aria-pressed', String(on));
  button.querySelector('use')!.setAttribute('href', on ? '#i-sound' : '#i-muted');
}
