// Photographs the ad boards of a circuit from a driver's seat. Load it into a page of the site that shows nothing else.

import '../shell/modules.ts';
import { fetchAllDrawn } from '../content/circuits/drawn.ts';
import { wrapAngle } from '../maths/numbers.ts';
import { surface } from '../render/baked.ts';
import { Renderer } from '../render/renderer.ts';
import type { Context } from '../render/view.ts';
import { heights, stance } from '../render/views/eye/beside-road/boards.ts';
import { cam } from '../render/views/eye/camera.ts';
import { paintEye } from '../render/views/eye/frame.ts';
import type { ViewMode } from '../render/views/modes.ts';
import { isComing, visao } from '../render/views/views.ts';
import type { AdBoard } from '../scenery/boards/place.ts';
import { ends } from '../scenery/boards/plan.ts';
import type { Cenario } from '../scenery/scenery.ts';
import { fetchLayer } from '../scenery/warm-up.ts';
import type { Track } from '../sim/track.ts';
import { demoRace } from './demo-race.ts';

/** The corners of a board's face in its photo, from the lower left one on. */
export interface BoardPhoto {
  w: number;
  h: number;
  q: [Corner, Corner, Corner, Corner];
}
type Corner = [x: number, y: number];

/** Where the camera stands, and how far round the lap that is. */
interface Pose {
  x: number;
  z: number;
  yaw: number;
  s: number;
  /** The side away from the board: 1 left, -1 right. */
  away: number;
}

interface Shot extends Pose {
  q: BoardPhoto['q'];
  /** How good the picture will be if nothing stands before the board. */
  worth: number;
}

/** Pixels of a photo; it is painted larger, and quick trials smaller. */
const SIZE = { w: 1024, h: 576 };
const FINE = 2;
const TRIAL = 0.5;
/** A driver's eyes, upright: a board's sides stay upright, too. */
const SEAT: ViewMode = { id: 'photo', nome: '', atras: 0, alt: 1.9, incl: 0, fov: 62, k: 1, cy: 0.54 };
const F = SIZE.w / 2 / Math.tan((SEAT.fov * Math.PI) / 360);

/** Places to try: metres before the board, shares of the road to its left or right, and where in the picture the board lies, from its middle to the edge. */
const BEFORE = [4, 7, 10, 14, 18, 23, 29, 36, 44, 54, 66];
const LANES = [-0.55, 0, 0.55];
const ASIDE = [0, 0.2, 0.38, 0.52];
/** Metres ahead of the camera where rivals drive, and their shares of the road on the side away from the board. */
const RIVALS = [[15, 0.1], [25, 0.55], [41, 0.2]] as const;
/** Pixels that a board keeps to the picture's edge. */
const EDGE = 36;
/** Share of the picture that a board should fill, and how much narrower than it is it may look. */
const LARGE = 0.075;
const SQUEEZED = 0.7;
/** Radians that a driver turns the head before the picture suffers. */
const GLANCE = 0.3;
/** Share of a board that may be hidden, and how many places are tried. */
const HIDDEN = 0.035;
const TRIALS = 130;
/** Painted on the board where the picture only has to tell what is seen of it. */
const MARK = '#FF00FF';
const BLANK = '#F4F4F1';

let renderer: Renderer;

async function prepare(): Promise<void> {
  // These pictures take the time that they need: they get all that a graphics card would show.
  const { getParameter } = WebGLRenderingContext.prototype;
  WebGLRenderingContext.prototype.getParameter = function (name: number) {
    const value: unknown = getParameter.call(this, name);
    return typeof value === 'string' ? 'patience' : value;
  };
  const canvas = document.createElement('canvas');
  document.body.append(canvas);
  renderer = new Renderer(canvas);
  renderer.carregarArte();
  await Promise.all([fetchAllDrawn(), fetchLayer(), document.fonts.load("700 20px 'Chakra Petch'")]);
  visao.escolher('teto');
  while (isComing()) await pause(20);
}
export const ready = prepare();

const pause = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms));

/** Photographs the boards of a track; `large` is the same picture with all that was painted. */
export async function photograph(id: string): Promise<{ index: number; url: string; large: string; photo: BoardPhoto; seen: number }[]> {
  const { race, hero, track, def } = demoRace({ track: id, field: 4 });
  renderer.setTrack(track, def.palette);
  const rivals = race.cars.filter((car) => car !== hero);
  for (const car of rivals) car.name = '';
  race.pickups.length = 0;
  const cena = renderer.cena as unknown as Cenario;
  const boards = cena.anuncios.map((board) => ({ ...board, flat: true }));
  Object.assign(cena, { anuncios: boards });
  let sold: AdBoard;
  let face = '';
  const { pintaFace } = cena;
  cena.pintaFace = function (g, board, ...rest) {
    if (board !== sold) return pintaFace.call(cena, g, board, ...rest);
    g.fillStyle = face;
    g.fillRect(0, 0, g.canvas.width, g.canvas.height);
  };

  const paint = ({ away, ...pose }: Pose, scale: number): Context => {
    const { canvas, ctx } = renderer;
    Object.assign(canvas, { width: SIZE.w * scale, height: SIZE.h * scale });
    Object.assign(renderer, { W: canvas.width, H: canvas.height, quality: 1, particles: [], time: 1 });
    Object.assign(hero, pose, { vx: 0, vz: 0, speed: 0, y: 0 });
    for (const [k, [ahead, lane]] of RIVALS.entries()) {
      const { x, z, tan } = track.pointAt(pose.s + ahead, away * lane * track.asfalto);
      Object.assign(rivals[k]!, { x, z, yaw: Math.atan2(tan.x, tan.z), speed: 60, vx: 60 * tan.x, vz: 60 * tan.z });
    }
    cam.pronto = false;
    const { now } = performance;
    performance.now = () => 0;
    paintEye(renderer, race, hero, 0, SEAT);
    performance.now = now;
    return ctx;
  };
  /** Paints the board anew, on a face of its own. */
  const show = (index: number, color: string): void => {
    face = color;
    sold = boards[index] = { ...boards[index]! };
  };

  // Everything that this place shows is asked for, and arrives.
  for (let k = 0; k < 12; k++) {
    const s = (k / 12) * track.length;
    const { x, z, tan } = track.pointAt(s);
    paint({ x, z, yaw: Math.atan2(tan.x, tan.z), s, away: 1 }, TRIAL);
    await pause(k < 11 ? 50 : 2500);
  }

  const photos = [];
  for (const index of boards.keys()) {
    const board = boards[index]!;
    show(index, MARK);
    let best: { shot: Shot; seen: number } | null = null;
    for (const shot of shotsOf(track, board).slice(0, TRIALS)) {
      const seen = shareSeen(paint(shot, TRIAL), shot.q);
      if (!best || seen ** 3 * shot.worth > best.seen ** 3 * best.shot.worth) best = { shot, seen };
      if (seen >= 1 - HIDDEN) break;
    }
    if (!best) throw new Error(`no place shows board ${index} of ${id}`);
    show(index, BLANK);
    paint(best.shot, FINE);
    const small = surface(SIZE.w, SIZE.h).getContext('2d')!;
    small.imageSmoothingQuality = 'high';
    small.drawImage(renderer.canvas, 0, 0, SIZE.w, SIZE.h);
    const q = best.shot.q.map((p) => p.map((v) => Math.round(v * 10) / 10)) as BoardPhoto['q'];
    photos.push({ index, url: small.canvas.toDataURL('image/png'), large: renderer.canvas.toDataURL('image/webp', 0.8), photo: { ...SIZE, q }, seen: best.seen });
  }
  return photos;
}

/** Places from which a board can be photographed, the best first. */
function shotsOf(track: Track, board: AdBoard): Shot[] {
  const { s, u } = track.project(board.cx, board.cz);
  const left = Math.sign(u);
  return BEFORE.flatMap((before) => LANES.flatMap((lane) => ASIDE.map((aside) => {
    const { x, z, tan } = track.pointAt(s - before, lane * track.asfalto);
    const yaw = Math.atan2(board.cx - x, board.cz - z) + left * Math.atan((aside * SIZE.w) / 2 / F);
    return seenFrom({ x, z, yaw, s: s - before, away: -left }, board, wrapAngle(yaw - Math.atan2(tan.x, tan.z)));
  }))).filter((shot) => shot !== null).sort((a, b) => b.worth - a.worth);
}

/** Null where part of the board lies outside the picture. */
function seenFrom(pose: Pose, board: AdBoard, turned: number): Shot | null {
  const [low, high] = heights(board);
  const [sin, cos] = [Math.sin(pose.yaw), Math.cos(pose.yaw)];
  const sides = ends({ ...board, ...stance(board) }).map(({ x, z }) => {
    const [dx, dz] = [x - pose.x, z - pose.z];
    const depth = dx * sin + dz * cos;
    const at = (y: number): Corner => [SIZE.w / 2 + (F * (dx * cos - dz * sin)) / depth, SIZE.h * SEAT.cy! - (F * (y - SEAT.alt)) / depth];
    return { depth, low: at(low), high: at(high) };
  });
  if (sides.some(({ depth }) => depth < 3)) return null;
  const [a, b] = sides.sort((one, other) => one.low[0] - other.low[0]) as [(typeof sides)[0], (typeof sides)[0]];
  const q: BoardPhoto['q'] = [a.low, b.low, b.high, a.high];
  if (q.some(([x, y]) => x < EDGE || x > SIZE.w - EDGE || y < EDGE || y > SIZE.h - EDGE)) return null;
  const wide = b.low[0] - a.low[0];
  const tall = (a.low[1] - a.high[1] + b.low[1] - b.high[1]) / 2;
  const large = Math.min(1, Math.sqrt((wide * tall) / (SIZE.w * SIZE.h * LARGE)));
  const broad = Math.min(1, (wide / tall / (board.w / (board.y1 - board.y0))) / SQUEEZED);
  return { ...pose, q, worth: large * broad * (1 - 0.9 * Math.max(0, Math.abs(turned) - GLANCE)) };
}

/** How much of the marked board shows in a trial. */
function shareSeen(g: Context, q: BoardPhoto['q']): number {
  const [[x0, low0], [x1, low1], [, high1], [, high0]] = q.map((p) => p.map((v) => v * TRIAL)) as BoardPhoto['q'];
  const [left, top] = [Math.floor(x0), Math.floor(Math.min(high0, high1))];
  const { data, width, height } = g.getImageData(left, top, Math.ceil(x1) - left, Math.ceil(Math.max(low0, low1)) - top);
  let [all, seen] = [0, 0];
  for (let x = 1; x < width - 1; x++) {
    const t = (left + x + 0.5 - x0) / (x1 - x0);
    const [from, to] = [high0 + (high1 - high0) * t - top + 1, low0 + (low1 - low0) * t - top - 1];
    for (let y = Math.ceil(from); y < Math.min(to, height); y++) {
      const at = 4 * (y * width + x);
      all += 1;
      if (data[at]! > 170 && data[at + 1]! < 110 && data[at + 2]! > 170) seen += 1;
    }
  }
  return all === 0 ? 0 : seen / all;
}
