// The painting behind the title. The page's first script hangs it, while the game itself is still on the line.
import { assetUrl, imageFailed, imageSettled } from '../../render/images.ts';
import { inTurn } from '../../ui/load-order.ts';
import { element } from '../../ui/page.ts';
import { standsUpright } from './stands-upright.ts';

/** Whether the painting that hangs, or is on its way, is the upright one; undefined before the first. */
let upright: boolean | undefined;

export function hangPainting(): void {
  addEventListener('resize', fitSplashNow);
  choose();
  // It sees the size in which a page stays that is turned by its player or by the game.
  new ResizeObserver(choose).observe(element('s-title'));
}

function choose(): void {
  const title = element('s-title');
  const isUpright = standsUpright(title);
  // While another screen is on, it has no size.
  if (title.clientWidth === 0 || isUpright === upright) return;
  upright = isUpright;
  void hang();
}

/** Until it turns out that there is no painting, its place is kept: the buttons stand where they will be. */
async function hang(): Promise<void> {
  const title = element('s-title');
  const asked = upright;
  title.classList.remove('painted');
  for (const file of [...(asked ? ['title-alta.webp'] : []), 'title.webp', 'title.jpg', 'title.png']) {
    const address = assetUrl(file);
    title.classList.toggle('upright', file.startsWith('title-alta'));
    element('title-fit').style.backgroundImage = `url("${address}")`;
    title.style.setProperty('--capa-url', `url("${address}")`);
    fitSplashNow();
    await inTurn('s-title', () => imageSettled(address));
    // The window was turned meanwhile.
    if (asked !== upright) return;
    if (imageFailed(address)) continue;
    title.classList.add('painted');
    if (title.classList.contains('upright')) return;
    const wide = assetUrl('title-larga.webp');
    await inTurn('s-title', () => imageSettled(wide));
    if (!imageFailed(wide)) title.style.setProperty('--capa-larga', `url("${wide}")`);
    return;
  }
  // Plain buttons start the game.
  element('title-fit').style.backgroundImage = '';
  fitSplashNow();
}

/** Fits the painting to the window. */
export function fitSplashNow(): void {
  const title = element('s-title');
  const fit = element('title-fit');
  const art = fit.style.backgroundImage !== '';
  title.classList.toggle('has-art', art);
  title.classList.toggle('no-art', !art);
  document.body.classList.toggle('title-art-on', art && title.classList.contains('on'));
  if (art) title.style.setProperty('--fitW', `${fit.offsetWidth.toFixed(2)}px`);
}
