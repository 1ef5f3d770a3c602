// `node tools/run.mjs scenes/generate [ID …]`: writes the scenes of the circuits anew from their plans.

import { writeFileSync } from 'node:fs';
import { composeScene } from './compose.ts';
import { PLANS } from './plans.ts';

const HEADER = `// Written by tools/scenes from the plan of this circuit: change the plan, not this file.
// The scene is only drawn; no race depends on it. It credits no map: everything here was composed for the game.
`;

const wanted = process.argv.slice(2);
for (const plan of PLANS) {
  const { id } = plan;
  if (wanted.length > 0 && !wanted.includes(id)) continue;
  const scene = composeScene(plan);
  const rows = Object.entries(scene).map(([key, value]) => `  ${key}: ${listed(value)},\n`);
  writeFileSync(
    `content/circuits/${id}/scene.ts`,
    `${HEADER}\nimport type { SceneDef } from '../scene.ts';\n\nexport const scene: SceneDef = {\n${rows.join('')}};\n`,
  );
  console.log(id.padEnd(12), `${scene.predios.length} houses, ${scene.arquibancadas.length} stands, ${scene.arvores.length} trees`);
}

/** One thing a line, so that a changed plan shows in the history. */
function listed(value: unknown): string {
  if (!Array.isArray(value) || typeof value[0] !== 'object') return JSON.stringify(value);
  return `[\n${value.map((thing) => `    ${JSON.stringify(thing)},\n`).join('')}  ]`;
}
