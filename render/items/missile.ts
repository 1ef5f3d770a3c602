// The rocket's body, its flame and its trail.

import { baked } from '../baked.ts';
import { mix, rgba } from '../colors.ts';
import { MISSIL_M, stampRocket } from '../effects/fx-images.ts';
import { lightOf, stamp } from '../effects/light.ts';
import { withState, type Context, type Point, type View } from '../view.ts';
import { FIRE } from './rocket-fire.ts';

/** Metres of smoke that hang together behind it; at its speed the puffs that it leaves stand apart. */
const SMOKE_M = 8;

/** A rocket as drawn: ground point, height and heading. */
export interface Flight {
  x: number;
  z: number;
  h: number;
  yaw: number;
}

/** Thickness of the profile picture against its length, slim whatever its margins. */
function M_ALT(image: HTMLImageElement): number {
  return Math.min(0.26, image.naturalHeight / image.naturalWidth);
}

/** The rocket from the picture of its heading. */
export function drawMissil3d(view: View, g: Context, flight: Flight, at: Point, image: CanvasImageSource): void {
  const { ppm } = view;
  const sin = Math.sin(flight.yaw);
  const cos = Math.cos(flight.yaw);
  const half = MISSIL_M / 2;
  const tail = view.toScreen(flight.x - half * sin, flight.h, flight.z - half * cos);
  const nose = view.toScreen(flight.x + half * sin, flight.h, flight.z + half * cos);
  const flicker = flickerOf(view, flight);
  const burn = (): void => {
    const w = 0.3 * ppm;
    withState(g, () => {
      g.translate(tail.x, tail.y);
      g.rotate(Math.atan2(nose.y - tail.y, nose.x - tail.x));
      drawSmoke(g, 0, ppm, Math.hypot(nose.x - tail.x, nose.y - tail.y) / MISSIL_M);
      drawFlame(g, 0, 0.6 * w, w * (2.4 + 0.9 * flicker));
    });
  };
  // Flying towards the viewer, it covers its own flame.
  const coming = sin + cos > 0;
  if (coming) burn();
  stampRocket(g, image, at, ppm);
  if (!coming) burn();
  drawEngineGlow(view, tail.x, tail.y, flicker);
}

/** The rocket from its profile, turned along its flight. */
export function drawMissil(view: View, g: Context, flight: Flight, at: Point, image: HTMLImageElement): void {
  const { ppm } = view;
  const ahead = view.toScreen(flight.x + Math.sin(flight.yaw), flight.h, flight.z + Math.cos(flight.yaw));
  const dx = ahead.x - at.x;
  const dy = ahead.y - at.y;
  const angle = Math.atan2(dy, dx);
  const metre = Math.hypot(dx, dy) || 1;
  const length = Math.max(0.38 * MISSIL_M * ppm, metre * MISSIL_M);
  const w = ppm * MISSIL_M * M_ALT(image);
  const flicker = flickerOf(view, flight);
  withState(g, () => {
    g.translate(at.x, at.y);
    g.rotate(angle);
    if (Math.cos(angle) < 0) g.scale(1, -1);
    drawSmoke(g, -length / 2, ppm, metre);
    drawFlame(g, -length / 2, 0.42 * w, w * (2.2 + 0.8 * flicker));
    g.drawImage(image, -length / 2, -w / 2, length, w);
  });
  drawEngineGlow(view, at.x - Math.cos(angle) * 0.55 * length, at.y - Math.sin(angle) * 0.55 * length, flicker);
}

/** 0.7 to 1. */
function flickerOf({ time }: View, { x, z }: Flight): number {
  return 0.85 + 0.15 * Math.sin(61 * time + x) * Math.sin(37 * time + z);
}

/** A flame that starts at `nozzle` and runs back along the x axis; `bulge` bends its sides. */
function drawFlame(g: Context, nozzle: number, bulge: number, length: number): void {
  const flame = baked('rocket flame', 128, 64, (b) => {
    const heat = b.createLinearGradient(128, 0, 0, 0);
    for (const [place, color] of FIRE.flame) heat.addColorStop(place, color);
    b.fillStyle = heat;
    b.beginPath();
    b.moveTo(128, 32 - 0.7 * 32);
    b.quadraticCurveTo(0.45 * 128, 0, 0, 32);
    b.quadraticCurveTo(0.45 * 128, 64, 128, 32 + 0.7 * 32);
    b.fill();
  });
  // One pixel reaches into the body.
  g.drawImage(flame, nozzle - length, -bulge, length + 1, 2 * bulge);
}

/** The youngest smoke, `metre` pixels long for each metre flown. */
function drawSmoke(g: Context, nozzle: number, ppm: number, metre: number): void {
  const smoke = baked('rocket smoke', 256, 48, (b) => {
    for (let x = 250; x > 12; x -= 3) {
      const age = 1 - x / 256;
      const r = 7 + 11 * age;
      const y = 24 + 6 * age * (2 * Math.random() - 1);
      const puff = b.createRadialGradient(x, y, 0, x, y, r);
      const color = mix('#FFD9B0', '#B9B4BE', Math.min(1, 4 * age));
      puff.addColorStop(0, rgba(color, 0.3 * (1 - age)));
      puff.addColorStop(1, rgba(color, 0));
      b.fillStyle = puff;
      b.fillRect(x - r, y - r, 2 * r, 2 * r);
    }
  });
  g.drawImage(smoke, nozzle - SMOKE_M * metre, -0.5 * ppm, SMOKE_M * metre, ppm);
}

function drawEngineGlow(view: View, x: number, y: number, flicker: number): void {
  if (view.quality === 0) return;
  const r = 1.6 * view.ppm;
  stamp(view.gg, lightOf('engine', FIRE.glow), x - r, y - r, 2 * r, 2 * r, flicker);
}
