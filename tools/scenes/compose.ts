// The scene of a circuit as it is stored, from its plan.

import { circuitos, type CircuitDef } from '../../content/circuitos.ts';
import { pistaLivre } from '../../content/pista-livre.ts';
import type { Place, SceneDef } from '../../content/circuits/scene.ts';
import { girarCena } from '../../scenery/turn.ts';
import { Land } from './land.ts';
import { Lap } from './lap.ts';
import type { Plan } from './plan.ts';

export function composeScene({ id, facts, compose }: Plan): SceneDef {
  const circuit = circuitos[id]!;
  const lap = new Lap(circuit);
  const land = new Land(lap);
  compose(land);
  const { chao, agua, ruas, cercas, predios, arquibancadas, arvores } = land.settled();
  const back = unturned(circuit.giro ?? [1, 0]);
  const flat = <Thing extends { p: Place[] }>(things: Thing[]): Thing[] => things.map((thing) => ({ ...thing, p: thing.p.map(back) }));
  const { tipo, placa, bandeira, arqTemp, nome, fauna, clima } = facts;
  const scene: SceneDef = {
    fonte: 'Composed by tools/scenes; heights of the ground from the circuit record.',
    ...(tipo && { tipo }),
    predios: flat(predios).map((house) => ({ ...house, h: Math.round(house.h * 10) / 10 })),
    arquibancadas: flat(arquibancadas),
    chao: flat(chao),
    agua: flat(agua),
    ruas: flat(ruas),
    arvores: arvores.map(([x, z, scale]) => [...back([x, z]), scale]),
    cercas: flat(cercas),
    pitLane: [],
    fauna,
    clima,
    ...(placa && { placa }),
    ...(bandeira && { bandeira }),
    ...(arqTemp && { arqTemp }),
    ...(nome && { nome }),
  };
  for (const kind of ['predios', 'arquibancadas', 'arvores'] as const) {
    Object.assign(scene, { [kind]: scene[kind].filter((thing) => hasRoom(lap, { [kind]: [thing] }, circuit.giro)) });
  }
  return scene;
}

/** Whether the game, which pushes things off the road, keeps a thing as it is stored: beside the usual road and beside that of a full field. */
function hasRoom({ track, widest }: Lap, thing: Partial<SceneDef>, giro: CircuitDef['giro']): boolean {
  const turned = structuredClone(thing) as SceneDef;
  girarCena(turned, giro);
  return [track.halfWidth, widest].every((halfWidth) => {
    const { _pistaLivre } = pistaLivre.limpa({ pts: track.pts, halfWidth }, turned) as { _pistaLivre?: { removidos: number } };
    return _pistaLivre?.removidos === 0;
  });
}

/** Back to the plane in which circuit records are stored, to the nearest 0.1 m. */
function unturned([c, s]: readonly [number, number]): (p: Place) => Place {
  const tenth = (metres: number): number => Math.round(metres * 10) / 10 + 0;
  return ([x, z]) => [tenth(x * c + z * s), tenth(z * c - x * s)];
}
