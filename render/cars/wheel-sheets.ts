// The bodywork around each wheel with the painted wheels cut out, to be laid over the turning ones.

import { baked, type Picture } from '../baked.ts';
import { inNextRace } from '../next-race.ts';
import { withState, type Context } from '../view.ts';
import { artSettled, SPRITES, type PoseImage } from './art.ts';
import { wheelImages, type Box, type Wheel2dPose, type WheelImages } from './wheel-data.ts';

/** Pixels: a sheet's largest width, and the gap between its pieces. */
const WIDTH = 1024;
const GAP = 2;

interface Piece {
  pose: number;
  /** The piece in the pose's picture, and its corner in the sheet. */
  b: Box;
  x: number;
  y: number;
}

interface WheelSheet {
  poses: number;
  /** Lays the pieces of a pose over its picture. */
  draw(g: Context, pose: number): void;
}

/** One sheet a car; false for a car that can have none. */
const folhas = new Map<string, WheelSheet | false>();
/** Sheets take much memory while they are made, so one car waits for the other. */
let busy = false;

/** The pieces for all poses of a car. Null means not yet: its pictures are still on their way, or being cut. */
export function r2dFolha(key: string): WheelSheet | false | null {
  const decided = folhas.get(key);
  if (decided !== undefined) return decided;
  const images = wheelImages();
  if (busy || !images || !artSettled(key)) return null;
  busy = true;
  void makeSheet(key, images)
    .catch(() => false as const)
    .then((sheet) => {
      folhas.set(key, sheet);
      busy = false;
      if (SPRITES.img[key]?.some((image) => image?._failed)) inNextRace(() => void folhas.delete(key));
    });
  return null;
}

async function makeSheet(key: string, { table }: WheelImages): Promise<WheelSheet | false> {
  const measured = table.carros[key] ?? {};
  const images = SPRITES.img[key]!;
  const poses = Object.keys(measured).map(Number).filter((pose) => images[pose]?._ok);
  const pieces = pack(
    poses.flatMap((pose) => {
      const { r, f } = measured[pose]!;
      return [r.b, f.b].flatMap((b) => (b ? [{ pose, b }] : []));
    }),
  );
  if (pieces.length === 0) return false;
  const width = Math.max(...pieces.map(({ x, b }) => x + b[2]));
  const height = Math.max(...pieces.map(({ y, b }) => y + b[3]));
  // No larger than the pictures that it lies on.
  const { _whole, _race, naturalWidth } = images[poses[0]!]!;
  const k = _whole ? 1 : _race!.width / naturalWidth;
  const picture = (): Picture =>
    baked(`wheels ${key}`, Math.ceil(width * k), Math.ceil(height * k), (g) => {
      g.scale(k, k);
      // Whoever draws a sheet has it; between races from above it may be let go.
      const { furo } = wheelImages()!;
      for (const piece of pieces) cutPiece(g, piece, images[piece.pose]!, measured[piece.pose]!, furo);
    }, pieces);
  picture();
  const draw = (g: Context, pose: number): void => {
    for (const { pose: of, b, x, y } of pieces) if (of === pose) g.drawImage(picture(), x * k, y * k, b[2] * k, b[3] * k, ...b);
  };
  return { poses: poses.length, draw };
}

/** Shelves of pieces, the tallest first. */
function pack(boxes: readonly Pick<Piece, 'pose' | 'b'>[]): Piece[] {
  let x = 0;
  let y = 0;
  let shelf = 0;
  return [...boxes]
    .sort((a, b) => b.b[3] - a.b[3])
    .map(({ pose, b }) => {
      if (x + b[2] > WIDTH) {
        x = 0;
        y += shelf + GAP;
        shelf = 0;
      }
      const piece = { pose, b, x, y };
      shelf = Math.max(shelf, b[3]);
      x += b[2] + GAP;
      return piece;
    });
}

/** Copies a part of the picture and takes both painted wheels out of it. */
function cutPiece(g: Context, { b, x, y }: Piece, image: PoseImage, { r, f }: Wheel2dPose, furo: HTMLImageElement): void {
  withState(g, () => {
    g.beginPath();
    g.rect(x, y, b[2], b[3]);
    g.clip();
    g.translate(x - b[0], y - b[1]);
    g.drawImage(image._whole ?? image._race!, 0, 0, image.naturalWidth, image.naturalHeight);
    g.globalCompositeOperation = 'destination-out';
    for (const { m, o } of [r, f]) if (m && o) g.drawImage(furo, ...m, ...o, m[2], m[3]);
  });
}
