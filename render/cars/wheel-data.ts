// What is known of the wheels in the cars' pictures.

import { lazyData } from '../data-file.ts';
import { assetUrl, imageSettled, lazyImage, letGo } from '../images.ts';
import type { Point } from '../view.ts';
import { BETWEEN } from './art.ts';

export type Pair = readonly [x: number, y: number];
export type Box = readonly [x: number, y: number, w: number, h: number];

/** One wheel of a pose on the camera's side. Lengths are pixels of the picture. */
export interface Wheel2d {
  /** Hub. */
  c: Pair;
  /** Half the tyre towards the car's front, and half of it upwards. */
  F: Pair;
  Z: Pair;
  /** The axle, into the car; the tread is `W` of it wide. */
  N: Pair;
  W: number;
  /** The way in which steering turns the picture of the wheel. */
  k: 1 | -1;
  /** Rim against tyre. */
  rho: number;
  /** Softly limits a steering angle above and below zero; 1 is no limit. */
  L?: Pair;
  /** Where the wheel's shape lies on the picture, and its box in the image of shapes. */
  o?: Pair;
  m?: Box;
  /** The part of the picture in which a new wheel can show. */
  b?: Box;
  /** The tyre stays as it was painted; only what turns inside it is new. */
  so?: 1;
  /** Where the tyre meets the road, and half the rim's height. */
  chao: readonly [x: number, y: number, size: number];
}

export interface Wheel2dPose {
  r: Wheel2d;
  f: Wheel2d;
}

/** Top left corners of a car's cells in the image of wheel parts. */
export type WheelTexCells = Record<'aro' | 'arob' | 'pinca', Pair> & Partial<Record<'disco' | 'discob' | 'pneu', Pair>>;

export interface Wheel2dTable {
  /** Tread share by which steering reckons. */
  Wp: number;
  /** Radians. */
  steerMax: number;
  /** Pixels of a cell that make the radius of its part, and its side. */
  rt: number;
  ts: number;
  texFile: string;
  furoFile: string;
  /** The same for the poses that come while one drives. */
  furoBetween: string;
  tex: Record<string, WheelTexCells | undefined>;
  carros: Record<string, Record<string, Wheel2dPose | undefined> | undefined>;
}

/** Nine numbers; the third is half the wheel's size, the last two are where it meets the road. */
type WheelContact = readonly number[];

interface WheelContactTable {
  carros: Record<string, Record<string, { r?: WheelContact; f?: WheelContact } | undefined> | undefined>;
}

const contactTable = lazyData<WheelContactTable>('cars/rodas.json');
export const wheelTable = lazyData<Wheel2dTable>('cars/rodas2d.json', contatosRodas2d);

/** The shapes of wheels for the pictures that are loaded by a key. */
const shapesOf = ({ furoFile, furoBetween }: Wheel2dTable, key: string): string => assetUrl(`cars/${key.endsWith(BETWEEN) ? furoBetween : furoFile}`);

/** Asks for all that a race begins with; later calls add nothing. Done when it has come or won't. */
export async function loadWheels(): Promise<void> {
  await Promise.all([contactTable.settled(), wheelTable.settled()]);
  const table = wheelTable();
  if (!table) return;
  const tex = assetUrl(`cars/${table.texFile}`);
  await Promise.all([decoded ? null : imageSettled(tex), imageSettled(shapesOf(table, ''))]);
  const image = !decoded && lazyImage(tex);
  // A bitmap stays decoded: no racing frame has to wait for it.
  if (image) decoded = await createImageBitmap(image).catch(() => null);
  if (decoded) letGo(tex);
}

let decoded: ImageBitmap | null = null;

/** Asks for the shapes that the poses in between need. False when they can't be had now. */
export async function loadShapesBetween(): Promise<boolean> {
  await wheelTable.settled();
  const table = wheelTable();
  const url = table && shapesOf(table, BETWEEN);
  if (url) await imageSettled(url);
  return url !== null && lazyImage(url) !== null;
}

/** Gives up their pictures, which only cars seen from above need; the first of those asks for them again. */
export function forgetWheels(): void {
  const table = wheelTable();
  if (table) for (const key of ['', BETWEEN]) letGo(shapesOf(table, key));
  decoded?.close();
  decoded = null;
}

export interface WheelImages {
  table: Wheel2dTable;
  tex: HTMLImageElement | ImageBitmap;
  /** Shapes of the painted wheels: they darken an arch, or cut the wheel out of the body. */
  furo: HTMLImageElement;
}

/** Table and images for the pictures that are loaded by a key, or null until all are there. */
export function wheelImages(key: string): WheelImages | null {
  const table = wheelTable();
  if (!table) return null;
  const tex = decoded ?? lazyImage(assetUrl(`cars/${table.texFile}`));
  const furo = lazyImage(shapesOf(table, key));
  return tex && furo && { table, tex, furo };
}

/** Finds the lowest point of every tyre. Throws at a table from which no wheel can be painted. */
export function contatosRodas2d({ carros, tex }: Pick<Wheel2dTable, 'carros' | 'tex'>): void {
  if (!carros || !tex) throw new Error('no wheels');
  for (const [key, poses] of Object.entries(carros)) {
    for (const [pose, wheels] of Object.entries(poses ?? {})) {
      for (const wheel of [wheels?.r, wheels?.f]) {
        const { c, F, Z, N } = wheel ?? {};
        if (wheel && c && F && Z && N) wheel.chao = lowestPoint(wheel);
        if (!wheel?.chao?.every(Number.isFinite)) throw new Error(`a wheel of ${key} in pose ${pose} lacks its measures`);
      }
    }
  }
}

const STEPS = 48;

function lowestPoint({ c, F, Z, N, W, rho }: Wheel2d): Wheel2d['chao'] {
  let low: Pair = [c[0], -Infinity];
  for (let k = 0; k < STEPS; k++) {
    const cos = Math.cos((k * 2 * Math.PI) / STEPS);
    const sin = Math.sin((k * 2 * Math.PI) / STEPS);
    const face: Pair = [c[0] + F[0] * cos + Z[0] * sin, c[1] + F[1] * cos + Z[1] * sin];
    const tread: Pair = [face[0] + W * N[0], face[1] + W * N[1]];
    for (const p of [face, tread]) if (p[1] > low[1]) low = p;
  }
  return [low[0], low[1], rho * Math.hypot(F[1], Z[1])];
}

/** Where the rear and the front tyre on the camera's side were measured to stand on the road, or null. */
export function contactsOf(key: string, pose: number): { r: Contact; f: Contact } | null {
  const measured = contactTable()?.carros[key]?.[pose];
  const r = contact(measured?.r);
  const f = contact(measured?.f);
  return r && f && { r, f };
}

export interface Contact extends Point {
  size: number;
}

const contact = (list: WheelContact | undefined): Contact | null =>
  list && list.length >= 9 ? { x: list[7]!, y: list[8]!, size: list[2]! } : null;
