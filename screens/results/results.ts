// The results screen. What stands on it comes from the race.
import { semErro } from '../../ui/attempt.ts';
import { fill, h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { ordIdioma } from '../../race/pay.ts';
import type { RaceResult, ResultLine } from '../../race/results/result.ts';
import type { SoloFigures } from '../../race/results/solo-figures.ts';
import { onPortrait } from '../drivers/portraits.ts';
import { show } from '../screens.ts';
import { awaitPrize } from '../top-bar/wallet-chip.ts';
import { pintaRosto } from './face.ts';
import './results.css';

/** What is on the screen now, or was last. */
let shown: RaceResult | null = null;

export const shownResult = (): RaceResult | null => shown;

/** Without a result the player still gets the way out of the race. */
export function showResults(result: RaceResult | null): void {
  shown = result;
  // The ceremony of the race before would hide what is written now.
  semErro(() => globalThis.ZNK_RESULTADO?.sair());
  if (result) {
    result.changed = () => {
      if (shown === result) paintSheet(result);
    };
    semErro(() => paintSheet(result));
    semErro(() => paintFace(result));
  }
  if (result?.sheet().prize) awaitPrize();
  if (result?.figures) stageCeremony(result.figures);
  else if (result) stagePodium(result, false);
  show('s-results');
}

/** Where it fails, the plain results serve. */
function stageCeremony(figures: SoloFigures): void {
  try {
    globalThis.ZNK_RESULTADO?.montar({ ...figures, pintaRosto });
  } catch (error) {
    console.error('ceremony', error);
    semErro(() => globalThis.ZNK_RESULTADO?.sair());
  }
}

let ceremony: Awaited<ReturnType<typeof loadCeremony>> | undefined;

/** Resolves when the ceremony is there for everybody. */
export async function loadCeremony() {
  const room = await import('../ceremony/resultado-aaa.ts');
  ceremony = room;
  globalThis.ZNK_RESULTADO = room.resultado;
  return room;
}

/** Milliseconds after which results are being read, and nothing on them should begin anew. */
const READ = 300;

/** A table's results are no ceremony, but its first three stand where they belong. */
function stagePodium(result: RaceResult, over: boolean): void {
  const { podium } = result.sheet();
  if (!podium?.length) return;
  // Before the screen is on: else the results would be seen for a moment, and go.
  if (ceremony) return semErro(() => ceremony!.tablePodium(podium, { pintaRosto, over }));
  const begun = performance.now();
  loadCeremony().then(({ tablePodium }) => {
    if (shown === result) tablePodium(podium, { pintaRosto, over: over || performance.now() - begun > READ });
  }).catch(console.warn);
}

/** After a change of language. */
export function repaintResults(): void {
  if (!shown) return;
  paintSheet(shown);
  stagePodium(shown, true);
}

function paintSheet(result: RaceResult): void {
  const { title, color, prize, winnerColor, line, columns, rows, pay, championship, note } = result.sheet();
  const screen = element('s-results');
  screen.style.setProperty('--win', `${color}40`);
  // The keyboard is put on the screen, which is then read aloud.
  const own = rows.find(({ me }) => me);
  screen.setAttribute('aria-label', [title, own && `${own.place}${ordIdioma(own.place)}`, prize].filter(Boolean).join(', '));
  const hero = element('res-title').parentElement!;
  hero.style.setProperty('--accent', color);
  hero.style.setProperty('--c', winnerColor);
  element('res-title').textContent = title;
  element('res-prize').textContent = prize;
  fill(element('res-driver'), line);

  fill(
    // The ceremony has put a table of its own in its place.
    document.getElementById('res-table-old') ?? element('res-table'),
    h('thead', null, h('tr', null, columns.map((label, i) => h('th', { class: i > 1 ? 'n' : '' }, label)))),
    h('tbody', { 'data-no-i18n': true }, rows.map(tableRow)),
  );
  fill(
    element('res-pay'),
    pay.map(([label, value, kind]) => h('div', { class: `ui-row ${kind ?? ''}` }, h('span', null, label), h('b', null, value))),
  );
  fill(element('res-champ'), championship.map(championshipRow));
  fill(element('res-note'), note);
}

function paintFace(result: RaceResult): void {
  const { winner } = result.sheet();
  const paint = (): void => {
    const face = element<HTMLCanvasElement>('res-face');
    pintaRosto(face, winner);
    // A portrait fills its card; here it fills a ring.
    face.removeAttribute('style');
  };
  paint();
  onPortrait(paint);
}

const tableRow = ({ place, me, name, color, photo, figures }: ResultLine): HTMLElement =>
  h(
    'tr',
    { class: me ? 'me' : '' },
    h('td', null, place),
    h('td', { class: 'ui-tint', style: { '--c': color } }, picture(photo), name),
    figures.map((figure) => h('td', { class: 'n' }, figure)),
  );

const championshipRow = ({ place, me, name, color, photo, figures }: ResultLine): HTMLElement =>
  h(
    'div',
    { class: `ui-row ${me ? 'me' : ''}` },
    h('span', null, `${place}.`),
    picture(photo),
    h('span', { class: 'ui-tint', style: { '--c': color } }, name),
    figures.map((figure) => h('b', null, figure)),
  );

const picture = (address: string): HTMLElement | false => address !== '' && h('img', { class: 'foto', src: address, alt: '' });
