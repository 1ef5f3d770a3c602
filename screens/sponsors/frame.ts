// The page around the steps: the rail, what is on show, and what the visible part has to tell.
import { fill, h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { settings } from '../../wallet/solana-config.ts';
import { liberarGrupo } from './hold.ts';
import { paint } from './paint.ts';
import { holding, paints, passo, S } from './state.ts';

const ETAPAS = ['Circuit', 'Boards', 'Artwork', 'Payment', 'Live'];

const LINKS = { WEB: settings.site, X: settings.account };

export function setUpFrame(): void {
  fill(element('footer-links'), Object.entries(LINKS).map(([name, href]) => href && h('a', { href, target: '_blank', rel: 'noopener noreferrer' }, name)));
  const sections = [...document.querySelectorAll<HTMLElement>('[data-step]')];
  const notice = element('aviso');
  paints(() => {
    for (const section of sections) section.hidden = S.meus || Number(section.dataset['step']) !== S.atual;
    element('s-meus').hidden = !S.meus;
    notice.hidden = !S.aviso;
    notice.className = `aviso ${S.aviso?.kind ?? ''}`;
    if (notice.textContent !== (S.aviso?.text ?? '')) notice.textContent = S.aviso?.text ?? '';
    paint(element('steps'), [S.atual, S.meus, S.pista, S.grupo !== null, S.pagando, S.enviada], rail);
  });
}

const rail = (): HTMLElement =>
  h(
    'ol',
    null,
    ETAPAS.map((label, index) => {
      const step = index + 1;
      const now = !S.meus && step === S.atual;
      const go = wayTo(step);
      return h(
        'li',
        { class: now ? 'agora' : step < S.atual ? 'done' : '' },
        h('button', { 'aria-current': now && 'step', 'aria-disabled': !go && !now && 'true', on: { click: () => go?.() } }, h('i', null, step), T(label)),
      );
    }),
  );

/** What a press on the rail does. It leads forward only to a payment under way, and never lets go of boards that are paid for. */
function wayTo(step: number): (() => void) | null {
  if (S.meus && step === S.atual) return () => passo(step);
  if (step === 4) return holding() && (S.pagando || S.enviada) ? () => passo(4) : null;
  if (step === 3) return S.atual === 4 && S.grupo && !S.enviada && !S.pagando ? () => passo(3) : null;
  if (step > 2 || (step === 2 && !S.pista) || (!S.meus && step === S.atual)) return null;
  return () => {
    liberarGrupo();
    passo(step);
  };
}
