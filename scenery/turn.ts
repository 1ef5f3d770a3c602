// Turns a scene as its circuit was turned, once for the life of the page.

import type { Place, SceneDef } from '../content/circuits/scene.ts';

const turned = new WeakSet<SceneDef>();

/** Turns every place of the shared scene about the origin, in place, to the nearest centimetre. */
export function girarCena(scene: SceneDef, giro: readonly [cos: number, sin: number] | undefined): void {
  if (!giro || turned.has(scene)) return;
  const [c, s] = giro;
  const turn = (p: Place | SceneDef['arvores'][number]): void => {
    const [x, z] = p;
    p[0] = centimetres(x * c - z * s);
    p[1] = centimetres(x * s + z * c);
  };
  for (const key of ['predios', 'arquibancadas', 'chao', 'agua', 'ruas', 'cercas'] as const) {
    for (const { p } of scene[key] ?? []) p?.forEach(turn);
  }
  scene.pitLane?.forEach(turn);
  scene.arvores?.forEach(turn);
  turned.add(scene);
}

function centimetres(metres: number): number {
  return Math.floor(metres * 100 + 0.5) / 100;
}
