// One column of a building.

import { shade } from '../../render/colors.ts';
import { ISO_H } from '../../render/projection.ts';
import { lerpP, poly, strokeLine } from '../../render/shapes.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import { clamp } from '../../maths/numbers.ts';
import { cobreHeroi, type Surface } from '../plane.ts';
import { hash } from '../random.ts';
import type { Air } from '../weather/weather.ts';
import type { SceneBuilding, ScenePiece } from './piece.ts';
import { paintHouseRoof } from './house.ts';
import { isCut, offScreen, screenRect, visibleWalls, type Wall } from './walls.ts';

/** Metres. */
const FLOOR = 3.2;
/**
 * Target width of a bay. The wall's length is divided by it and made whole: 10 m gives four
 * windows of 2.5 m on a house, but three bays of 3.33 m on other walls.
 */
const MULLION = 2.6;
/** Opacity of a column that would hide the player's car. */
const FADED = 0.28;
/** Share of the columns with a box on the roof; its half width and its height in metres. */
const BOXES = { share: 0.35, half: 0.8, h: 0.9 } as const;

type Over = (x: number, up: number, z: number) => Point;

export function desenhaPeca(scene: Surface & Pick<Air, 'clima'>, g: Context, piece: ScenePiece): void {
  const { R } = scene;
  const building = piece.o as SceneBuilding;
  const house = building.tiles;
  // The walls of a house stop at its eaves; its roof then rises from there. Other buildings use
  // their full height.
  const h = house?.eaves ?? building.h;
  // `toScreen` counts height from the local terrain, so that is taken off to keep the roof level.
  // With a base of 2 m and terrain of 3 m, a 10 m roof is asked for at 9 m.
  const over: Over = (x, up, z) => R.toScreen(x, building.base + up - (scene.relevo ? scene.relevo(x, z) : 0), z);
  const feet = piece.p.map(({ x, z }) => R.toScreen(x, 0, z));
  const roof = piece.p.map(({ x, z }) => over(x, h, z));
  const rect = screenRect(feet, roof);
  if (offScreen(R, rect, 50)) return;

  const faded = cobreHeroi(scene.R, piece.d, rect.x0, rect.x1, rect.top, rect.base);
  if (faded) g.globalAlpha = FADED;
  for (const wall of visibleWalls(piece, feet, roof)) {
    // A 'telhado' has no walls, just a post at the first corner of each visible side.
    if (building.tipo === 'telhado') strokeLine(g, wall.feetA, wall.topA, shade(building.cor, 0.55), Math.max(1, 0.18 * R.ppm));
    else paintWall(scene, g, building, wall, h, house !== null);
  }
  if (house) paintHouseRoof(g, house, piece, R.ppm, ({ x, z }, rise) => over(x, h + rise, z));
  else paintRoof(scene, g, building, piece, roof, over);
  // Alpha returns to 1, not to an earlier value, so callers must come in with 1.
  if (faded) g.globalAlpha = 1;
}

function paintWall({ R, clima }: Surface & Pick<Air, 'clima'>, g: Context, { cor, tipo }: SceneBuilding, wall: Wall, h: number, house: boolean): void {
  const { feetA, feetB, topA, topB, nx, nz, length } = wall;
  const light = clamp(0.62 + 0.22 * nz - 0.08 * nx, 0.5, 1);
  g.fillStyle = shade(cor, light);
  poly(g, [feetA, feetB, topB, topA]);
  if (length < 1.2) return;

  // Pixels for one metre of height. Bands are measured up from the wall's feet and only add to the
  // current path, so many windows share one fill.
  const up = R.ppm * ISO_H;
  /** A band between two heights, over the whole wall or a share of it. */
  const band = (low: number, high: number, from = 0, to = 1): void => {
    const a = lerpP(feetA, feetB, from);
    const b = lerpP(feetA, feetB, to);
    g.moveTo(a.x, a.y - low * up);
    g.lineTo(b.x, b.y - low * up);
    g.lineTo(b.x, b.y - high * up);
    g.lineTo(a.x, a.y - high * up);
    g.closePath();
  };
  const garages = tipo === 'boxes';
  const floors = Math.max(1, Math.floor(h / FLOOR));
  if (garages) {
    g.fillStyle = 'rgba(22,24,30,0.85)';
    g.beginPath();
    band(0.2, 3);
    g.fill();
  }
  const glass = clima.noite ? '255,208,132' : '40,58,78';
  g.fillStyle = `rgba(${glass},${(0.55 + 0.25 * light).toFixed(2)})`;
  g.beginPath();
  if (house) {
    const windows = Math.max(1, Math.round(length / MULLION));
    // The glass takes the middle 44% of each bay and stays 0.3 m under the eaves.
    for (let k = 0; k < windows; k++) band(1, Math.min(2.3, h - 0.3), (k + 0.28) / windows, (k + 0.72) / windows);
    g.fill();
    return;
  }
  // From this level of detail on, one tall band stands for all floors.
  if (R.lod >= 3 && !garages) {
    if (h >= 2.4) band(1, h - 0.4);
  } else {
    // Garage doors fill the ground floor, so glass starts one floor up. The height test matters
    // only where `floors` was forced up to 1: a wall under 2.7 m gets no glass.
    for (let floor = garages ? 1 : 0; floor < floors && floor * FLOOR + 2.3 <= h - 0.4; floor++) {
      band(floor * FLOOR + 1, floor * FLOOR + 2.3);
    }
  }
  g.fill();

  const mullions = R.lod >= 2 ? 0 : Math.floor(length / MULLION);
  const top = Math.min(h - 0.4, floors * FLOOR);
  g.strokeStyle = shade(cor, light * 1.08);
  g.lineWidth = Math.max(1, 0.08 * R.ppm);
  g.beginPath();
  for (let m = 1; m < mullions; m++) {
    const { x, y } = lerpP(feetA, feetB, m / mullions);
    g.moveTo(x, y - 0.2 * up);
    g.lineTo(x, y - top * up);
  }
  g.stroke();
}

function paintRoof(scene: Surface, g: Context, building: SceneBuilding, piece: ScenePiece, roof: readonly Point[], over: Over): void {
  const { R } = scene;
  const { tipo, teto, h, semente } = building;
  g.fillStyle = shade(teto, tipo === 'telhado' ? 0.95 : 1);
  poly(g, roof);

  g.strokeStyle = tipo === 'boxes' ? '#1F9D4A' : shade(teto, 0.78);
  g.lineWidth = Math.max(1, (tipo === 'boxes' ? 0.25 : 0.1) * R.ppm);
  g.beginPath();
  piece.p.forEach((a, i) => {
    const k = (i + 1) % piece.p.length;
    if (isCut(piece, a, piece.p[k]!)) return;
    g.moveTo(roof[i]!.x, roof[i]!.y);
    g.lineTo(roof[k]!.x, roof[k]!.y);
  });
  g.stroke();

  // Seed and column position decide, so a column keeps or lacks its box in every frame.
  if (tipo === 'telhado' || h <= 5 || hash(semente + Math.round(piece.a0)) >= BOXES.share) return;
  const { half } = BOXES;
  // Half the box's diagonal, about 1.13 m, is measured against the whole building, so a box may
  // reach over a neighbouring column.
  if (!hasRoom(building.p, piece.cx, piece.cz, half * Math.SQRT2)) return;
  const corner = (dx: number, dz: number): Point => over(piece.cx + dx, h, piece.cz + dz);
  const lift = ({ x, y: at }: Point): Point => ({ x, y: at - BOXES.h * ISO_H * R.ppm });
  // The three corners towards the viewer; the fourth shows only in the lid.
  const sides = [corner(half, -half), corner(half, half), corner(-half, half)];
  const tops = sides.map(lift);
  g.fillStyle = '#8C8F93';
  poly(g, [...sides, ...[...tops].reverse()]);
  g.fillStyle = '#B4B7BA';
  poly(g, [...tops, lift(corner(-half, -half))]);
}

/** Whether a point of a convex outline keeps this distance to all of its edges. */
function hasRoom(outline: readonly GroundPoint[], x: number, z: number, room: number): boolean {
  return outline.every((a, i) => {
    const b = outline[(i + 1) % outline.length]!;
    // The cross product is distance times edge length, hence the scaled right side. It is positive
    // inside only for counter-clockwise outlines. For an edge from (0, 0) to (10, 0), the point
    // (5, 2) gives 20 against 11.3 and passes.
    return (b.x - a.x) * (z - a.z) - (b.z - a.z) * (x - a.x) >= room * Math.hypot(b.x - a.x, b.z - a.z);
  });
}
