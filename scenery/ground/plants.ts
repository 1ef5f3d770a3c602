// Low plants painted on the ground: tufts in the open grass, bushes and high grass in the woods.

import { dressOf } from '../../content/circuits/drawn.ts';
import { baked, type Picture } from '../../render/baked.ts';
import { css, mix, rgba } from '../../render/colors.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import { disc } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import { contains } from '../geometry.ts';
import type { Nature } from '../../content/circuits/dress.ts';
import { dentro, type ScreenBox, type Surface, type Terrain } from '../plane.ts';
import { hash, Rnd } from '../random.ts';
import type { Site } from '../site.ts';
import type { GroundLists } from './areas.ts';
import { groundTextures } from './textures.ts';
import { tint } from './turf.ts';

/** One field of the sheet, in pixels; its plant stands at the middle, `FOOT` from the top. */
const CELL = { w: 84, h: 64 };
const FOOT = 50;
const PPM = 30;
const BUSHES = 8;
const GRASSES = 6;

/** Places for plants: metres of the screen plane between two of them, and from row to row. */
const WOODS = { u: 2.1, d: 3.4 };
const OPEN = { u: 3.1, d: 4.4 };
/** Metres of height between the middle of a tile and its ends that rows allow for. */
const SLOPE = 6;

interface Plant {
  x: number;
  z: number;
  /** Fixed randomness of the place. */
  n: number;
}

/** Tufts here and there in the grass. */
export function paintTufts(scene: Surface & Pick<Site, 'def'>, g: Context, window: ScreenBox): void {
  const plants = sheet(scene);
  for (const site of sites(scene, window, OPEN)) {
    const pick = hash(site.n + 5);
    if (pick < 0.62) continue;
    stampPlant(scene, g, plants, BUSHES + Math.floor(pick * 97) % GRASSES, site, 0.4 + 0.35 * hash(site.n + 6));
  }
}

/** The floor of the woods, up to a ragged edge. */
export function paintUndergrowth(scene: Surface & Pick<Site, 'def'> & Pick<GroundLists, 'areas'>, g: Context, window: ScreenBox): void {
  const areas = scene.areas.filter(({ caixa }) => dentro(caixa, window));
  if (!areas.some(({ k }) => k === 'mata')) return;
  const plants = sheet(scene);
  const { grassy } = dressOf(scene.def.cena);
  for (const site of sites(scene, window, WOODS)) {
    const size = hash(site.n + 9);
    // Later areas lie on earlier ones: nothing grows through asphalt.
    if (size < 0.25 || areas.findLast((area) => contains(area.p, site))?.k !== 'mata') continue;
    stampPlant(scene, g, plants, pickPlant(hash(site.n + 8), hash(site.n + 7), grassy), site, 0.5 + 0.75 * size * size);
  }
}

function pickPlant(kind: number, pick: number, grassy: number): number {
  return kind < grassy ? BUSHES + Math.floor(pick * GRASSES) : Math.floor(pick * BUSHES);
}

/** Pixels of the woods' floor, which tiles without a seam. */
const FLOOR = 512;

/** The floor of the woods, overgrown all over. In the dunes it is sand. */
export function floor(scene: Pick<Site, 'def'>): Picture {
  const { def } = scene;
  const nature = dressOf(def.cena);
  const plants = sheet(scene);
  return baked('ground floor', FLOOR, FLOOR, (g) => {
    g.fillStyle = g.createPattern(groundTextures.mata, 'repeat')!;
    g.fillRect(0, 0, FLOOR, FLOOR);
    tint(g, FLOOR, '#35521F', nature.floor, 0.7);
    const rnd = new Rnd(57);
    const clumps = Array.from({ length: 46 }, () => ({ x: rnd.next() * FLOOR, y: rnd.next() * FLOOR, many: rnd.range(3, 15), grass: rnd.next() < nature.grassy }));
    const grown = clumps.flatMap(({ x, y, many, grass }) =>
      Array.from({ length: many }, () => ({
        x: (x + rnd.range(-48, 48) + FLOOR) % FLOOR,
        y: (y + rnd.range(-30, 30) + FLOOR) % FLOOR,
        plant: pickPlant(grass ? 0 : 1, rnd.next(), 0.5),
        k: rnd.range(0.3, 0.85),
      })),
    );
    grown.sort((a, b) => a.y - b.y);
    // The last ones of the tile above stand behind the first ones of this tile.
    for (const dy of [-FLOOR, 0, FLOOR]) {
      for (const { x, y, plant, k } of grown) {
        if (y + dy < -CELL.h || y + dy > FLOOR + CELL.h) continue;
        for (const dx of [-FLOOR, 0, FLOOR]) {
          g.drawImage(plants, plant * CELL.w, 0, CELL.w, CELL.h, x + dx - (CELL.w / 2) * k, y + dy - FOOT * k, CELL.w * k, CELL.h * k);
        }
      }
    }
  }, def);
}

/** Places in the window, the farthest first. They belong to the world: every tile finds the same ones. */
function* sites({ relevo }: Terrain, window: ScreenBox, step: { u: number; d: number }): Generator<Plant> {
  const u = (window.u0 + window.u1) / 2;
  const v = (window.v0 + window.v1) / 2;
  let h = 0;
  for (let i = 0; i < 3; i++) {
    const d = (v + ISO_H * h) / ISO_Y;
    h = relevo?.((d - u) / 2, (d + u) / 2) ?? 0;
  }
  const firstRow = Math.floor((window.v0 + ISO_H * (h - SLOPE)) / ISO_Y / step.d);
  const lastRow = Math.ceil((window.v1 + ISO_H * (h + SLOPE)) / ISO_Y / step.d);
  const first = Math.floor(window.u0 / step.u) - 1;
  const last = Math.ceil(window.u1 / step.u) + 1;
  for (let row = firstRow; row <= lastRow; row++) {
    for (let column = first; column <= last; column++) {
      const n = row * 7919 + column * 104_729;
      const across = (column + (row & 1) / 2 + 0.8 * hash(n + 1)) * step.u;
      const deep = (row + 0.8 * hash(n + 2)) * step.d;
      yield { x: (deep - across) / 2, z: (deep + across) / 2, n };
    }
  }
}

function stampPlant({ R }: Surface, g: Context, plants: Picture, index: number, { x, z }: Plant, scale: number): void {
  const at = R.toScreen(x, 0, z);
  const k = (R.ppm / PPM) * scale;
  const w = CELL.w * k;
  const h = CELL.h * k;
  if (at.x + w < 0 || at.x - w > R.W || at.y + h < 0 || at.y - h > R.H) return;
  g.drawImage(plants, index * CELL.w, 0, CELL.w, CELL.h, at.x - w / 2, at.y - FOOT * k, w, h);
}

function sheet({ def }: Pick<Site, 'def'>): Picture {
  const nature = dressOf(def.cena);
  return baked('ground plants', CELL.w * (BUSHES + GRASSES), CELL.h, (g) => {
    const rnd = new Rnd(73);
    for (let i = 0; i < BUSHES + GRASSES; i++) {
      g.save();
      g.translate((i + 0.5) * CELL.w, FOOT);
      if (i < BUSHES) bush(g, rnd, nature);
      else tuft(g, rnd, nature, i % 2 === 1);
      g.restore();
    }
  }, nature);
}

/** Leaves in small dabs, dark below and light where the sun comes from. */
function bush(g: Context, rnd: Rnd, { leaves }: Nature): void {
  shadow(g, 5, 1, 32, 11, 0.34);
  const wide = rnd.range(20, 27);
  const high = rnd.range(15, 21);
  const dab = (color: string, dx: number, dy: number, r: number): void => {
    g.fillStyle = color;
    g.beginPath();
    g.ellipse(dx, dy, r, r * 0.75, rnd.range(0, 3), 0, 2 * Math.PI);
    g.fill();
  };
  for (let i = 0; i < 34; i++) {
    const a = rnd.range(0, 2 * Math.PI);
    const r = Math.sqrt(rnd.next()) * 0.85;
    dab(leaves[0], Math.cos(a) * r * wide, -high * 0.8 + Math.sin(a) * r * high, rnd.range(4, 7));
  }
  for (let i = 0; i < 150; i++) {
    const a = rnd.range(0, 2 * Math.PI);
    const r = Math.sqrt(rnd.next());
    const x = Math.cos(a) * r;
    const y = Math.sin(a) * r;
    const light = Math.min(1, Math.max(0, 0.42 - 0.3 * x - 0.55 * y + rnd.range(-0.25, 0.25)));
    const color = light < 0.5 ? mix(leaves[0], leaves[1], light * 2) : mix(leaves[1], leaves[2], light * 2 - 1);
    dab(css(color), x * wide, -high * 0.85 + y * high, rnd.range(1.4, 2.9));
  }
}

function tuft(g: Context, rnd: Rnd, { blades, leaves, flowers }: Nature, blooming: boolean): void {
  shadow(g, 4, 0, 20, 7, 0.22);
  g.lineCap = 'round';
  for (let i = 0; i < 60; i++) {
    const foot = rnd.range(-10, 10);
    const lean = foot * 1.1 + rnd.range(-9, 9);
    const high = rnd.range(12, 30) * (1 - Math.abs(foot) / 26);
    g.strokeStyle = css(mix(leaves[1], blades, rnd.range(0.15, 1)));
    g.lineWidth = rnd.range(0.9, 1.8);
    g.beginPath();
    g.moveTo(foot, rnd.range(-3, 3));
    g.quadraticCurveTo(foot + lean * 0.2, -high * 0.7, foot + lean, -high);
    g.stroke();
  }
  if (!blooming || !flowers) return;
  for (let i = 0; i < 14; i++) disc(g, rnd.range(-16, 16), rnd.range(-25, -5), rnd.range(1.2, 2.2), flowers);
}

function shadow(g: Context, x: number, y: number, rx: number, ry: number, alpha: number): void {
  g.save();
  g.translate(x, y);
  g.scale(rx, ry);
  const fill = g.createRadialGradient(0, 0, 0.2, 0, 0, 1);
  fill.addColorStop(0, rgba('#0A140A', alpha));
  fill.addColorStop(1, rgba('#0A140A', 0));
  g.fillStyle = fill;
  g.fillRect(-1, -1, 2, 2);
  g.restore();
}
