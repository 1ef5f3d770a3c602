// The map in the corner: the whole track as the race shows it, or the road ahead with the car pointing up.
import { vistaMapa } from '../../content/map-view.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { local } from '../../ui/store.ts';
import { state } from '../state.ts';
import { aroundCar, mmDecora, mmGeo, mmTraco, shape, wholeTrack, type MapGeometry, type MapPlace } from './map-track.ts';
import { hudNo, hudStyle, hudTxt } from './writer.ts';

type Mode = 'fixo' | 'giro';

const KEY = 'znk_mm_modo';
/** Milliseconds between two drawings. */
const GAP = 33;
const MOST_PIXEL_RATIO = 3;
/** Metres from the car to the edge of the turning map. */
const AROUND = 105;
const MARGIN = 11;
/** Height in pixels under which a map's lines grow thinner, so that a phone's map stays readable. */
const SMALL = 100;

const EDGE = 'rgba(0, 0, 0, .8)';
const ROAD = 'rgba(120, 228, 255, .92)';
const WIPED = '#6A6480';
const LEADER = '#FFC53D';
const GLOW = 'rgba(56, 225, 255, .1)';
const ARROW: readonly [number, number][] = [[0, -6.5], [4.6, 5], [0, 2.6], [-4.6, 5]];

const MM = {
  modo: 'fixo' as Mode,
  /** Page clock in ms at the last drawing. */
  ult: 0,
  /** The canvas as last measured, and the length of a pixel of the design on it. */
  measured: null as { canvas: HTMLCanvasElement; unit: number } | null,
  /** The whole track, drawn once; `key` says for which track and size. */
  est: null as { key: string; layer: HTMLCanvasElement } | null,
};

/** The map is measured anew after a resize and at every race start, never in between: measuring lays out the page. */
export function forgetMapSize(): void {
  MM.measured = null;
}

export function setUpMinimap(): void {
  MM.modo = local.get(KEY) === 'giro' ? 'giro' : 'fixo';
  for (const event of ['resize', 'orientationchange']) addEventListener(event, forgetMapSize);
  hudNo('minimap')?.addEventListener('click', mmAlterna);
  const panel = hudNo('hud-tr');
  // The panel grows while the lock-on box shows; the card stays right under it.
  if (panel) new ResizeObserver(() => hudStyle('torre', '--panel', `${panel.offsetHeight}px`)).observe(panel);
}

function mmAlterna(): void {
  MM.modo = MM.modo === 'fixo' ? 'giro' : 'fixo';
  MM.ult = 0;
  local.set(KEY, MM.modo);
}

/** Draws the map and keeps its labels right. */
export function drawMinimap(): void {
  const { race, hero } = state;
  const now = performance.now();
  if (!race || !hero || now - MM.ult < GAP) return;
  const canvas = hudNo('minimap');
  const g = canvas instanceof HTMLCanvasElement && canvas.getContext('2d');
  if (!g) return;
  MM.ult = now;
  const d = medirMinimapa(g.canvas);
  const at = MM.modo === 'fixo' ? drawWhole(g, race, d) : drawAround(g, race, hero, d);
  drawCars(g, race, hero, at, d);
  drawHero(g, hero, at, d);
  hudTxt('mm-nome', race.track.name);
  hudTxt('mm-modo', MM.modo === 'fixo' ? 'NORTH' : 'HEADING');
}

/** The unit to draw with; sizes the canvas when it is first seen. */
function medirMinimapa(canvas: HTMLCanvasElement): number {
  if (MM.measured?.canvas === canvas) return MM.measured.unit;
  // Layout sizes: a page turned by software swaps the axes of boxes on the screen.
  const { clientWidth, clientHeight } = canvas;
  if (clientWidth === 0 || clientHeight === 0) return 1;
  const ratio = Math.min(globalThis.devicePixelRatio || 1, MOST_PIXEL_RATIO);
  canvas.width = Math.round(clientWidth * ratio);
  canvas.height = Math.round(clientHeight * ratio);
  MM.measured = { canvas, unit: ratio * Math.min(1, clientHeight / SMALL) };
  return MM.measured.unit;
}

function drawWhole(g: CanvasRenderingContext2D, { track }: Race, d: number): MapPlace {
  const { width: W, height: H } = g.canvas;
  const geo = mmGeo(track);
  const at = wholeTrack(geo, W, H, MARGIN * d);
  const key = `${track.id}|${W}x${H}`;
  if (MM.est?.key !== key) {
    const layer = MM.est?.layer ?? document.createElement('canvas');
    layer.width = W;
    layer.height = H;
    drawRoad(layer.getContext('2d')!, geo, at, d, 2, 7.5, 3);
    MM.est = { key, layer };
  }
  g.clearRect(0, 0, W, H);
  g.drawImage(MM.est.layer, 0, 0);
  return at;
}

function drawAround(g: CanvasRenderingContext2D, { track }: Race, hero: Vehicle, d: number): MapPlace {
  const { width: W, height: H } = g.canvas;
  const at = aroundCar(vistaMapa(hero.x, hero.z), headingOf(hero), W, H, Math.min(W, H) / 2 / AROUND);
  g.clearRect(0, 0, W, H);
  drawRoad(g, mmGeo(track), at, d, 1, 8, 3.4);
  return at;
}

function drawRoad(
  g: CanvasRenderingContext2D, geo: MapGeometry, at: MapPlace, d: number, step: number, edge: number, road: number,
): void {
  g.lineJoin = 'round';
  g.lineCap = 'round';
  mmTraco(g, geo, at, step, edge * d, EDGE);
  mmTraco(g, geo, at, step, road * d, ROAD);
  mmDecora(g, geo, at, d);
}

function drawCars(g: CanvasRenderingContext2D, { cars, order }: Race, hero: Vehicle, at: MapPlace, d: number): void {
  const { width: W, height: H } = g.canvas;
  for (const car of cars) {
    if (car === hero) continue;
    const [x, y] = at(...vistaMapa(car.x, car.z));
    if (x < -4 || y < -4 || x > W + 4 || y > H + 4) continue;
    disc(g, x, y, 3 * d);
    g.fillStyle = car.wiped > 0 ? WIPED : car.color;
    g.fill();
    g.lineWidth = 1.2 * d;
    g.strokeStyle = 'rgba(0, 0, 0, .7)';
    g.stroke();
    if (car !== order[0]) continue;
    disc(g, x, y, 5.2 * d);
    g.lineWidth = 1.5 * d;
    g.strokeStyle = LEADER;
    g.stroke();
  }
}

function drawHero(g: CanvasRenderingContext2D, hero: Vehicle, at: MapPlace, d: number): void {
  const [u, v] = vistaMapa(hero.x, hero.z);
  const [hu, hv] = headingOf(hero);
  const [x, y] = at(u, v);
  const [tx, ty] = at(u + hu, v + hv);
  const length = Math.hypot(tx - x, ty - y) || 1;
  g.fillStyle = '#fff';
  shape(g, { x, y, dx: (tx - x) / length, dy: (ty - y) / length }, d, ARROW);
  // A light around it, in rings: a blur at every drawing would cost more than the rest of the map.
  g.lineJoin = 'round';
  g.strokeStyle = GLOW;
  for (const width of [9, 6, 3]) {
    g.lineWidth = width * d;
    g.stroke();
  }
  g.fill();
  g.lineWidth = 1.2 * d;
  g.strokeStyle = '#0A0B12';
  g.stroke();
}

/** The car's direction in map coordinates, of length 1. */
function headingOf({ yaw }: Vehicle): [u: number, v: number] {
  return vistaMapa(Math.sin(yaw), Math.cos(yaw));
}

function disc(g: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  g.beginPath();
  g.arc(x, y, radius, 0, 2 * Math.PI);
}
