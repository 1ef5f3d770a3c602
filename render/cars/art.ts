// The finished pictures of the cars: one store for the page, filled while the game goes on.

import { byCar } from '../../content/cars/cars.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { isTouch } from '../../ui/page.ts';
import { fetchData } from '../data-file.ts';
import { assetUrl } from '../images.ts';
import { inNextRace } from '../next-race.ts';
import { frameSize } from '../resolution.ts';
import { cutSheet } from '../sheet.ts';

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
  /** So many poses are enough for a race to begin; those between them come while one drives. */
  first?: number;
  /** Degrees from `FRAME0_YAW`, a pose each; the measured ones count. */
  headReal?: number[];
  headings?: number[];
  /** Picture pixels that the car's length on the diagonal takes. */
  maxW: number;
}

/** A pose's picture: draw `pictureAt` of it, and only once `_ok` is set. With `_failed` that will not be in this race. */
export interface PoseImage {
  /** Of the pictures that are loaded together. */
  readonly key: string;
  /** Pixels of the whole picture. */
  readonly naturalWidth: number;
  readonly naturalHeight: number;
  _ok?: boolean;
  _retried?: boolean;
  _failed?: boolean;
  /** As small as a race from above shows it. */
  _race?: ImageBitmap;
  /** The whole picture, where somebody looks closely. */
  _whole?: HTMLImageElement;
}

export const SPRITE_KEY: Readonly<Record<string, string | undefined>> = byCar((car) => car.art);

export const artKey = (car: Vehicle): string => SPRITE_KEY[car.cfg.id] ?? '';

/** Ending of the keys of sets that are seen from eye level, by the driver of another car. */
export const EYE_LEVEL = '_b';
/** Ending of the keys by which the poses between a car's first ones are loaded. */
export const BETWEEN = '_between';
/** A picture may be enlarged by this much before it looks soft. */
const SOFTEST = 1.2;
/** One file with all poses of a car: pictures in a row, and pixels between them. As art/sheets.py packs it. */
const SHEET = { across: 6, gap: 2 };
/** There are two: the share of the pictures' size, and the lines of a frame up to which the smaller one is sharp. */
const SIZES = { small: 0.3, race: 0.45 };
const SMALL_FRAME = 860;

/** The catalogue: art key → set. */
type Atlas = Record<string, CarArtSet | undefined>;

interface Store {
  atlas: Atlas | null;
  /** For every set of the catalogue, whether its pictures have been asked for or not. */
  img: Record<string, (PoseImage | null)[] | undefined>;
  tried: boolean;
}

export const SPRITES: Store = { atlas: null, img: {}, tried: false };

/** By the key with which they are loaded. */
const poses = new Map<string, { image: PoseImage; frame: CarArtFrame }[]>();

let catalogue: Promise<void> | null = null;
/** Pictures that have been asked for: as small as a race needs them, a size larger for who has enlarged the window, and whole. */
const small = new Map<string, Promise<void>>();
const larger = new Map<string, Promise<void>>();
const whole = new Map<string, Promise<void>>();

/** Asks for the catalogue, once a page. */
export function loadSprites(): Promise<void> {
  return (catalogue ??= readCatalogue());
}

async function readCatalogue(): Promise<void> {
  SPRITES.tried = true;
  const atlas = await fetchData<Atlas>('cars/atlas.json');
  if (!atlas) {
    inNextRace(() => {
      catalogue = null;
      void loadSprites();
    });
    return;
  }
  for (const [set, { frames, first = Infinity }] of Object.entries(atlas as Record<string, CarArtSet>)) {
    SPRITES.img[set] = frames.map((frame, i) => {
      if (!frame) return null;
      const key = i < first ? set : set + BETWEEN;
      const image: PoseImage = { key, naturalWidth: frame.w, naturalHeight: frame.h };
      poses.set(key, [...(poses.get(key) ?? []), { image, frame }]);
      return image;
    });
  }
  SPRITES.atlas = atlas;
}

/** Asks for a car's pictures as a race needs them; done when each has come or won't. */
export async function loadCar(key: string): Promise<void> {
  await loadSprites();
  if (!poses.has(key)) return;
  const [wide, high] = [innerWidth, innerHeight].sort((a, b) => b - a) as [number, number];
  // A camera over the road shows them from eye level only where they are far off.
  const size = key.endsWith(EYE_LEVEL) || frameSize(wide, high, 0).H <= SMALL_FRAME ? 'small' : 'race';
  if (!small.has(key)) small.set(key, readSheet(key, size).catch(() => standIn(key)));
  return small.get(key);
}

/** Whole pictures serve where a sheet can't be had. Nobody needs those in between so much, nor those of far cars. */
async function standIn(key: string): Promise<void> {
  if (key.endsWith(BETWEEN) || key.endsWith(EYE_LEVEL)) inNextRace(() => void small.delete(key));
  else await loadWhole(key);
}

/** The next size for a car whose pictures are too small. */
function enlarge(key: string, { naturalWidth, _race }: PoseImage): void {
  if (key.endsWith(EYE_LEVEL)) void loadWhole(key);
  else if (_race!.width > SIZES.small * naturalWidth + 1) {
    // A phone has no room for them, and hardly shows a car so large.
    if (!isTouch()) void loadWhole(key);
  } else if (!larger.has(key)) {
    larger.set(key, readSheet(key, 'race').catch(() => loadWhole(key)));
  }
}

/** Asks for the pictures from eye level, of all cars, in the way that is given; done when each has arrived or failed. */
export async function loadEyeLevel(load: (key: string) => Promise<void>): Promise<void> {
  await loadSprites();
  await Promise.all(Object.keys(SPRITES.atlas ?? {}).map((key) => (key.endsWith(EYE_LEVEL) ? load(key) : null)));
}

/** The cells are as large as the largest picture. */
async function readSheet(key: string, size: keyof typeof SIZES): Promise<void> {
  const { across, gap } = SHEET;
  const share = SIZES[size];
  const shown = poses.get(key)!;
  const sizes = shown.map(({ frame }) => [Math.ceil(frame.w * share), Math.ceil(frame.h * share)] as const);
  const [w, h] = [0, 1].map((side) => gap + Math.max(...sizes.map((size) => size[side]!))) as [number, number];
  const cells = sizes.map((size, i) => [(i % across) * w, Math.floor(i / across) * h, ...size] as const);
  const pictures = await cutSheet(assetUrl(`cars/${key}_${size}.webp`), cells);
  shown.forEach(({ image }, i) => Object.assign(image, { _race: pictures[i], _ok: true }));
}

/** Asks for whole pictures. A car that already shows small ones changes to them all at once. */
export function loadWhole(key: string): Promise<void> {
  if (!whole.has(key)) whole.set(key, readWhole(key));
  return whole.get(key)!;
}

async function readWhole(key: string): Promise<void> {
  await loadSprites();
  const wanted = poses.get(key) ?? [];
  const shown = wanted.some(({ image }) => image._race);
  const pictures = await Promise.all(
    wanted.map(async ({ image, frame }) => {
      const picture = await readPose(image, `cars/${frame.file}`);
      if (picture && !shown) Object.assign(image, { _whole: picture, _ok: true });
      return picture;
    }),
  );
  if (pictures.includes(null)) {
    inNextRace(() => {
      whole.delete(key);
      small.delete(key);
    });
  } else wanted.forEach(({ image }, i) => Object.assign(image, { _whole: pictures[i], _ok: true }));
}

/** Gives up the whole pictures of all sets but those. They come again when somebody asks for them. */
export function keepWhole(wanted: (key: string) => boolean): void {
  for (const [key, held] of poses) {
    // Without small pictures the whole ones are all that a race from above has.
    if (wanted(key) || !held.every(({ image }) => image._race || key.endsWith(EYE_LEVEL))) continue;
    whole.delete(key);
    for (const { image } of held) if (image._whole) Object.assign(image, { _whole: undefined, _ok: image._race !== undefined });
  }
}

/** Gives up the poses in between, of all cars and in all sizes. */
export function forgetBetween(): void {
  for (const [key, held] of poses) {
    if (!key.endsWith(BETWEEN)) continue;
    for (const asked of [small, larger, whole]) asked.delete(key);
    for (const { image } of held) {
      image._race?.close();
      Object.assign(image, { _race: undefined, _whole: undefined, _ok: false });
    }
  }
}

/** A pose's whole picture, or null when it can't be had now. */
async function readPose(image: PoseImage, path: string): Promise<HTMLImageElement | null> {
  image._failed = false;
  try {
    return await picture(assetUrl(path)).catch(() => {
      image._retried = true;
      return picture(`assets/${path}`);
    });
  } catch {
    image._failed = true;
    return null;
  }
}

async function picture(url: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = url;
  await image.decode();
  return image;
}

/** What to draw of a pose at a scale: no more pixels than it needs. A closer look asks for more. */
export function pictureAt(image: PoseImage, sc: number): ImageBitmap | HTMLImageElement {
  const { key, naturalWidth, _race, _whole } = image;
  if (_race && (sc * naturalWidth <= SOFTEST * _race.width || !_whole)) {
    if (sc * naturalWidth > SOFTEST * _race.width) enlarge(key, image);
    return _race;
  }
  return _whole!;
}

/** Whether each picture that a race begins with has arrived, or will not in this race. */
export const artSettled = (key: string): boolean => poses.get(key)?.every(({ image }) => image._ok || image._failed) === true;

/** The row of a pose on which the tyres stand. */
export const contactRow = (frame: CarArtFrame): number => frame.cy ?? frame.ay;
