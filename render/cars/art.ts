// The finished pictures of the cars: one store for the page, filled while the game goes on.

import { byCar } from '../../content/cars/cars.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { fetchData } from '../data-file.ts';
import { assetUrl } from '../images.ts';
import { inNextRace } from '../next-race.ts';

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

/** A pose's picture. Draw it only once `_ok` is set; with `_failed` that will not be in this race. */
export type PoseImage = HTMLImageElement & {
  _ok?: boolean;
  _retried?: boolean;
  _failed?: boolean;
  _file?: Blob;
  /** The same, decoded and no larger than a race shows it. */
  _race?: ImageBitmap;
};

export const SPRITE_KEY: Readonly<Record<string, string | undefined>> = byCar((car) => car.art);

export const artKey = (car: Vehicle): string => SPRITE_KEY[car.cfg.id] ?? '';

/** Ending of the keys of sets that are seen from eye level, by the driver of another car. */
const EYE_LEVEL = '_b';
/** A picture may be enlarged by this much before it looks soft. */
const SOFTEST = 1.2;

/** The catalogue: art key → set. */
type Atlas = Record<string, CarArtSet | undefined>;

interface Store {
  atlas: Atlas | null;
  img: Record<string, (PoseImage | null)[] | undefined>;
  tried: boolean;
}

export const SPRITES: Store = { atlas: null, img: {}, tried: false };

/** Asks for the catalogue and the pictures of a race from above, once a page. `detail`: the share of the pictures' size that a race shows. */
export async function loadSprites(detail: number): Promise<void> {
  if (SPRITES.tried) return;
  SPRITES.tried = true;
  const atlas = await fetchData<Atlas>('cars/atlas.json');
  if (!atlas) {
    inNextRace(() => {
      SPRITES.tried = false;
      void loadSprites(detail);
    });
    return;
  }
  for (const key of Object.keys(atlas)) if (!key.endsWith(EYE_LEVEL)) void loadSet(atlas, key, detail);
  SPRITES.atlas = atlas;
}

/** Asks for the pictures from eye level too; done when each has arrived or failed. */
export async function loadEyeLevel(): Promise<void> {
  const atlas = SPRITES.atlas ?? (await fetchData<Atlas>('cars/atlas.json')) ?? {};
  await Promise.all(Object.keys(atlas).map((key) => (key.endsWith(EYE_LEVEL) && !SPRITES.img[key] ? loadSet(atlas, key, 0) : null)));
}

async function loadSet(atlas: Atlas, key: string, detail: number): Promise<void> {
  const poses = atlas[key]!.frames.map((frame) => frame && { frame, image: new Image() as PoseImage });
  SPRITES.img[key] = poses.map((pose) => pose && pose.image);
  await Promise.all(poses.map((pose) => pose && loadPose(pose.image, pose.frame, detail)));
}

async function loadPose(image: PoseImage, frame: CarArtFrame, detail: number): Promise<void> {
  const { file, w, h } = frame;
  const path = `cars/${file}`;
  try {
    await readPose(image, assetUrl(path)).catch(() => {
      image._retried = true;
      return readPose(image, `assets/${path}`);
    });
  } catch {
    image._failed = true;
    inNextRace(() => {
      image._failed = false;
      void loadPose(image, frame, detail);
    });
    return;
  }
  if (detail > 0) {
    const size: ImageBitmapOptions = { resizeWidth: Math.ceil(w * detail), resizeHeight: Math.ceil(h * detail), resizeQuality: 'high' };
    image._race = await createImageBitmap(image._file!, size).catch(() => undefined);
  }
  image._ok = true;
}

/**
 * Browsers decode an element's picture again when a canvas first draws it, in the middle of a frame.
 * From the file itself they make a bitmap in the background.
 */
async function readPose(image: PoseImage, url: string): Promise<void> {
  const reply = await fetch(url);
  if (!reply.ok) throw new Error(`${url}: ${reply.status}`);
  image._file = await reply.blob();
  await new Promise((done, fail) => {
    image.addEventListener('load', done, { once: true });
    image.addEventListener('error', fail, { once: true });
    image.src = URL.createObjectURL(image._file!);
  });
}

/** The smaller of a pose's two pictures that is sharp at a scale. */
export function pictureAt(image: PoseImage, sc: number): PoseImage | ImageBitmap {
  const { _race, naturalWidth } = image;
  return _race && sc * naturalWidth <= SOFTEST * _race.width ? _race : image;
}

/** Whether each picture of a car has arrived or will not in this race. */
export function artSettled(key: string): boolean {
  const images = SPRITES.img[key];
  return images !== undefined && images.every((image) => !image || image._ok || image._failed);
}

/** The row of a pose on which the tyres stand. */
export const contactRow = (frame: CarArtFrame): number => frame.cy ?? frame.ay;
