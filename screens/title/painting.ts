// The painting behind the title. The page's first script hangs it, while the game itself is still on the line.
import { assetUrl, imageFailed, imageSettled } from '../../render/images.ts';
import { inTurn } from '../../ui/load-order.ts';
import { element } from '../../ui/page.ts';

/** Until it turns out that there is no painting, its place is kept: the buttons stand where they will be. */
export async function hangPainting(): Promise<void> {
  addEventListener('resize', fitSplashNow);
  for (const ending of ['webp', 'jpg', 'png']) {
    const address = assetUrl(`title.${ending}`);
    element('title-fit').style.backgroundImage = `url("${address}")`;
    element('s-title').style.setProperty('--capa-url', `url("${address}")`);
    fitSplashNow();
    await inTurn('s-title', () => imageSettled(address));
    if (imageFailed(address)) continue;
    element('s-title').classList.add('painted');
    const wide = assetUrl('title-larga.webp');
    await inTurn('s-title', () => imageSettled(wide));
    if (!imageFailed(wide)) element('s-title').style.setProperty('--capa-larga', `url("${wide}")`);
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
