// The lowest layer of a ground tile: grass, woods, water, streets, shadows.

import type { Context } from '../../render/view.ts';
import { paintPiers, type BoardScene } from '../boards/paint.ts';
import { addPolygon, dentro, janela, poli, type ScreenBox } from '../plane.ts';
import type { Site } from '../site.ts';
import type { GroundArea, GroundLists } from './areas.ts';
import { padrao } from './pattern.ts';
import { floor, paintTufts, paintUndergrowth } from './plants.ts';
import type { Land } from './relief.ts';
import { paintRoadside, type RoadsideScene } from './roadside/roadside.ts';
import { paintVerge, type Stripe } from './roadside/verge.ts';
import { slopes, sombreado } from './shading.ts';
import { paintShadows, type Shadows } from './shadows.ts';
import { groundTextures } from './textures.ts';
import { lawn, PATCHES, soil, turf } from './turf.ts';
import { paintWater } from './water.ts';

/** Metres above the ground, from the lowest layer to the highest. */
const LIFT = { area: -0.05, street: -0.03, pit: -0.02 };

/** Width in metres and colour of the soft edge around an area. */
const EDGES: Record<string, readonly [number, string]> = {
  mata: [1.8, 'rgba(40,48,20,0.045)'],
  asfalto: [0.6, 'rgba(52,46,30,0.08)'],
  cais: [0.4, 'rgba(40,38,32,0.12)'],
};

/** Paints the pictures of the ground now, so that the first tiles of a race needn't wait for them. */
export function prepareGround(scene: Land & Pick<Site, 'def' | 'rua'>): void {
  slopes(scene);
  // On street circuits `paintBase` lays `groundTextures.urbano` and asks for neither turf nor
  // soil, so these pictures aren't prepared there.
  if (!scene.rua) for (const picture of [turf, lawn, soil, floor]) picture(scene);
}

type GroundScene = RoadsideScene & BoardScene & Site & Land & GroundLists & Shadows & { stripes: readonly Stripe[] };

/**
 * Paints from the bottom up: each step covers what the earlier ones left, so the order of the
 * calls is the order of the layers.
 */
export function chao(scene: GroundScene, g: Context): void {
  const window = janela(scene);
  paintBase(scene, g);
  // Tufts are scattered without a look at the areas; those that fall inside one vanish when
  // `paintArea` fills it. Undergrowth must come after the areas for the same reason.
  if (!scene.rua) paintTufts(scene, g, window);
  for (const area of scene.areas) if (dentro(area.caixa, window)) paintArea(scene, g, area);
  paintUndergrowth(scene, g, window);
  paintVerge(scene, g, window);
  sombreado(scene, g, window);
  paintWater(scene, g, window);
  paintPiers(scene, g, window);
  paintStreets(scene, g, window);
  paintPitLane(scene, g, window);
  // Snow would cover them.
  if (!scene.clima.neve) paintRoadside(scene, g, window);
  paintShadows(scene, g, window);
}

function paintBase(scene: GroundScene, g: Context): void {
  const { R, rua } = scene;
  g.fillStyle = rua ? (padrao(scene.R, g, groundTextures.urbano, 1.2) ?? '#8F8D88') : (padrao(scene.R, g, turf(scene), 1.2) ?? '#5E8A3A');
  g.fillRect(0, 0, R.W, R.H);
  // Patches of soil go over the turf as a second full fill. Without a pattern the turf simply
  // stays as it is.
  const patches = rua ? null : padrao(scene.R, g, soil(scene), PATCHES);
  if (!patches) return;
  g.fillStyle = patches;
  g.fillRect(0, 0, R.W, R.H);
}

function paintArea(scene: GroundScene, g: Context, { k, p }: GroundArea): void {
  const { R } = scene;
  // The outline stays the current path: the strokes of the edge and the fill at the end all use
  // it, so no new path may begin in between.
  poli(scene.R, g, p, LIFT.area);
  const edge = Object.hasOwn(EDGES, k) ? EDGES[k] : null;
  if (edge) {
    g.lineJoin = 'round';
    g.strokeStyle = edge[1];
    // Seven strokes, with shares 1, 0.86 and so on down to 0.16, overlap and add up, so the edge
    // is darkest at the outline and fades outwards. A stroke is centred on its path, hence the 2:
    // for `mata` the widest is 3.6 m and reaches 1.8 m out. The fill then covers the inner half.
    for (let share = 1; share > 0.1; share -= 0.14) {
      g.lineWidth = 2 * share * edge[0] * R.ppm;
      g.stroke();
    }
    g.lineJoin = 'miter';
  }
  if (k === 'mata') g.fillStyle = padrao(scene.R, g, floor(scene)) ?? '#2C4A22';
  else if (k === 'asfalto') g.fillStyle = padrao(scene.R, g, groundTextures.asfaltoVelho) ?? '#5C5D61';
  else if (k === 'cais') g.fillStyle = padrao(scene.R, g, groundTextures.concreto) ?? '#9C9A94';
  else g.fillStyle = padrao(scene.R, g, lawn(scene), 1.4) ?? '#4F8433';
  g.fill();
}

function paintStreets(scene: GroundScene, g: Context, window: ScreenBox): void {
  const { R } = scene;
  const visible = scene.ruas.filter(({ caixa }) => dentro(caixa, window));
  // No step in the loop's head: the inner loop moves `i` on, by at least one. Only neighbours of
  // one colour share a path, which keeps the order of the list: colours A, A, B, A give three
  // paths.
  for (let i = 0; i < visible.length; ) {
    const { cor } = visible[i]!;
    g.beginPath();
    for (; i < visible.length && visible[i]!.cor === cor; i++) addPolygon(R, g, visible[i]!.q, LIFT.street);
    g.strokeStyle = 'rgba(52,46,30,0.25)';
    g.lineWidth = 0.8 * R.ppm;
    // Stroked before the fill, which hides the lines between the quads of a run and leaves 0.4 m
    // of rim outside.
    g.stroke();
    g.fillStyle = cor;
    g.fill();
  }
}

function paintPitLane(scene: GroundScene, g: Context, window: ScreenBox): void {
  const { R, pit, pitLinha } = scene;
  if (pitLinha.length < 2) return;
  g.fillStyle = padrao(scene.R, g, groundTextures.asfalto) ?? '#46474C';
  g.beginPath();
  for (const { q, caixa } of pit) if (dentro(caixa, window)) addPolygon(R, g, q, LIFT.pit);
  g.fill();
  g.strokeStyle = 'rgba(240,240,240,0.7)';
  // Below about 7 pixels per metre the line would get thinner than a pixel.
  g.lineWidth = Math.max(1, 0.14 * R.ppm);
  g.setLineDash([1.5 * R.ppm, 1.5 * R.ppm]);
  g.beginPath();
  // The whole line is drawn, not just the part in the window: dashes count from the start of a
  // path, so they meet from tile to tile.
  for (const { x, z } of pitLinha) {
    const at = R.toScreen(x, 0, z);
    g.lineTo(at.x, at.y);
  }
  g.stroke();
  // The roadside is painted next on the same context, and its strokes would come out dashed.
  g.setLineDash([]);
}
