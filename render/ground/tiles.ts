// The ground as a picture: painted once in square tiles, then only copied under the moving camera.

import type { TrackPalette } from '../../content/tracks.ts';
import type { Track } from '../../sim/track.ts';
import { discard, imutavel, surface, type Picture } from '../baked.ts';
import { ISO_H, ISO_X, ISO_Y } from '../projection.ts';
import { isTouch } from '../resolution.ts';
import { withView, type Context } from '../view.ts';
import { drawCityGround } from './city-ground.ts';
import { drawChaoBrilho } from './ground-glow.ts';
import type { GroundView } from './ground-view.ts';
import { drawRoad } from './road.ts';
import { drawSky } from './sky.ts';
import { drawTyres } from './tyre-wall.ts';
import { drawZones } from './zones.ts';

/** Side of a tile in pixels at its own scale, and the margin painted around it. */
const CHAO_TP = 512;
const CHAO_PAD = 2;
const CANVAS = CHAO_TP + 2 * CHAO_PAD;
/** A copy takes one pixel more than the tile, which covers the seams at every zoom. */
const COPIED = CHAO_TP + 1;
/** Scale on the slowest machines. */
const LOW_SCALE = 0.7;
/** Frames of the present motion that tiles are painted ahead of, and the motion that is a jump instead. */
const AHEAD = 36;
const JUMP = 40;
/** Tiles kept beyond those in view. */
const RESERVE = 14;

interface GroundTile {
  picture: Picture;
  /** Stamp of the last frame that needed it. */
  uso: number;
}

interface GroundTileCache {
  track: Track;
  pal: TrackPalette | null;
  /** Pixels per metre of the tiles, and metres along their side. */
  s: number;
  T: number;
  /** By column and row. */
  t: Map<string, GroundTile>;
  uso: number;
  max: number;
  /** Swallows the glow of what is painted into tiles. */
  sink: Context;
  /** Column, row and stamp of the tile that waits for a frame left undrawn. */
  prox: readonly [number, number, number] | null;
  /** Where the plane's origin lay on the screen in the frame before. */
  before: Origin | null;
}

interface Origin {
  x: number;
  y: number;
}

/** The renderer as the tiles use it. */
export interface TileView extends GroundView {
  readonly ppmBase: number;
  readonly cap30: boolean;
  readonly relevo: ((x: number, z: number) => number) | null;
  readonly _jx: number;
  readonly _jy: number;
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

function paintLayers(view: TileView, g: Context): void {
  drawCityGround(view, g);
  drawRoad(view, g);
  drawTyres(view, g);
}

/** False where there can be no tiles. */
function drawChao(view: TileView, g: Context): boolean {
  const { track } = view;
  if (globalThis.ZNK_CHAO === false || !track || view.strips.length === 0) return false;
  const cache = cacheFor(view, track);
  const origin = originOf(view);
  const seen = rangeAt(view, cache, origin);
  cache.uso += 1;
  cache.max = capacity(view, seen);
  let painted = copyTiles(view, g, cache, origin, seen);
  if (!painted) painted = paintAhead(view, cache, origin);
  cache.before = origin;
  if (!painted) paintRing(view, cache, seen);

  drawZones(view, g, track.pads, view.pal?.neon2 ?? '#FFF', 'pad');
  drawChaoBrilho(view);
  return true;
}

function cacheFor(view: TileView, track: Track): GroundTileCache {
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
    prox: null,
    before: null,
  };
  return view._chao;
}

/** Enough for what is in view, whatever the ceiling says: tiles that push each other out would be painted every frame. */
function capacity(view: TileView, { i0, i1, j0, j1 }: Range): number {
  const visible = (i1 - i0 + 1) * (j1 - j0 + 1);
  const touch = isTouch();
  const least = touch ? 30 : 56;
  const ceiling = view.minimo ? 96 : touch ? 44 : 72;
  return Math.max(least, visible, Math.min(ceiling, visible + RESERVE));
}

function originOf(view: TileView): Origin {
  const { cam, ppm } = view;
  const height = view.relevo ? view.camH : 0;
  return {
    x: view.W / 2 - (cam.z - cam.x) * ISO_X * ppm + view._jx,
    y: 0.56 * view.H - ((cam.x + cam.z) * ISO_Y - height * ISO_H) * ppm + view._jy,
  };
}

function rangeAt({ W, H, ppm }: TileView, { T }: GroundTileCache, { x, y }: Origin): Range {
  const side = T * ppm;
  return {
    i0: Math.floor(-x / side),
    i1: Math.floor((W - x) / side),
    j0: Math.floor(-y / side),
    j1: Math.floor((H - y) / side),
  };
}

/** Copies every tile in view, painting the missing ones first. True when it had to paint. */
function copyTiles(view: TileView, g: Context, cache: GroundTileCache, origin: Origin, seen: Range): boolean {
  // All present ones are stamped before any is painted, so that none in view is pushed out.
  const missing = [...cells(seen)].filter(([i, j]) => !touch(cache, i, j));
  for (const [i, j] of missing) assaBloco(view, cache, i, j).uso = cache.uso;
  const quality = g.imageSmoothingQuality;
  g.imageSmoothingQuality = 'low';
  const side = cache.T * view.ppm;
  const copied = (COPIED * view.ppm) / cache.s;
  for (const [i, j] of cells(seen)) {
    const tile = cache.t.get(key(i, j))!;
    const x = origin.x + i * side;
    const y = origin.y + j * side;
    g.drawImage(tile.picture, CHAO_PAD, CHAO_PAD, COPIED, COPIED, x, y, copied, copied);
  }
  g.imageSmoothingQuality = quality;
  return missing.length > 0;
}

/** Paints one tile that the camera will soon see. */
function paintAhead(view: TileView, cache: GroundTileCache, origin: Origin): boolean {
  const { before } = cache;
  if (!before) return false;
  let dx = origin.x - before.x;
  let dy = origin.y - before.y;
  if (Math.abs(dx) > JUMP || Math.abs(dy) > JUMP) dx = dy = 0;
  const soon = rangeAt(view, cache, { x: origin.x + AHEAD * dx, y: origin.y + AHEAD * dy });
  for (const [i, j] of cells(soon)) {
    if (!touch(cache, i, j)) return assaOuAdia(view, cache, i, j);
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
  const full = cache.t.size >= cache.max;
  if (full && oldest(cache)[1].uso === cache.uso) return false;
  if (view.cap30) cache.prox = [i, j, cache.uso];
  else assaBloco(view, cache, i, j).uso = cache.uso;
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
  if (cache.t.size >= cache.max) {
    const [place, tile] = oldest(cache);
    discard(tile.picture);
    cache.t.delete(place);
  }

  // The ground point that lies where a frame of this size has its camera.
  const { s, T, sink } = cache;
  const across = i * T + CHAO_TP / (2 * s);
  const down = (j * T - CHAO_PAD / s + (0.56 * CANVAS) / s) / ISO_Y;
  const lent: Partial<TileView> = {
    W: CANVAS,
    H: CANVAS,
    ppm: s,
    camH: 0,
    cam: { x: (down - across) / 2, z: (down + across) / 2, shake: 0 },
    _jx: 0,
    _jy: 0,
    gg: sink,
    ggG: sink,
    _assando: true,
  };
  const picture = imutavel(CANVAS, CANVAS, (g) => {
    g.fillStyle = view.pal?.ground ?? '#000';
    g.fillRect(0, 0, CANVAS, CANVAS);
    withView(view, lent, () => paintLayers(view, g));
  });
  const tile: GroundTile = { picture, uso: 0 };
  cache.t.set(key(i, j), tile);
  return tile;
}

/** Forgets every tile, so that each is painted again when it is next needed. */
export function invalidaChao(view: TileView): void {
  if (view._chao) dropTiles(view._chao);
  view._chao = null;
}

function dropTiles(cache: GroundTileCache): void {
  for (const { picture } of cache.t.values()) discard(picture);
}

/** Stamps a tile for this frame; false when there is none. */
function touch(cache: GroundTileCache, i: number, j: number): boolean {
  const tile = cache.t.get(key(i, j));
  if (tile) tile.uso = cache.uso;
  return tile !== undefined;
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
