// The turntable of the showroom: a dark room with a lit platform that turns with the car.

import { rgba } from '../colors.ts';
import type { Context, Point } from '../view.ts';

/** The projection of one picture, in page pixels around a car in the origin. */
export interface Camera {
  width: number;
  height: number;
  /** The car's centre on the ground. */
  x: number;
  y: number;
  ppm: number;
  /** How steeply the ground is seen. */
  ky: number;
  /** Radius of the platform, in metres. */
  radius: number;
}

/** Screen metres up for each metre of height. */
const LIFT = 1.48;

export function project({ x, y, ppm, ky }: Camera, px: number, py: number, pz: number): Point {
  return { x: x + (pz - px) * ppm, y: y + ((px + pz) * ky - py * LIFT) * ppm };
}

/** Thickness of the platform, in metres. */
export const SLAB = 0.22;
const DARK = '#07060D';
const TURN = 2 * Math.PI;
/** Radii of the inner and the outer ring, as shares of the platform's. */
const INNER = 0.34;
const OUTER = 0.94;

export function paintStage(g: Context, camera: Camera, neon: string, yaw: number, sharp: boolean): void {
  const { width, height, x, y, ppm, ky, radius } = camera;
  const fill = (from: number, to: number, ...colors: string[]): CanvasGradient => {
    const shade = g.createLinearGradient(0, from, 0, to);
    colors.forEach((color, i) => shade.addColorStop(colors.length === 3 ? [0, 0.55, 1][i]! : i, color));
    return shade;
  };
  g.fillStyle = fill(0, height, DARK, '#0D0A18', '#050409');
  g.fillRect(0, 0, width, height);
  const horizon = y - height * (sharp ? 0.17 : 0.1);
  g.fillStyle = rgba(neon, 0.07);
  g.fillRect(0, horizon, width, height - horizon);
  g.fillStyle = rgba(neon, 0.55);
  g.fillRect(0, horizon, width, Math.max(1, 0.003 * height));

  const rx = radius * Math.SQRT2 * ppm;
  const ry = rx * ky;
  const ring = (share: number, color: string, line: number, drop = 0, to = TURN): void => {
    g.strokeStyle = color;
    g.lineWidth = line;
    g.beginPath();
    g.ellipse(x, y + drop, rx * share, ry * share, 0, 0, to);
    g.stroke();
  };
  const thick = Math.max(2, SLAB * ppm);
  g.fillStyle = DARK;
  g.beginPath();
  g.ellipse(x, y + thick, rx, ry, 0, 0, Math.PI);
  g.lineTo(x - rx, y);
  g.lineTo(x + rx, y);
  g.fill();
  ring(1, rgba(neon, 0.35), 1, thick, Math.PI);
  g.beginPath();
  g.ellipse(x, y, rx, ry, 0, 0, TURN);
  g.fill();
  g.fillStyle = fill(y - ry, y + ry, '#1A1630', '#0C0A18');
  g.fill();

  paintMarks(g, camera, neon, yaw);
  ring(1, rgba(neon, 0.9), Math.max(2, 0.07 * ppm));
  for (const share of [INNER, OUTER]) ring(share, rgba(neon, 0.28), 1);
}

/** Sectors and ticks: by them one sees the platform turn. */
function paintMarks(g: Context, camera: Camera, neon: string, yaw: number): void {
  const to = (share: number, angle: number): void => {
    const r = share * camera.radius;
    const p = project(camera, r * Math.sin(angle), 0, r * Math.cos(angle));
    g.lineTo(p.x, p.y);
  };
  const sector = TURN / 12;
  g.fillStyle = rgba(neon, 0.07);
  for (let i = 0; i < 12; i += 2) {
    g.beginPath();
    for (let k = 0; k <= 6; k++) to(OUTER, yaw + (i + k / 6) * sector);
    for (let k = 6; k >= 0; k--) to(INNER, yaw + (i + k / 6) * sector);
    g.fill();
  }
  for (let i = 0; i < 36; i++) {
    const long = i % 3 === 0;
    g.strokeStyle = rgba(neon, long ? 0.85 : 0.3);
    g.lineWidth = long ? 2 : 1;
    g.beginPath();
    for (const share of [0.95, 0.995]) to(share, yaw + (i / 36) * TURN);
    g.stroke();
  }
}
