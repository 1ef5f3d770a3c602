// What only menus show: while one races nobody sees it, and a phone needs the memory.
import { imageSettled, letGo } from '../render/images.ts';
import { semErro } from '../ui/attempt.ts';
import { takeDown } from './hang.ts';

const MENUS = /assets\/(title|zinko\/|garagem\/|modes\/|drivers\/|cidade\/|ui\/podio|cars\/(frente|giro)-|cars\/\w+-(hero|lado|tras|frente))/;

const resting: string[] = [];
const unhung = new Map<HTMLImageElement, string>();

/** Lets go of it when a race goes on screen, and asks for it again with the first screen after that: it lies in the browser's cache. */
export function restPaintings(racing: boolean): void {
  if (racing) {
    semErro(() => globalThis.ZNK_RESULTADO?.sair());
    resting.push(...letGo(MENUS));
    for (const image of document.querySelectorAll<HTMLImageElement>(':is(.screen, #modo) img[src]')) {
      const address = image.getAttribute('src')!;
      if (!MENUS.test(address)) continue;
      unhung.set(image, address);
      takeDown(image);
    }
    // Painted anew when the paintings are back.
    for (const canvas of document.querySelectorAll<HTMLCanvasElement>('.mundo canvas')) canvas.width = 0;
    return;
  }
  // Somebody may have hung another one meanwhile, or taken its place away.
  for (const [image, address] of unhung) if (image.isConnected && !image.hasAttribute('src')) image.src = address;
  unhung.clear();
  for (const address of resting.splice(0)) void imageSettled(address);
}
