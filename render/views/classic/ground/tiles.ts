// The ground as a picture: painted once in square tiles, then only copied under the moving camera.

import type { TrackPalette } from '../../../../content/tracks.ts';
import type { Track } from '../../../../sim/track.ts';
import { surface, type Picture } from '../../../baked.ts';
import { isTouch } from '../../../../ui/page.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, type Context, type Point } from '../../../view.ts';
import { drawChaoBrilho } from './ground-glow.ts';
import type { GroundView } from './ground-view.ts';
import { CHAO_PAD, CHAO_TP, giveUp, paintLayers, TileWork, type TileScale } from './paint-tile.ts';
import { originOf, ShownGround, type Framing, type Origin } from './shown.ts';
import { drawSky } from './sky.ts';
import { drawZones } from './zones.ts';

/** A copy takes one pixel more than the tile, which covers the seams at every zoom. */
const COPIED = CHAO_TP + 1;
/** Scale on the slowest machines. */
const LOW_SCALE = 0.7;
/** Frames of the present motion that tiles are painted ahead of, and the motion that is a jump instead. */
const AHEAD = 36;
const JUMP = 40;
/** Pixels in a frame from which the camera is fast. */
const RUSH = 4;
/** Tiles kept beyond those in view; more while the camera flies to the grid. */
const RESERVE = { racing: 14, flying: 28 };

interface GroundTile {
  picture: Picture;
  /** Something on it looks different now. */
  old?: boolean;
  /** Stamp of the last frame that needed it. */
  uso: number;
}

interface GroundTileCache extends TileScale {
  track: Track;
  pal: TrackPalette | null;
  /** By column and row. */
  t: Map<string, GroundTile>;
  uso: number;
  max: number;
  /** The tile that is being painted ahead. */
  work: TileWork | null;
  /** Column, row and stamp of the tile that waits for a frame left undrawn. */
  prox: readonly [number, number, number] | null;
  /** Where the plane's origin lay on the screen in the frame before. */
  before: Origin | null;
  /** Null where a graphics card copies tiles at no cost. */
  shown: ShownGround | null;
}

/** The renderer as the tiles use it. */
export interface TileView extends GroundView, Framing {
  readonly ppmBase: number;
  readonly cap30: boolean;
  /** Seconds until the green light. */
  readonly countdown: number;
  ppm: number;
  _chao: GroundTileCache | null;
}

interface Range {
  i0: number;
  i1: number;
  j0: number;
  j1: number;
}

/** Draws the ground of a frame from its tiles, or paints it live under a sky. */
export function drawGround(view: TileView, g: Context): void {
  if (drawChao(view, g)) return;
  if (view.pal) drawSky(view, g, view.W, view.H, view.pal);
  paintLayers(view, g);
}

/** Paints the tiles in view before a frame shows them, a layer at each step. It pushes none out. */
export function* paintSeen(view: TileView): Generator<void> {
  const cache = cacheFor(view);
  if (!cache) return;
  const seen = rangeAt(cache, originOf(view), 0, 0, view.W, view.H);
  cache.max = capacity(view, seen);
  for (const [i, j] of cells(seen)) {
    if (cache.t.has(key(i, j))) continue;
    if (cache.t.size >= cache.max) return;
    const work = new TileWork(cache, i, j);
    while (!work.step(view)) yield;
    cache.work = work;
    assaBloco(view, cache, i, j).uso = cache.uso;
    yield;
  }
}

/** False where there can be no tiles. */
function drawChao(view: TileView, g: Context): boolean {
  const cache = cacheFor(view);
  if (!cache) return false;
  const origin = originOf(view);
  const seen = rangeAt(cache, origin, 0, 0, view.W, view.H);
  cache.uso += 1;
  cache.max = capacity(view, seen);
  let painted = showTiles(view, g, cache, origin, seen);
  const way = wayOf(view, cache, origin);
  if (!painted) painted = workOn(view, cache) || paintAhead(view, cache, origin, way) || renew(view, cache, seen);
  cache.before = origin;
  // What lies beside the way of a fast camera is rarely seen: too dear where every pixel costs.
  const rushes = cache.shown !== null && Math.hypot(way.x, way.y) > RUSH;
  if (!painted && !rushes) paintRing(view, cache, seen);

  drawZones(view, g, cache.track.pads, view.pal?.neon2 ?? '#FFF', 'pad');
  drawChaoBrilho(view);
  return true;
}

/** Null where there can be no tiles. */
function cacheFor(view: TileView): GroundTileCache | null {
  const { track } = view;
  if (globalThis.ZNK_CHAO === false || !track || view.strips.length === 0) return null;
  const s = view.ppmBase * (view.minimo ? LOW_SCALE : 1);
  const old = view._chao;
  if (old && old.track === track && old.pal === view.pal && old.s === s) return old;
  if (old) dropTiles(old);
  view._chao = {
    track,
    pal: view.pal,
    s,
    T: CHAO_TP / s,
    t: new Map(),
    uso: 0,
    max: 0,
    sink: surface(1, 1).getContext('2d')!,
    work: null,
    prox: null,
    before: null,
    shown: drawsInSoftware() ? new ShownGround() : null,
  };
  return view._chao;
}

/** Enough for what is in view, whatever the ceiling says: tiles that push each other out would be painted every frame. */
function capacity(view: TileView, { i0, i1, j0, j1 }: Range): number {
  const visible = (i1 - i0 + 1) * (j1 - j0 + 1);
  const touch = isTouch();
  const least = touch ? 30 : 56;
  const ceiling = view.minimo ? 96 : touch ? 44 : 72;
  return Math.max(least, visible, Math.min(ceiling, visible + RESERVE[view.countdown > 0 ? 'flying' : 'racing']));
}

/** The tiles under a part of the screen. */
function rangeAt({ T }: GroundTileCache, { x, y, ppm }: Origin, left: number, top: number, w: number, h: number): Range {
  const side = T * ppm;
  return {
    i0: Math.floor((left - x) / side),
    i1: Math.floor((left + w - x) / side),
    j0: Math.floor((top - y) / side),
    j1: Math.floor((top + h - y) / side),
  };
}

/** Draws the tiles in view, painting the missing ones first. True when it had to paint. */
function showTiles(view: TileView, g: Context, cache: GroundTileCache, origin: Origin, seen: Range): boolean {
  // All present ones are stamped before any is painted, so that none in view is pushed out.
  const missing = [...cells(seen)].filter(([i, j]) => !touch(cache, i, j));
  for (const [i, j] of missing) assaBloco(view, cache, i, j).uso = cache.uso;
  if (!cache.shown) copyTiles(g, cache, origin, seen);
  else {
    cache.shown.draw(g, origin, (to, x, y, w, h) =>
      withState(to, () => {
        to.beginPath();
        to.rect(x, y, w, h);
        to.clip();
        copyTiles(to, cache, origin, rangeAt(cache, origin, x, y, w, h));
      }),
    );
  }
  return missing.length > 0;
}

function copyTiles(g: Context, cache: GroundTileCache, { x, y, ppm }: Origin, range: Range): void {
  const quality = g.imageSmoothingQuality;
  g.imageSmoothingQuality = 'low';
  const side = cache.T * ppm;
  const copied = (COPIED * ppm) / cache.s;
  for (const [i, j] of cells(range)) {
    const { picture } = cache.t.get(key(i, j))!;
    g.drawImage(picture, CHAO_PAD, CHAO_PAD, COPIED, COPIED, x + i * side, y + j * side, copied, copied);
  }
  g.imageSmoothingQuality = quality;
}

/** Pixels that the ground has moved since the last frame; none when the camera jumped. */
function wayOf({ W, H }: TileView, { before }: GroundTileCache, at: Origin): Point {
  if (!before) return { x: 0, y: 0 };
  // A new scale alone moves the far origin too.
  const zoomed = at.ppm / before.ppm;
  const x = at.x - W / 2 - (before.x - W / 2) * zoomed;
  const y = at.y - H / 2 - (before.y - H / 2) * zoomed;
  return Math.abs(x) > JUMP || Math.abs(y) > JUMP ? { x: 0, y: 0 } : { x, y };
}

/** Paints one tile that the camera will soon see. */
function paintAhead(view: TileView, cache: GroundTileCache, origin: Origin, way: Point): boolean {
  if (!cache.before) return false;
  const soon = rangeAt(cache, origin, -AHEAD * way.x, -AHEAD * way.y, view.W, view.H);
  for (const [i, j] of cells(soon)) {
    if (!touch(cache, i, j)) return assaOuAdia(view, cache, i, j);
  }
  return false;
}

/** Paints one of the tiles in view anew, where something on them has changed. */
function renew(view: TileView, cache: GroundTileCache, seen: Range): boolean {
  for (const [i, j] of cells(seen)) {
    if (!cache.t.get(key(i, j))?.old) continue;
    cache.work = new TileWork(cache, i, j);
    return workOn(view, cache);
  }
  return false;
}

/** Paints one tile next to those in view. */
function paintRing(view: TileView, cache: GroundTileCache, { i0, i1, j0, j1 }: Range): void {
  for (const [i, j] of cells({ i0: i0 - 1, i1: i1 + 1, j0: j0 - 1, j1: j1 + 1 })) {
    if (cache.t.has(key(i, j))) continue;
    assaOuAdia(view, cache, i, j);
    return;
  }
}

/** Paints a tile that is not in view yet; under the 30 frames cap it waits for a frame that is not drawn. */
function assaOuAdia(view: TileView, cache: GroundTileCache, i: number, j: number): boolean {
  if (!hasRoom(cache)) return false;
  if (view.cap30) cache.prox = [i, j, cache.uso];
  else {
    cache.work ??= new TileWork(cache, i, j);
    workOn(view, cache);
  }
  return true;
}

/** Paints a little of the tile under way, if there is one. */
function workOn(view: TileView, cache: GroundTileCache): boolean {
  const { work } = cache;
  if (!work || !(cache.t.has(key(work.i, work.j)) || hasRoom(cache))) return false;
  if (work.step(view)) assaBloco(view, cache, work.i, work.j).uso = cache.uso;
  return true;
}

/** Paints the waiting tile, if any. */
export function assaFolga(view: TileView): void {
  const cache = view._chao;
  if (!cache?.prox) return;
  const [i, j, stamp] = cache.prox;
  cache.prox = null;
  if (!cache.t.has(key(i, j))) assaBloco(view, cache, i, j).uso = stamp;
}

function assaBloco(view: TileView, cache: GroundTileCache, i: number, j: number): GroundTile {
  const before = cache.t.get(key(i, j));
  if (before || cache.t.size >= cache.max) {
    const [place, tile] = before ? [key(i, j), before] : oldest(cache);
    giveUp(tile.picture);
    cache.t.delete(place);
  }
  if (before) cache.shown?.forget();

  let { work } = cache;
  if (work?.i === i && work.j === j) cache.work = null;
  else work = new TileWork(cache, i, j);
  const tile: GroundTile = { picture: work.finish(view), uso: 0 };
  cache.t.set(key(i, j), tile);
  return tile;
}

/** Something on the ground looks different: its tiles are painted anew one by one, and shown as they are meanwhile. */
export function repaintGround({ _chao }: TileView): void {
  for (const tile of _chao?.t.values() ?? []) tile.old = true;
}

/** Gives up the tiles that the camera has left behind, while another view is on and no frame needs them. */
export function forgetPassed(view: TileView): void {
  const cache = view._chao;
  if (!cache) return;
  const { i0, i1, j0, j1 } = rangeAt(cache, originOf(view), 0, 0, view.W, view.H);
  for (const [place, { picture }] of cache.t) {
    const [i, j] = place.split(',').map(Number) as [number, number];
    if (i >= i0 - 1 && i <= i1 + 1 && j >= j0 - 1 && j <= j1 + 1) continue;
    giveUp(picture);
    cache.t.delete(place);
  }
}

/** Forgets every tile, so that each is painted again when it is next needed. */
export function invalidaChao(view: TileView): void {
  if (view._chao) dropTiles(view._chao);
  view._chao = null;
}

function dropTiles(cache: GroundTileCache): void {
  for (const { picture } of cache.t.values()) giveUp(picture);
}

/** Stamps a tile for this frame; false when there is none. */
function touch(cache: GroundTileCache, i: number, j: number): boolean {
  const tile = cache.t.get(key(i, j));
  if (tile) tile.uso = cache.uso;
  return tile !== undefined;
}

/** Whether a tile can be added without pushing out one that this frame needs. */
function hasRoom(cache: GroundTileCache): boolean {
  return cache.t.size < cache.max || oldest(cache)[1].uso !== cache.uso;
}

function oldest(cache: GroundTileCache): [string, GroundTile] {
  return [...cache.t].reduce((a, b) => (b[1].uso < a[1].uso ? b : a));
}

function* cells({ i0, i1, j0, j1 }: Range): Generator<[number, number]> {
  for (let j = j0; j <= j1; j++) for (let i = i0; i <= i1; i++) yield [i, j];
}

function key(i: number, j: number): string {
  return `${i},${j}`;
}
