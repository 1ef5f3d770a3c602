// Where the land ends: a box around the circuit, a painted wall on it, and the fog on the horizon.

import { dressOf } from '../../../content/circuits/drawn.ts';
import { baked } from '../../baked.ts';
import { hex, mix, rgba, css, type Triple } from '../../colors.ts';
import type { Scenery } from '../../scenery.ts';
import { drawsInSoftware } from '../../software.ts';
import { withState, type Context } from '../../view.ts';
import { abreLote, fechaLote, projeta, quad } from './batch.ts';
import { cam, horizonte, keepInside, paraCamera, PERTO, tela, type WorldBox } from './camera.ts';
import { land, skyline } from './skyline.ts';
import { mundo } from './world.ts';

/** Metres that a board is long. */
const PANEL = 12;
/** Metres: the plinth, the painted boards on it, the rail over them, and the top of the fence. */
const WALL = { plinth: 0.5, boards: 2.9, rail: 3.15, fence: 5.2 };
/** Which of the circuit's three colours each board has, over and over. */
const BOARDS = [0, 0, 1, 0, 0, 2] as const;
const PLINTH: Triple = [58, 60, 66];
const RAIL: Triple = [222, 224, 228];
/** At night lamps run along the rail, and light the boards this far down. */
const LAMPS: Triple = [255, 240, 200];
const LIT = { metres: 1.1, color: 'rgba(255,226,160,0.34)' };
/** Metres around the road that belong to the world, to its largest neighbours, and beyond everything. */
const LAND = 34;
const NEIGHBOUR = 60;
const MARGIN = 8;
const SAMPLES = 10;
/** Metres, higher than anything. */
const SKY = 900;
/** Metres up to which joints show. */
const NEAR = 140;

type Side = readonly [ax: number, az: number, bx: number, bz: number];

export function caixaMundo(cena: Scenery): WorldBox {
  const { track, v } = mundo;
  const wide = track.halfWidth + LAND;
  const road: WorldBox = {
    x0: Math.min(...v.map((p) => p.x)) - wide,
    z0: Math.min(...v.map((p) => p.z)) - wide,
    x1: Math.max(...v.map((p) => p.x)) + wide,
    z1: Math.max(...v.map((p) => p.z)) + wide,
  };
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
    for (const [p, q] of [[0, 0], [comp, 0], [0, prof], [comp, prof]] as const) {
      const x = F0.x + Lv.x * p + Dv.x * q;
      const z = F0.z + Lv.z * p + Dv.z * q;
      if (isNear(x, z)) take(x, z);
    }
  }
  const gantry = cena.portico;
  for (const post of gantry ? [gantry.a, gantry.b] : []) take(post.x, post.z);
  const caixa = { x0: box.x0 - MARGIN, z0: box.z0 - MARGIN, x1: box.x1 + MARGIN, z1: box.z1 + MARGIN };
  mundo.caixa = caixa;
  keepInside(caixa);
  return caixa;
}

export function muroPerimetro(g: Context): void {
  const box = mundo.caixa;
  if (!box) {
    skyline(g, false);
    return;
  }
  const { x0, z0, x1, z1 } = box;
  const sides: readonly Side[] = [[x0, z0, x1, z0], [x1, z0, x1, z1], [x1, z1, x0, z1], [x0, z1, x0, z0]];
  // The land begins behind the wall. Who can't look over it sees nothing of it below the horizon.
  if (cam.y <= WALL.boards) skyline(g, false);
  else {
    withState(g, () => {
      g.beginPath();
      for (const [ax, az, bx, bz] of sides) {
        projeta([[ax, 0, az], [bx, 0, bz], [bx, SKY, bz], [ax, SKY, az]])?.forEach(([x, y], i) => (i === 0 ? g.moveTo(x, y) : g.lineTo(x, y)));
      }
      g.clip();
      skyline(g, true);
    });
  }
  for (const side of sides) paintSide(g, side);
}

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
  const colors = dressOf(mundo.track.def.cena).canvas.map(hex);
  const night = cam.R?.cena?.clima.noite;
  const band = (y0: number, y1: number, color: Triple): void => quad(g, start, end, y0, y1, fogged(g, color, fogs));
  band(0, WALL.plinth, PLINTH);
  band(WALL.plinth, WALL.boards, colors[0]!);
  band(WALL.boards, WALL.rail, night ? LAMPS : RAIL);

  abreLote(g);
  for (const k of panels) {
    const color = BOARDS[k % BOARDS.length]!;
    const [x, z] = at((k + 0.5) / count);
    // In steps, so that few colours are filled.
    if (color > 0) quad(g, at(k / count), at((k + 1) / count), WALL.plinth, WALL.boards, inFog(colors[color % colors.length]!, Math.round(12 * fogAt(x, z)) / 12));
  }
  fechaLote();
  if (night) quad(g, start, end, WALL.boards - LIT.metres, WALL.boards, LIT.color);

  const near = panels.filter((k) => {
    const [x, z] = at((k + 0.5) / count);
    return Math.hypot(x - cam.x, z - cam.z) < NEAR;
  });
  if (near.length === 0) return;
  if (!drawsInSoftware()) quad(g, at(near[0]! / count), at((near.at(-1)! + 1) / count), WALL.rail, WALL.fence, 'rgba(58,62,70,0.2)');
  g.strokeStyle = 'rgba(40,42,48,0.55)';
  g.lineWidth = 1.2;
  g.beginPath();
  for (const k of near) {
    const [x, z] = at(k / count);
    const low = paraCamera(x, WALL.plinth, z);
    const high = paraCamera(x, WALL.fence, z);
    if (low[1] <= PERTO || high[1] <= PERTO) continue;
    g.moveTo(...tela(low));
    g.lineTo(...tela(high));
  }
  g.stroke();
}

/** Whatever its distance. */
function isSeen(x: number, z: number): boolean {
  const dx = x - cam.x;
  const dz = z - cam.z;
  const d = dx * cam.fx + dz * cam.fz;
  return d >= -MARGIN && Math.abs(dx * cam.rx + dz * cam.rz) <= (Math.max(0, d) + MARGIN) * cam.tanH + MARGIN;
}

interface Fog {
  x: number;
  y: number;
  /** Share of it in a colour, 0 to 1. */
  share: number;
}

function fogAlong(ax: number, az: number, bx: number, bz: number): Fog[] {
  const fogs: Fog[] = [];
  for (let i = 0; i < SAMPLES; i++) {
    const t = i / (SAMPLES - 1);
    const [px, pz] = [ax + (bx - ax) * t, az + (bz - az) * t];
    const p = paraCamera(px, WALL.boards / 2, pz);
    if (p[1] <= PERTO) continue;
    const [x, y] = tela(p);
    fogs.push({ x, y, share: fogAt(px, pz) });
  }
  return fogs;
}

const fogAt = (x: number, z: number): number => Math.min(0.62, Math.max(0, (Math.hypot(x - cam.x, z - cam.z) - 80) / 900));

const inFog = (color: Triple, share: number): string => css(mix(color, hex(mundo.ceu[1]), share));

/** One colour where the fog is even, else a gradient along the wall. */
function fogged(g: Context, color: Triple, fogs: readonly Fog[]): string | CanvasGradient {
  const a = fogs[0];
  const b = fogs.at(-1);
  const shares = fogs.map(({ share }) => share);
  const [least, most] = [Math.min(...shares), Math.max(...shares)];
  if (!a || !b) return inFog(color, 0);
  const [dx, dy] = [b.x - a.x, b.y - a.y];
  const length2 = dx * dx + dy * dy;
  // Without a graphics card a gradient over half the frame is slow.
  if (most - least < 0.01 || length2 < 4 || drawsInSoftware()) return inFog(color, (least + most) / 2);
  const shade = g.createLinearGradient(a.x, a.y, b.x, b.y);
  let place = 0;
  for (const { x, y, share } of fogs) {
    place = Math.min(1, Math.max(place, ((x - a.x) * dx + (y - a.y) * dy) / length2));
    shade.addColorStop(place, inFog(color, share));
  }
  return shade;
}

/** Lies over the far ground and under everything that stands. From above, the land's own picture covers most of it: where every pixel costs, it does without. */
export function nevoa(g: Context, W: number, H: number): void {
  if (drawsInSoftware() && cam.y > WALL.boards && land()) return;
  const row = horizonte();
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
  g.drawImage(band, 0, Math.round(row - 0.02 * H));
}
