// `node tools/run.mjs scenes/generate [ID …]`: writes the scenes of the circuits anew from their plans.

import { writeFileSync } from 'node:fs';
import { circuitos, type CircuitDef } from '../../content/circuitos.ts';
import { pistaLivre } from '../../content/pista-livre.ts';
import type { Place, SceneDef } from '../../scenery/scene-def.ts';
import { girarCena } from '../../scenery/turn.ts';
import { Land } from './land.ts';
import { Lap } from './lap.ts';
import { PLANS } from './plans.ts';

const HEADER = `// Written by tools/scenes from the plan of this circuit: change the plan, not this file.
// The scene is only drawn; no race depends on it. It credits no map: everything here was composed for the game.
`;

const wanted = process.argv.slice(2);
for (const { id, facts, compose } of PLANS) {
  if (wanted.length > 0 && !wanted.includes(id)) continue;
  const lap = new Lap(circuitos[id]);
  const land = new Land(lap);
  compose(land);
  const content = land.settled();
  const { chao, agua, ruas, cercas, predios, arquibancadas, arvores } = content;
  const back = unturned(circuitos[id].giro ?? [1, 0]);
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
    Object.assign(scene, { [kind]: scene[kind].filter((thing) => hasRoom(lap, { [kind]: [thing] }, circuitos[id].giro)) });
  }
  const name = id.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase());
  const rows = Object.entries(scene).map(([key, value]) => `  ${key}: ${listed(value)},\n`);
  writeFileSync(
    `scenery/scenes/${id}.ts`,
    `${HEADER}\nimport type { SceneDef } from '../scene-def.ts';\n\nexport const ${name}: SceneDef = {\n${rows.join('')}};\n`,
  );
  const counts = Object.keys(content).map((key) => `${key} ${scene[key as keyof typeof content].length}`);
  console.log(id.padEnd(12), counts.join(', '));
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

/** One thing a line, so that a changed plan shows in the history. */
function listed(value: unknown): string {
  if (!Array.isArray(value) || typeof value[0] !== 'object') return JSON.stringify(value);
  return `[\n${value.map((thing) => `    ${JSON.stringify(thing)},\n`).join('')}  ]`;
}
