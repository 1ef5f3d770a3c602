// The pictures that a car is shown by: a photo every 45 degrees, and a sheet of small ones for the way between them.
// All have one scale. A car with photos of one side has them mirrored for the other.
import { assetUrl } from '../../../render/images.ts';
import turntable from '../../../content/cars/turntable.json';

/** Photos around the car from the front on, every 45 degrees; then what is mirrored where there is none. */
const AROUND = ['frente', 'hero', 'lado', 'tras34', 'tras', 'tras34b', 'ladob', 'frente34'] as const;
type View = (typeof AROUND)[number];
const OTHER_SIDE: Partial<Record<View, View>> = { tras34b: 'tras34', ladob: 'lado' };

/** As the pictures were taken: see `art/garage/turntable.py`. */
interface Places {
  /** Of the car, in widths of the front photo. */
  length: number;
  /** By view: degrees by which it turns the car, how far it reaches below the car's middle, and its width, both in widths of the front photo. */
  photos: Partial<Record<View, number[]>>;
  /** Pixels: a picture, what lies below the car's middle, the width that the front photo would have. */
  sheet?: { w: number; h: number; low: number; unit: number };
}

export interface Photo {
  url: string;
  /** Width against that of the front photo. */
  wide: number;
  mirrored: boolean;
  /** Degrees from the front: at 90 the nose points to the left. */
  heading: number;
  foot: number;
}

export interface PhotoSheet {
  length: number;
  /** Every 45 degrees from the front. */
  photos: Photo[];
  between: (NonNullable<Places['sheet']> & { url: string }) | null;
}

/** Pictures from one photo to the next, the photo itself among them; and how many stand in a row of the sheet. */
const STEPS = 6;
const COLUMNS = 8;

export const frontOf = (driver: string): string => assetUrl(`cars/frente-${driver}.webp`);

/** Null for a car that nobody has taken photos of. */
export function photosOf(driver: string): PhotoSheet | null {
  const taken = (turntable as unknown as Record<string, Places | undefined>)[driver];
  if (!taken) return null;
  const photos = AROUND.map((view): Photo => {
    const mirrored = !taken.photos[view];
    const shown = mirrored ? OTHER_SIDE[view]! : view;
    const [heading, foot, wide] = taken.photos[shown] as [number, number, number];
    return {
      url: view === 'frente' ? frontOf(driver) : assetUrl(`cars/${driver}-${shown}.webp`),
      wide,
      mirrored,
      heading: mirrored ? 360 - heading : heading,
      foot,
    };
  });
  return { length: taken.length, photos, between: taken.sheet ? { ...taken.sheet, url: assetUrl(`cars/giro-${driver}.webp`) } : null };
}

/** The photo of the eight that is nearest to an angle; of two that are as near the first one. */
export const nearest = ({ photos }: PhotoSheet, angle: number): Photo => photos[Math.ceil(angle / 45 - 0.5) % photos.length]!;

/** Where on the way around the car an angle lies: a photo, or a cell of the sheet and how the car stands in it. */
export function onTheWay({ photos }: PhotoSheet, angle: number): { photo: Photo } | { column: number; row: number; heading: number } {
  const step = Math.round((angle / 45) * STEPS) % (photos.length * STEPS);
  const [at, past] = [Math.floor(step / STEPS), step % STEPS];
  const photo = photos[at]!;
  if (past === 0) return { photo };
  const cell = at * (STEPS - 1) + past - 1;
  const next = photos[at + 1]?.heading ?? 360;
  return { column: cell % COLUMNS, row: Math.floor(cell / COLUMNS), heading: photo.heading + ((next - photo.heading) * past) / STEPS };
}
