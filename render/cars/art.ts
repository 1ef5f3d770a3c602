// The finished pictures of the cars: one store for the page, filled while the game goes on.

import type { Vehicle } from '../../sim/vehicle.ts';
import { fetchData } from '../data-file.ts';
import { assetUrl } from '../images.ts';

/** One pose of a car. All lengths are pixels of its picture, from the top left. */
export interface CarArtFrame {
  file: string;
  w: number;
  h: number;
  /** Column of the car's centre. */
  ax: number;
  /** Row on which the tyres stand; `cy` counts where both are given. */
  ay: number;
  cy?: number;
  /** Width of the body. */
  bw: number;
  /** Size of this pose against the others. */
  k?: number;
  /** Where the anchor lies on screen from the car's ground point, before `k`. */
  apx?: number;
  apy?: number;
  /** Centres of the exhaust outlets. */
  bocais?: [number, number][];
}

export interface CarArtSet {
  frames: (CarArtFrame | null)[];
  /** Degrees from `FRAME0_YAW`, a pose each; the measured ones count. */
  headReal?: number[];
  headings?: number[];
  /** Picture pixels that the car's length on the diagonal takes. */
  maxW: number;
}

/** A pose's picture. Draw it only once `_ok` is set; with `_failed` it never will be. */
export type PoseImage = HTMLImageElement & { _ok?: boolean; _retried?: boolean; _failed?: boolean };

/** Art carries the name of its driver, cars their own. */
export const SPRITE_KEY: Readonly<Record<string, string | undefined>> = {
  revolto: 'muzzo',
  phantom: 'whale',
  blade: 'mev',
  vice: 'luna',
  ronin: 'ronin',
  aurum: 'paws',
};

export const artKey = (car: Vehicle): string => SPRITE_KEY[car.cfg.id] ?? '';

interface Store {
  /** The catalogue: art key → set; keys that end in "_b" hold the same car seen from eye level. */
  atlas: Record<string, CarArtSet | undefined> | null;
  img: Record<string, (PoseImage | null)[] | undefined>;
  tried: boolean;
}

export const SPRITES: Store = { atlas: null, img: {}, tried: false };

/** Asks for the catalogue and every picture in it, once a page; `onReady` hears of each picture that can be drawn. */
export async function loadSprites(onReady: () => void = () => {}): Promise<void> {
  if (SPRITES.tried) return;
  SPRITES.tried = true;
  const atlas = await fetchData<Record<string, CarArtSet>>('cars/atlas.json');
  if (!atlas) return;
  for (const [key, { frames }] of Object.entries(atlas)) {
    SPRITES.img[key] = frames.map((frame) => frame && requestPose(`cars/${frame.file}`, onReady));
  }
  SPRITES.atlas = atlas;
}

function requestPose(path: string, onReady: () => void): PoseImage {
  const image: PoseImage = new Image();
  const ready = (): void => {
    image._ok = true;
    onReady();
  };
  // Decoded before its first use, so that no racing frame waits for it.
  image.addEventListener('load', () => image.decode().then(ready, ready));
  image.addEventListener('error', () => {
    if (image._retried) {
      image._failed = true;
      return;
    }
    image._retried = true;
    image.src = `assets/${path}`;
  });
  image.src = assetUrl(path);
  return image;
}

/** Whether each picture of a car has arrived or never will. */
export function artSettled(key: string): boolean {
  const images = SPRITES.img[key];
  return images !== undefined && images.every((image) => !image || image._ok || image._failed);
}

/** The row of a pose on which the tyres stand. */
export const contactRow = (frame: CarArtFrame): number => frame.cy ?? frame.ay;
