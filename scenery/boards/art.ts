// Pictures on the boards: brands and paying sponsors.

import { assetUrl, imageAt, imageFailed, imageSettled } from '../../render/images.ts';
import { inTurn } from '../../ui/load-order.ts';
import type { Surface } from '../plane.ts';
import type { Site } from '../site.ts';
import type { SceneView } from '../view.ts';
import { brandRotation } from './brands.ts';
import type { AdBoard } from './place.ts';

const FORMATS = ['webp', 'png', 'svg'] as const;
/** Milliseconds that a picture which is there waits for those still under way, so that the ground is painted anew only once. */
const GATHER = 2000;

const asked = new Set<string>();
let underWay = 0;
let repaint: ReturnType<typeof setTimeout> | undefined;
/** Who has painted boards without their pictures. */
let ground: SceneView | undefined;

const brandFiles = (key: string): string[] => FORMATS.map((format) => assetUrl(`ads/${key}.${format}`));

/** A brand's picture, null until it has arrived. The store build's brands have none: their faces are drawn. */
export function logoMarca(view: SceneView, key: string): HTMLImageElement | null {
  return globalThis.ZNK_LOJA ? null : groundPicture(view, brandFiles(key));
}

/** A sponsor's picture, null until it has arrived. */
export function artePatro(view: SceneView, address: string): HTMLImageElement | null {
  return groundPicture(view, [address]);
}

/** Asks for every brand's picture before a race needs them. */
export function preloadBrands(): void {
  if (!globalThis.ZNK_LOJA) for (const { k } of brandRotation(false).marcas) ask(brandFiles(k));
}

/** The first of some files that exists, for whoever paints the ground: null until it has arrived, and then the ground is painted anew. */
export function groundPicture(view: SceneView, files: readonly string[]): HTMLImageElement | null {
  ask(files);
  const file = files.find((one) => !imageFailed(one));
  const image = file === undefined ? null : imageAt(file);
  if (file !== undefined && !image) ground = view;
  return image && image.naturalWidth > 0 ? image : null;
}

/** Fetches the first of the files that exists, once. */
function ask(files: readonly string[]): void {
  if (asked.has(files[0]!)) return;
  asked.add(files[0]!);
  underWay += 1;
  void inTurn('grid', () => fetchFirst(files));
}

async function fetchFirst(files: readonly string[]): Promise<void> {
  let found = false;
  for (const file of files) {
    await imageSettled(file);
    found = !imageFailed(file);
    if (found) break;
  }
  underWay -= 1;
  if (found) repaint ??= setTimeout(paintAnew, GATHER);
  if (repaint !== undefined && underWay === 0) paintAnew();
}

function paintAnew(): void {
  clearTimeout(repaint);
  repaint = undefined;
  ground?.repaintGround();
  ground = undefined;
}

/** Puts what sponsors have booked on the boards. An advertiser's preview holds the camera on its board, in free practice only. */
export function bookSponsors(scene: Pick<Surface, 'R'> & Pick<Site, 'tr'> & { anuncios: readonly AdBoard[] }): void {
  for (const { k } of brandRotation(globalThis.ZNK_LOJA === true).marcas) logoMarca(scene.R, k);
  const booked = globalThis.ZNK_PATRO?.para(scene.tr.id);
  if (!booked) return;
  scene.anuncios.forEach((board, i) => {
    const entry = booked[String(i)];
    if (!entry) return;
    if (entry.arte && isPicture(entry.arte)) {
      board.patro = entry.arte;
      artePatro(scene.R, entry.arte);
    }
    if (entry.previa && isPractice()) {
      scene.R.foco = { x: board.cx, z: board.cz };
      board.previa = true;
    }
  });
}

/** Addresses come from outside. One that is none leaves the board to its brand. */
function isPicture(address: unknown): boolean {
  try {
    if (typeof address === 'string' && /^https?:$/.test(new URL(address, location.href).protocol)) return true;
  } catch {
    // The browser can't read it.
  }
  console.warn('not the address of a sponsor\'s picture:', JSON.stringify(address)?.slice(0, 120));
  return false;
}

const isPractice = (): boolean => globalThis.ZNK_GAME?.state.kind?.treino === true;
