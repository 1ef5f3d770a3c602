// What the scenery lays over a finished frame.

import type { Context } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { Cenario } from '../scenery.ts';
import { drawNightLights } from '../weather/night.ts';
import { drawCloudShadows, drawTint } from '../weather/overlays.ts';
import { chamadaCurva } from './callout.ts';

/**
 * Calls run in paint order, so each step lies over the ones before it.
 */
export function depois(scene: Cenario, g: Context, race: Race, hero: Vehicle, dt: number): void {
  const { clima, R } = scene;
  // A throw ends only its own step, and the later ones still draw. The frame counts once towards
  // the guard's limit, however many steps fail, and each name logs only its first fault.
  const step = (name: string, draw: () => void): void => scene.guard.run(name, draw, g);
  if (R.quality > 0 && clima.nuvens > 0.2 && clima.sombra > 0.05) step('nuvens', () => drawCloudShadows(scene, g));
  step('desenhaAvesVoo', () => scene.desenhaAvesVoo(g));
  step('aircraft', () => scene.aircraft(g, dt));
  step('desenhaPortico', () => scene.desenhaPortico(g, race));
  step('tom', () => drawTint(scene, g));
  // After the tint, which would otherwise be laid over the lights too.
  if (clima.noite) step('luzes', () => drawNightLights(scene, g, race));
  if (clima.chuva > 0) step('chover', () => scene.chover(g, dt));
  if (clima.neve) step('nevar', () => scene.nevar(g, dt));
  if (clima.raios) step('trovejar', () => scene.trovejar(g, dt));
  step('nevoa', () => scene.nevoa(g));
  // Last, so that neither tint nor fog covers the name; with `dt` 0 it draws nothing.
  step('chamadaCurva', () => chamadaCurva(scene, g, hero, dt));
}
