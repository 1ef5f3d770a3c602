// Buildings and grandstands, cut into columns that can be sorted by depth.

import type { GroundPoint } from '../../render/view.ts';
import type { AdBoard } from '../boards/place.ts';
import { areaAssinada, casca, cortaColuna, groundPoints } from '../geometry.ts';
import { caixa, SOMBRA, type Terrain } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { Site } from '../site.ts';
import { forgetColumns } from './column-shots.ts';
import { CORNER_STAND, cornerStands } from './corner-stands.ts';
import { houseRoof } from './house.ts';
import type { Channels, Grandstand, ScenePiece, SceneShadow } from './piece.ts';
import { CALM, STRETCH } from './stand-shape.ts';

interface Structures {
  arqs: Grandstand[];
  pecas: ScenePiece[];
  sombras: SceneShadow[];
}

const WALLS: readonly Channels[] = [
  [206, 198, 184], [190, 186, 178], [214, 206, 190], [176, 170, 160], [222, 214, 200], [168, 176, 182],
];
const ROOFS: readonly Channels[] = [[150, 146, 140], [128, 124, 120], [170, 112, 90], [160, 160, 158]];
/** Pit garages look the same everywhere. */
const GARAGES = { cor: [232, 232, 228], teto: [210, 212, 214] } as const;
const SEATS = ['#1F7A3A', '#2456B5', '#D9A21B', '#C62B2B'] as const;
/** Metres on the screen. */
const COLUMN = 3;

export function buildStructures(scene: Site & { anuncios: readonly AdBoard[] }): Structures {
  forgetColumns();
  const made: Structures = { arqs: [], pecas: [], sombras: [] };
  const rnd = new Rnd(77);
  scene.d.predios.forEach(({ p, h = 10, k }, id) => {
    if (p.length >= 3) addBuilding(scene, made, rnd, groundPoints(p), h, k, id);
  });
  for (const { p, h = 8 } of scene.d.arquibancadas) if (p.length >= 3) addStand(scene, made, groundPoints(p), h, false);
  for (const place of cornerStands(scene)) addStand(scene, made, place, CORNER_STAND.h, true);
  made.pecas.sort((a, b) => a.d - b.d);
  return made;
}

function addBuilding(scene: Site, made: Structures, rnd: Rnd, outline: GroundPoint[], h: number, tipo: string, id: number): void {
  const p = areaAssinada(outline) < 0 ? outline.reverse() : outline;
  const colors = tipo === 'boxes' ? GARAGES : { cor: rnd.pick(WALLS), teto: rnd.pick(ROOFS) };
  const base = scene.relevo ? Math.min(...p.map(({ x, z }) => scene.relevo!(x, z))) : 0;
  const building = { tipo, h, base, p, id, ...colors, semente: Math.floor(rnd.next() * 1e6) };
  addColumns(made.pecas, { ...building, tiles: houseRoof(building) }, p);
  addShadow(scene, made.sombras, p, 0.9 * h);
}

/** The least rectangle around the outline, along its longest edge, with its front towards the road. */
function addStand(scene: Site, made: Structures, outline: GroundPoint[], h: number, temp: boolean): void {
  const { tr, relevo, free } = scene;
  const { x: ax, z: az } = longestEdge(outline);
  const along = outline.map((p) => p.x * ax + p.z * az);
  const across = outline.map((p) => p.z * ax - p.x * az);
  const [l0, l1, q0, q1] = [Math.min(...along), Math.max(...along), Math.min(...across), Math.max(...across)];
  const comp = l1 - l0;
  const prof = q1 - q0;
  if (prof < 3 || comp < 6) return;

  const at = (l: number, q: number): GroundPoint => ({ x: ax * l - az * q, z: az * l + ax * q });
  const toRoad = (q: number): number => {
    const middle = at((l0 + l1) / 2, q);
    return Math.abs(tr.project(middle.x, middle.z).u);
  };
  const [front, back] = toRoad(q0) < toRoad(q1) ? [q0, q1] : [q1, q0];
  const [F0, F1, B1, B0] = [at(l0, front), at(l1, front), at(l1, back), at(l0, back)];
  const Dv = { x: (B0.x - F0.x) / prof, z: (B0.z - F0.z) / prof };
  const tall = h >= 10;
  const id = made.arqs.length;
  const poly = areaAssinada([F0, F1, B1, B0]) < 0 ? [F0, B0, B1, F1] : [F0, F1, B1, B0];
  // Inside a tight bend the rectangle reaches further than the outline that was found free.
  if (temp && poly.some((p) => free.fromWall(p) < 0)) return;
  const stand: Grandstand = {
    tipo: 'arq', F0, Lv: { x: ax, z: az }, Dv, comp, prof, h, id, temp, poly,
    base: relevo ? Math.min(relevo(F0.x, F0.z), relevo(F1.x, F1.z)) : 0,
    y0: 1.4,
    y1: 0.78 * h,
    tetoDe: prof * (tall ? 0.5 : 1.1),
    costas: Dv.x + Dv.z > 0,
    fileiras: Math.max(3, Math.floor((prof * (tall ? 0.5 : 0.95)) / 0.85)),
    emo: new Float32Array(Math.ceil(comp / STRETCH) + 1).fill(CALM),
    cor: temp ? [96, 104, 116] : [168, 166, 160],
    assento: temp ? '#2A62C9' : SEATS[id % SEATS.length]!,
  };
  made.arqs.push(stand);
  free.build(poly);
  addColumns(made.pecas, stand, poly);
  addShadow(scene, made.sombras, poly, h);
}

function longestEdge(outline: readonly GroundPoint[]): GroundPoint {
  let best = 0;
  let along = { x: 1, z: 0 };
  outline.forEach((a, i) => {
    const b = outline[(i + 1) % outline.length]!;
    const length = Math.hypot(b.x - a.x, b.z - a.z);
    if (length > best) {
      best = length;
      along = { x: (b.x - a.x) / length, z: (b.z - a.z) / length };
    }
  });
  return along;
}

/** A long thing has no single depth: each column of it is sorted among the cars by itself. */
function addColumns(pecas: ScenePiece[], o: ScenePiece['o'], outline: readonly GroundPoint[]): void {
  const across = outline.map((p) => p.z - p.x);
  const end = Math.max(...across);
  for (let a0 = Math.min(...across); a0 < end; a0 += COLUMN) {
    const a1 = Math.min(end, a0 + COLUMN);
    const p = cortaColuna(outline, a0, a1);
    if (p.length < 3) continue;
    const mean = (key: 'x' | 'z'): number => p.reduce((sum, point) => sum + point[key], 0) / p.length;
    pecas.push({ o, p, d: Math.max(...p.map(({ x, z }) => x + z)), cx: mean('x'), cz: mean('z'), a0, a1 });
  }
}

function addShadow(scene: Terrain, sombras: SceneShadow[], outline: readonly GroundPoint[], h: number): void {
  const p = casca(outline.flatMap(({ x, z }) => [{ x, z }, { x: x + SOMBRA.x * h, z: z + SOMBRA.z * h }]));
  sombras.push({ p, caixa: caixa(scene, p) });
}
