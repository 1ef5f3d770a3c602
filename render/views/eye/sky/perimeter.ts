// Where the world ends: a box around the circuit, a high wall on it, and the fog on the horizon.

import { baked } from '../../../baked.ts';
import { hex, mix, rgba, css, type Triple } from '../../../colors.ts';
import type { Scenery } from '../../../scenery.ts';
import { drawsInSoftware } from '../../../software.ts';
import type { Context } from '../../../view.ts';
import { abreLote, fechaLote, quad } from '../batch.ts';
import { cam, horizonRow, keepInside, paraCamera, PERTO, tela, type WorldBox } from '../camera.ts';
import { mundo } from '../world.ts';

/**
 * The top of the last band in FAIXAS_MURO; fogAlong takes its samples at half of it.
 */
const MURO_H = 12;
/**
 * The widest a panel may be: a side is cut into equal parts, so one of 100 m gets 9 panels of
 * about 11.1 m.
 */
const PANEL = 12;
/** Bands of the wall: from and to in metres, and their colour. */
const FAIXAS_MURO: readonly (readonly [from: number, to: number, color: Triple])[] = [
  [0, 1.1, [78, 80, 86]],
  [1.1, 8.6, [150, 154, 160]],
  [8.6, 9.3, [32, 36, 44]],
  [9.3, 11.3, [138, 142, 148]],
  [11.3, 12, [92, 95, 101]],
];
/** Metres around the road that belong to the world, to its largest neighbours, and beyond everything. */
const LAND = 34;
const NEIGHBOUR = 60;
/**
 * Also the slack in isSeen. It has to exceed half a PANEL, since a panel is judged by its middle
 * alone.
 */
const MARGIN = 8;
/**
 * Both ends of the wall are among them, so it takes at least two.
 */
const SAMPLES = 10;
/** Metres up to which joints show. */
const NEAR = 140;

type Side = readonly [ax: number, az: number, bx: number, bz: number];

/**
 * Starts from the bounds of the road, widens them for buildings and the gantry, and adds MARGIN
 * last. The result is stored in mundo.caixa, from which muroPerimetro draws.
 */
export function caixaMundo(cena: Scenery): WorldBox {
  const { track, v } = mundo;
  const land = track.halfWidth + LAND;
  const road: WorldBox = {
    x0: Math.min(...v.map((p) => p.x)) - land,
    z0: Math.min(...v.map((p) => p.z)) - land,
    x1: Math.max(...v.map((p) => p.x)) + land,
    z1: Math.max(...v.map((p) => p.z)) + land,
  };
  // A copy, because isNear must go on measuring from the road. Against a growing box, one
  // neighbour could bring in the next, and the order of the buildings would matter.
  const box = { ...road };
  const take = (x: number, z: number): void => {
    box.x0 = Math.min(box.x0, x);
    box.z0 = Math.min(box.z0, z);
    box.x1 = Math.max(box.x1, x);
    box.z1 = Math.max(box.z1, z);
  };
  const isNear = (x: number, z: number): boolean =>
    x > road.x0 - NEIGHBOUR && x < road.x1 + NEIGHBOUR && z > road.z0 - NEIGHBOUR && z < road.z1 + NEIGHBOUR;
  for (const { F0, Lv, Dv, comp, prof } of cena.arqs) {
    // Each corner is judged on its own, so a building across the limit widens the box only as far
    // as its near corners.
    for (const [p, q] of [[0, 0], [comp, 0], [0, prof], [comp, prof]] as const) {
      const x = F0.x + Lv.x * p + Dv.x * q;
      const z = F0.z + Lv.z * p + Dv.z * q;
      if (isNear(x, z)) take(x, z);
    }
  }
  const gantry = cena.portico;
  // The posts count at whatever distance.
  for (const post of gantry ? [gantry.a, gantry.b] : []) take(post.x, post.z);
  const caixa = { x0: box.x0 - MARGIN, z0: box.z0 - MARGIN, x1: box.x1 + MARGIN, z1: box.z1 + MARGIN };
  mundo.caixa = caixa;
  keepInside(caixa);
  return caixa;
}

/**
 * Draws nothing while there is no box. Each side begins where the one before it ends.
 */
export function muroPerimetro(g: Context): void {
  const box = mundo.caixa;
  if (!box) return;
  const { x0, z0, x1, z1 } = box;
  for (const side of [[x0, z0, x1, z0], [x1, z0, x1, z1], [x1, z1, x0, z1], [x0, z1, x0, z0]] as const) paintSide(g, side);
}

/**
 * Paints from the back to the front: bands, lighter panels, joints, and a dark strip near the top.
 */
function paintSide(g: Context, [ax, az, bx, bz]: Side): void {
  const count = Math.max(1, Math.ceil(Math.hypot(bx - ax, bz - az) / PANEL));
  const at = (t: number): [x: number, z: number] => [ax + (bx - ax) * t, az + (bz - az) * t];
  const panels: number[] = [];
  for (let k = 0; k < count; k++) if (isSeen(...at((k + 0.5) / count))) panels.push(k);
  if (panels.length === 0) return;
  const first = panels[0]!;
  const last = panels.at(-1)!;
  const start = at(first / count);
  const end = at((last + 1) / count);

  const fogs = fogAlong(...start, ...end);
  // One quad for each band, from the first seen panel to the last, so that no seams show between
  // panels.
  for (const [y0, y1, color] of FAIXAS_MURO) quad(g, start, end, y0, y1, fogged(g, color, fogs));

  abreLote(g);
  for (const k of panels) {
    // Counted from the corner of the box, not from the first seen panel, so the pattern stays put
    // when the camera turns.
    if (k % 2 !== 0) continue;
    for (const [y0, y1] of [[1.1, 8.6], [9.3, 11.3]] as const) quad(g, at(k / count), at((k + 1) / count), y0, y1, 'rgba(255,255,255,0.056)');
  }
  // Closed before the joints are stroked, so that they lie over the panels.
  fechaLote();

  const near = panels.filter((k) => {
    const [x, z] = at((k + 0.5) / count);
    return Math.hypot(x - cam.x, z - cam.z) < NEAR;
  });
  if (near.length === 0) return;
  g.strokeStyle = 'rgba(40,42,48,0.55)';
  g.lineWidth = 1.2;
  g.beginPath();
  for (const k of near) {
    const [x, z] = at(k / count);
    const low = paraCamera(x, 1.1, z);
    const high = paraCamera(x, 11.3, z);
    // A point at or behind the camera has no usable place on the screen.
    if (low[1] <= PERTO || high[1] <= PERTO) continue;
    g.moveTo(...tela(low));
    g.lineTo(...tela(high));
  }
  g.stroke();
  quad(g, at(near[0]! / count), at((near.at(-1)! + 1) / count), 10.95, 11.3, inFog([70, 73, 80], 0.03));
}

/** Whatever its distance. */
function isSeen(x: number, z: number): boolean {
  const dx = x - cam.x;
  const dz = z - cam.z;
  const d = dx * cam.fx + dz * cam.fz;
  // With tanH at 1, a place 100 m ahead may lie up to 116 m aside. Behind the camera the width
  // stays that of depth 0.
  return d >= -MARGIN && Math.abs(dx * cam.rx + dz * cam.rz) <= (Math.max(0, d) + MARGIN) * cam.tanH + MARGIN;
}

interface Fog {
  x: number;
  y: number;
  /** Share of it in a colour, 0 to 1. */
  share: number;
}

/**
 * Samples behind the camera are dropped, so the list can be empty.
 */
function fogAlong(ax: number, az: number, bx: number, bz: number): Fog[] {
  const fogs: Fog[] = [];
  for (let i = 0; i < SAMPLES; i++) {
    const t = i / (SAMPLES - 1);
    const [px, pz] = [ax + (bx - ax) * t, az + (bz - az) * t];
    const p = paraCamera(px, MURO_H / 2, pz);
    if (p[1] <= PERTO) continue;
    const [x, y] = tela(p);
    const far = Math.hypot(px - cam.x, pz - cam.z);
    // No fog up to 80 m, half at 530 m, and the most from 638 m on.
    fogs.push({ x, y, share: Math.min(0.62, Math.max(0, (far - 80) / 900)) });
  }
  return fogs;
}

/**
 * The same sky colour as in nevoa, so that wall and horizon blend.
 */
const inFog = (color: Triple, share: number): string => css(mix(color, hex(mundo.ceu[1]), share));

/** One colour where the fog is even, else a gradient along the wall. */
function fogged(g: Context, color: Triple, fogs: readonly Fog[]): string | CanvasGradient {
  const a = fogs[0];
  const b = fogs.at(-1);
  const shares = fogs.map(({ share }) => share);
  const [least, most] = [Math.min(...shares), Math.max(...shares)];
  // Without samples least and most are infinite, so this must come before they are used.
  if (!a || !b) return inFog(color, 0);
  const [dx, dy] = [b.x - a.x, b.y - a.y];
  const length2 = dx * dx + dy * dy;
  // Without a graphics card a gradient over half the frame is slow.
  if (most - least < 0.01 || length2 < 4 || drawsInSoftware()) return inFog(color, (least + most) / 2);
  const shade = g.createLinearGradient(a.x, a.y, b.x, b.y);
  let place = 0;
  for (const { x, y, share } of fogs) {
    // Even steps along the wall are uneven on the screen, so each sample is projected onto the
    // line from a to b: with a at x 100 and b at x 500 in one row, x 200 gives 0.25. The stops
    // never run backwards or past 1, beyond which addColorStop throws.
    place = Math.min(1, Math.max(place, ((x - a.x) * dx + (y - a.y) * dy) / length2));
    shade.addColorStop(place, inFog(color, share));
  }
  return shade;
}

/** Lies over the far ground and under everything that stands. */
export function nevoa(g: Context, W: number, H: number): void {
  const row = horizonRow();
  if (row < -0.1 * H || row > 1.1 * H) return;
  const color = mundo.ceu[1];
  const h = Math.ceil(0.13 * H);
  const band = baked('fog', W, h, (b) => {
    const fog = b.createLinearGradient(0, 0, 0, h);
    fog.addColorStop(0, rgba(color, 0));
    fog.addColorStop(0.18, rgba(color, 0.5));
    fog.addColorStop(1, rgba(color, 0));
    b.fillStyle = fog;
    b.fillRect(0, 0, W, h);
  }, color);
  // The band begins a little above the horizon so that its densest row falls just below it: at H =
  // 1000 it is 130 high, starts 20 above, and peaks about 23 down.
  g.drawImage(band, 0, Math.round(row - 0.02 * H));
}
