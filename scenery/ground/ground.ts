// The lowest layer of a ground tile: grass, woods, water, streets, shadows.

import type { Context } from '../../render/view.ts';
import { addPoli, dentro, type ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';
import type { GroundArea } from './areas.ts';
import { floor, paintTufts, paintUndergrowth } from './plants.ts';
import { paintRoadside } from './roadside/roadside.ts';
import { paintVerge } from './roadside/verge.ts';
import { slopes } from './shading.ts';
import { paintShadows } from './shadows.ts';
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
export function prepareGround(scene: Cenario): void {
  slopes(scene);
  if (!scene.rua) for (const picture of [turf, lawn, soil, floor]) picture(scene);
}

export function chao(scene: Cenario, g: Context): void {
  const window = scene.janela();
  paintBase(scene, g);
  if (!scene.rua) paintTufts(scene, g, window);
  for (const area of scene.areas) if (dentro(area.caixa, window)) paintArea(scene, g, area);
  paintUndergrowth(scene, g, window);
  paintVerge(scene, g, window);
  scene.sombreado(g, window);
  paintWater(scene, g, window);
  paintStreets(scene, g, window);
  paintPitLane(scene, g, window);
  // Snow would cover them.
  if (!scene.clima.neve) paintRoadside(scene, g, window);
  paintShadows(scene, g, window);
}

function paintBase(scene: Cenario, g: Context): void {
  const { R, tex, rua } = scene;
  g.fillStyle = rua ? (scene.padrao(g, tex.urbano, 1.2) ?? '#8F8D88') : (scene.padrao(g, turf(scene), 1.2) ?? '#5E8A3A');
  g.fillRect(0, 0, R.W, R.H);
  const patches = rua ? null : scene.padrao(g, soil(scene), PATCHES);
  if (!patches) return;
  g.fillStyle = patches;
  g.fillRect(0, 0, R.W, R.H);
}

function paintArea(scene: Cenario, g: Context, { k, p }: GroundArea): void {
  const { R, tex } = scene;
  scene.poli(g, p, LIFT.area);
  const edge = Object.hasOwn(EDGES, k) ? EDGES[k] : null;
  if (edge) {
    g.lineJoin = 'round';
    g.strokeStyle = edge[1];
    for (let share = 1; share > 0.1; share -= 0.14) {
      g.lineWidth = 2 * share * edge[0] * R.ppm;
      g.stroke();
    }
    g.lineJoin = 'miter';
  }
  if (k === 'mata') g.fillStyle = scene.padrao(g, floor(scene)) ?? '#2C4A22';
  else if (k === 'asfalto') g.fillStyle = scene.padrao(g, tex.asfaltoVelho) ?? '#5C5D61';
  else if (k === 'cais') g.fillStyle = scene.padrao(g, tex.concreto) ?? '#9C9A94';
  else g.fillStyle = scene.padrao(g, lawn(scene), 1.4) ?? '#4F8433';
  g.fill();
}

function paintStreets(scene: Cenario, g: Context, window: ScreenBox): void {
  const { R } = scene;
  const visible = scene.ruas.filter(({ caixa }) => dentro(caixa, window));
  for (let i = 0; i < visible.length; ) {
    const { cor } = visible[i];
    g.beginPath();
    for (; i < visible.length && visible[i].cor === cor; i++) addPoli(R, g, visible[i].q, LIFT.street);
    g.strokeStyle = 'rgba(52,46,30,0.25)';
    g.lineWidth = 0.8 * R.ppm;
    g.stroke();
    g.fillStyle = cor;
    g.fill();
  }
}

function paintPitLane(scene: Cenario, g: Context, window: ScreenBox): void {
  const { R, pit, pitLinha, tex } = scene;
  if (pitLinha.length < 2) return;
  g.fillStyle = scene.padrao(g, tex.asfalto) ?? '#46474C';
  g.beginPath();
  for (const { q, caixa } of pit) if (dentro(caixa, window)) addPoli(R, g, q, LIFT.pit);
  g.fill();
  g.strokeStyle = 'rgba(240,240,240,0.7)';
  g.lineWidth = Math.max(1, 0.14 * R.ppm);
  g.setLineDash([1.5 * R.ppm, 1.5 * R.ppm]);
  g.beginPath();
  for (const { x, z } of pitLinha) {
    const at = R.toScreen(x, 0, z);
    g.lineTo(at.x, at.y);
  }
  g.stroke();
  g.setLineDash([]);
}
