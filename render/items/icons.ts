// What each item looks like: its colour, its picture, and the icon that stands in for the picture.

import type { PickupKind } from '../../sim/pickups.ts';
import { baked, surface, type Picture } from '../baked.ts';
import { lazyImage } from '../images.ts';
import { canReadPixels } from '../pixels.ts';
import type { Context } from '../view.ts';
import { ICON_PAINTERS } from './icon-painters.ts';

export const PICKUP_COLOR: Record<PickupKind, string> = {
  ammo: '#FF8A1A',
  drop: '#FF6A1A',
  shield: '#22E5FF',
  repair: '#39FF88',
  armor: '#8FB4E0',
  nitro: '#B455FF',
  muzzo: '#FFC53D',
};

/** Pixels a side of a painted icon. */
const SIZE = 256;
/** Pixels a side of a picture that doesn't tell its size. */
const ART_SIZE = 176;

/** The finished picture of an item or a crown, once it has been decoded. */
export function arteImg(kind: string): HTMLImageElement | null {
  const url = globalThis.ZNK_ICONES_ARTE?.[kind];
  return url ? lazyImage(url) : null;
}

/** The painted icon of an item. */
function iconeItem(kind: string): Picture | null {
  const paint = painterOf(kind);
  return paint && baked(`icon ${kind}`, SIZE, SIZE, paint);
}

/** What the race shows for an item. */
export function iconeDesenho(kind: string): Picture | HTMLImageElement | null {
  return arteImg(kind) ?? iconeItem(kind);
}

/** The dark side of an item's picture: what turning flat icons show as their edge. */
export function iconeEscuro(kind: string, image: Picture | HTMLImageElement): Picture {
  const w = ('naturalWidth' in image && image.naturalWidth) || image.width || ART_SIZE;
  const h = ('naturalHeight' in image && image.naturalHeight) || image.height || ART_SIZE;
  const paint = (g: Context): void => {
    g.drawImage(image, 0, 0, w, h);
    g.globalCompositeOperation = 'source-atop';
    g.fillStyle = 'rgba(14,10,6,0.62)';
    g.fillRect(0, 0, w, h);
  };
  return baked(`dark ${kind}`, w, h, paint, image);
}

function painterOf(kind: string): ((g: Context) => void) | null {
  const paint = Object.hasOwn(ICON_PAINTERS, kind) ? ICON_PAINTERS[kind as PickupKind] : null;
  if (!paint) return null;
  return (g) => {
    g.scale(SIZE, SIZE);
    paint(g, SIZE);
  };
}

export const icones = {
  /** Address of an item's picture for the page, "" when it has none. */
  url(kind: string): string {
    const art = globalThis.ZNK_ICONES_ARTE?.[kind];
    if (art) return art;
    const paint = painterOf(kind);
    if (!paint || !canReadPixels()) return '';
    try {
      const icon = surface(SIZE, SIZE);
      paint(icon.getContext('2d')!);
      return icon.toDataURL();
    } catch {
      return '';
    }
  },
};
