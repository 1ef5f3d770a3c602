// The circuits' scenery: gives a race on a real circuit the place around its road.

import type { Track } from '../sim/track.ts';
import { Cenario } from './scenery.ts';
import { girarCena } from './turn.ts';
import type { SceneView } from './view.ts';
import { fetchLayer } from './warm-up.ts';
import { CLIMAS } from './weather/weather.ts';

/** The scenery of a track, null when it names no scene or the scene fails. */
function criar(R: SceneView, track: Track): Cenario | null {
  const scenes = globalThis.ZNK_CENAS;
  const id = track.def.cena;
  if (!scenes || !Object.hasOwn(scenes, id)) return null;
  const circuit = globalThis.ZNK_CIRCUITOS?.[track.def.circuito];
  const scene = scenes[id]!;
  girarCena(scene, circuit?.giro);
  void fetchLayer();
  try {
    return new Cenario(R, track, scene, circuit);
  } catch (error) {
    console.error('cenário', error);
    return null;
  }
}

export const cenario = { criar, CLIMAS };
export type CircuitScenery = typeof cenario;
