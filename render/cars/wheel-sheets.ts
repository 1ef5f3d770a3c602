// The bodywork around each wheel with the painted wheels cut out, to be laid over the turning ones.

import { baked, type Picture } from '../baked.ts';
import { whenIdle } from '../idle.ts';
import { withState, type Context } from '../view.ts';
import { artSettled, SPRITES, type PoseImage } from './art.ts';
import type { PoseSprite } from './pose.ts';
import { wheelImages, type Box, type Wheel2dPose } from './wheel-data.ts';

/** Pixels: a sheet's largest width, and the gap between its pieces. */
const WIDTH = 1024;
const GAP = 2;
/** Idle milliseconds that a whole car needs. */
const SHEET_COST = 20;

interface Piece {
  pose: number;
  /** The piece in the pose's picture, and its corner in the sheet. */
  b: Box;
  x: number;
  y: number;
}

export interface WheelSheet {
  pieces: readonly Piece[];
  /** Lays the pieces of a pose over its picture. */
  draw(g: Context, pose: number): void;
}

/** One sheet a car; false for a car that cannot have one. */
const folhas = new Map<string, WheelSheet | false>();
/** Cars that wait for theirs. */
const pedidas = new Set<string>();
/** Pieces of single poses, for cars that still wait. */
const single = new Map<string, WheelSheet | null>();

/** The pieces for a pose: from the car's sheet, or made now while there is none. */
export function bodyPieces(key: string, { idx }: PoseSprite): WheelSheet | null {
  const sheet = r2dFolhaPronta(key);
  if (sheet) return sheet;
  const name = `${key}:${idx}`;
  if (!single.has(name)) single.set(name, makeSheet(name, key, [idx]));
  return single.get(name)!;
}

/** The car's sheet if that is decided; else null, and it is made when the page has time. */
export function r2dFolhaPronta(key: string): WheelSheet | false | null {
  const decided = folhas.get(key);
  if (decided === undefined && !pedidas.has(key) && artSettled(key)) {
    pedidas.add(key);
    whenIdle(SHEET_COST, () => {
      r2dFolha(key);
      return false;
    });
  }
  return decided ?? null;
}

/** Makes the car's sheet now. Null means that something is still loading: ask again. */
export function r2dFolha(key: string): WheelSheet | false | null {
  const decided = folhas.get(key);
  if (decided !== undefined) return decided;
  const table = wheelImages()?.table;
  if (!table || !artSettled(key)) return null;
  let sheet: WheelSheet | false;
  try {
    const poses = Object.keys(table.carros[key] ?? {}).map(Number);
    sheet = makeSheet(key, key, poses.filter((pose) => SPRITES.img[key]?.[pose]?._ok)) ?? false;
  } catch {
    sheet = false;
  }
  folhas.set(key, sheet);
  if (sheet) for (const name of single.keys()) if (name.startsWith(`${key}:`)) single.delete(name);
  return sheet;
}

/** Poses of a car whose wheels can turn at once. */
export function posesReady(key: string): number {
  const sheet = folhas.get(key);
  const sheets = sheet ? [sheet] : [...single].filter(([name]) => name.startsWith(`${key}:`)).map(([, of]) => of);
  return new Set(sheets.flatMap((of) => of?.pieces.map((piece) => piece.pose) ?? [])).size;
}

function makeSheet(name: string, key: string, poses: readonly number[]): WheelSheet | null {
  const images = wheelImages();
  const table = images?.table.carros[key];
  if (!table) return null;
  const boxes = poses.flatMap((pose) => {
    const { r, f } = table[pose]!;
    return [r.b, f.b].flatMap((b) => (b ? [{ pose, b }] : []));
  });
  const pieces = pack(boxes);
  if (pieces.length === 0) return null;
  const width = Math.max(...pieces.map(({ x, b }) => x + b[2]));
  const height = Math.max(...pieces.map(({ y, b }) => y + b[3]));
  const paint = (g: Context): void => {
    for (const piece of pieces) cutPiece(g, piece, SPRITES.img[key]![piece.pose]!, table[piece.pose]!, images.furo);
  };
  const picture = (): Picture => baked(`wheels ${name}`, width, height, paint);
  picture();
  const draw = (g: Context, pose: number): void => {
    for (const { pose: of, b, x, y } of pieces) if (of === pose) g.drawImage(picture(), x, y, b[2], b[3], ...b);
  };
  return { pieces, draw };
}

/** Shelves of pieces, the tallest first. */
export function pack(boxes: readonly Pick<Piece, 'pose' | 'b'>[]): Piece[] {
  let x = 0;
  let y = 0;
  let shelf = 0;
  return boxes
    .toSorted((a, b) => b.b[3] - a.b[3])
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
    g.drawImage(image, 0, 0);
    g.globalCompositeOperation = 'destination-out';
    for (const { m, o } of [r, f]) if (m && o) g.drawImage(furo, ...m, ...o, m[2], m[3]);
  });
}
