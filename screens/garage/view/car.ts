// The car on its turntable, as the camera sees it.
import { spriteFor } from '../../../render/cars/pose.ts';
import { SPRITE_KEY } from '../../../render/cars/art.ts';
import { drawShowroom } from '../../../render/cars/showroom.ts';
import { imageAt, lazyImage } from '../../../render/images.ts';
import { pixelsOf } from '../../../render/pixels.ts';
import { colours } from '../../drivers/identity.ts';
import { relative, type Camera } from './camera.ts';
import type { GarageContext } from './context.ts';
import { frontOf, nearest, onTheWay, type PhotoSheet } from './photos.ts';
import type { GarageViewState } from './state.ts';

/** The workshop's picture, and the middle of the turntable in it. */
const ROOM = { w: 2560, h: 1441 };
const CIRC = { x: 0.4, y: 0.624 };
/** Which part of its height stays when it does not fit. Stands in the style sheet too. */
const ANCHOR = 0.6;
/** Of what is free beside the car's middle. */
const ROOM_TO_TURN = 0.94;
/** The pictures look down on the car at 13 degrees. */
const [DOWN, UP] = [Math.sin((13 * Math.PI) / 180), Math.cos((13 * Math.PI) / 180)];
/** Width of the front photo as a share of the surface; and of one that stands for a car without others. */
const FRONT = 0.18;
const FRONT_BASE = 0.3;

export interface Stage {
  canvas: HTMLCanvasElement;
  /** What clips it. */
  palco: HTMLElement;
  room: HTMLElement;
}

/** How a car stands on the surface, in page pixels: its middle on the ground, its length, and degrees from the front. */
export interface Standing {
  x: number;
  y: number;
  length: number;
  heading: number;
}

/** Null when nothing new could be drawn: the last picture then stays. */
export function desenhar(stage: Stage, { ctx, camera, sheet, frontal }: GarageViewState): Standing | null {
  if (sheet) return drawAround(stage, ctx.driver.id, sheet, camera);
  const front = frontal ? lazyImage(frontOf(ctx.driver.id)) : null;
  if (front) {
    const { g, place } = prepare(stage);
    const width = stage.canvas.offsetWidth * FRONT_BASE * camera.zoom;
    drawPicture(g, front, { ...place, width, foot: 0 });
  } else {
    drawPose(stage.canvas, ctx, camera);
  }
  return null;
}

/** A photo where there is one, and on the way between two of them a small picture. Without those the nearest photo serves. */
function drawAround(stage: Stage, driver: string, sheet: PhotoSheet, { yaw, zoom }: Camera): Standing | null {
  const angle = relative(yaw);
  const between = sheet.between && imageAt(sheet.between.url);
  const way = between ? onTheWay(sheet, angle) : { photo: nearest(sheet, angle) };
  const image = 'photo' in way ? lazyImage(way.photo.url) : between;
  if (!image) return null;

  const { g, place, free } = prepare(stage);
  const widest = Math.max(...sheet.photos.map(({ wide }) => wide));
  // The car may not leave the stage from any side.
  const unit = Math.min(stage.canvas.offsetWidth * FRONT * zoom, (2 * ROOM_TO_TURN * free) / widest);
  const heading = 'photo' in way ? way.photo.heading : way.heading;
  const standing = { ...place, length: unit * sheet.length, heading };
  onFloor(g, standing, [0.86, 0.62], [colours(driver)['--cg']!, 'transparent']);
  onFloor(g, standing, [0.6, 0.33], ['rgba(0, 0, 0, 0.9)', 'rgba(0, 0, 0, 0.66)', 'transparent']);
  if ('photo' in way) {
    const { wide, foot, mirrored } = way.photo;
    drawPicture(g, image, { ...place, width: unit * wide, foot: unit * foot, mirrored });
  } else {
    const { w, h, low, unit: own } = sheet.between!;
    const scale = unit / own;
    g.drawImage(image, way.column * w, way.row * h, w, h, place.x - (w * scale) / 2, place.y - (h - low) * scale, w * scale, h * scale);
  }
  return standing;
}

/** A clean surface at the screen's own resolution, the turntable's middle on it, and what is free beside that. */
function prepare({ canvas, palco, room }: Stage): { g: CanvasRenderingContext2D; place: { x: number; y: number }; free: number } {
  const [w, h] = [canvas.offsetWidth || 600, canvas.offsetHeight || 400];
  const density = Math.min(3, Math.max(devicePixelRatio, devicePixelRatio * (globalThis.ZNK_UIK ?? 1)));
  const [across, down] = [Math.round(w * density), Math.round(h * density)];
  if (canvas.width !== across) canvas.width = across;
  if (canvas.height !== down) canvas.height = down;
  canvas.style.transform = '';
  const g = canvas.getContext('2d')!;
  g.setTransform(across / w, 0, 0, down / h, 0, 0);
  g.clearRect(0, 0, w, h);
  g.imageSmoothingQuality = 'high';

  const circle = centroCirculo(room, palco);
  const place = circle ? { x: circle.x - palco.offsetLeft - canvas.offsetLeft, y: circle.y - palco.offsetTop - canvas.offsetTop } : { x: w / 2, y: 0.6 * h };
  const inside = place.x + canvas.offsetLeft;
  return { g, place, free: Math.max(0, Math.min(inside, palco.offsetWidth - inside)) };
}

interface Placed {
  x: number;
  y: number;
  width: number;
  /** How far it reaches below that place. */
  foot: number;
  mirrored?: boolean;
}

function drawPicture(g: CanvasRenderingContext2D, image: HTMLImageElement, { x, y, width, foot, mirrored = false }: Placed): void {
  const height = (width * image.naturalHeight) / image.naturalWidth;
  g.save();
  g.translate(x, y + foot - height);
  if (mirrored) g.scale(-1, 1);
  g.drawImage(image, -width / 2, 0, width, height);
  g.restore();
}

/** Light or shade that lies around the car, as long and wide as told in car lengths; colours from the inside out. */
function onFloor(g: CanvasRenderingContext2D, standing: Standing, [ahead, aside]: [number, number], tints: string[]): void {
  const { x, y } = standing;
  const [along, across] = [onCar(standing, ahead, 0), onCar(standing, 0, aside)];
  g.save();
  g.transform(along.x - x, along.y - y, across.x - x, across.y - y, x, y);
  const fade = g.createRadialGradient(0, 0, 0.3, 0, 0, 1);
  tints.forEach((tint, i) => fade.addColorStop(i / (tints.length - 1), tint));
  g.fillStyle = fade;
  g.fillRect(-1, -1, 2, 2);
  g.restore();
}

/** A place on the car: ahead of its middle, to its left, above the ground, all in car lengths. */
export function onCar({ x, y, length, heading }: Standing, ahead: number, left: number, above = 0): { x: number; y: number } {
  const [sin, cos] = [Math.sin((heading * Math.PI) / 180), Math.cos((heading * Math.PI) / 180)];
  return { x: x + length * (left * cos - ahead * sin), y: y + length * ((ahead * cos + left * sin) * DOWN - above * UP) };
}

/** The middle of the turntable in the view, and where the picture begins so that this is the stage's middle. Null while nothing is laid out. */
export function centroCirculo(room: HTMLElement, palco: HTMLElement): { x: number; y: number; left: number } | null {
  const [w, h] = [room.offsetWidth, room.offsetHeight];
  if (!w || !h) return null;
  const s = Math.max(w / ROOM.w, h / ROOM.h);
  const left = Math.min(0, palco.offsetLeft + palco.offsetWidth / 2 - CIRC.x * s * ROOM.w);
  return { x: left + CIRC.x * s * ROOM.w, y: (h - s * ROOM.h) * ANCHOR + CIRC.y * s * ROOM.h, left };
}

let measured = '';
let medDx = 0;

/** From the pictures of a race. They are cut to the car, not to its middle: what is drawn is moved there. */
function drawPose(canvas: HTMLCanvasElement, { base, driver }: GarageContext, { yaw, zoom, pan }: Camera): void {
  drawShowroom(canvas, base, driver.look, yaw, { fit: true, k: globalThis.ZNK_UIK ?? 1, semPalco: true, nitidez: 0.62, carro: 0.31 * zoom, base: 0.64 });
  const key = [base.id, spriteFor(SPRITE_KEY[base.id] ?? '', yaw)?.head ?? Math.round(20 * yaw), zoom.toFixed(2), canvas.width].join();
  if (key !== measured) {
    measured = key;
    medDx = offCentre(canvas);
  }
  canvas.style.transform = `translate(${100 * (pan[0] + medDx)}%, ${100 * pan[1]}%)`;
}

/** By which share of its width the drawn car is too far to the left. */
function offCentre(canvas: HTMLCanvasElement): number {
  const { width, height } = canvas;
  const data = pixelsOf(canvas.getContext('2d')!, width, height)?.data;
  if (!data) return 0;
  let [left, right] = [width, -1];
  for (let y = 0; y < height; y += 4) {
    for (let x = 0; x < width; x += 2) {
      if (data[4 * (y * width + x) + 3]! <= 60) continue;
      left = Math.min(left, x);
      right = Math.max(right, x);
    }
  }
  return right < 0 ? 0 : (width / 2 - (left + right) / 2) / width;
}

/** Degrees from the camera's angle to where a car without photos stands whole. */
export function restOfPoses(car: string, yaw: number): number {
  const pose = spriteFor(SPRITE_KEY[car] ?? '', yaw);
  if (!pose) return 0;
  const off = (((pose.frameYaw - yaw) * 180) / Math.PI) % 360;
  return off > 180 ? off - 360 : off < -180 ? off + 360 : off;
}
