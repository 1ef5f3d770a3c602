// `node tools/run.mjs circuits/generate [ID …]`: writes circuit records anew. A changed point changes races.

import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import type { CircuitDef } from '../../content/circuitos.ts';
import { CIRCUITS } from '../../content/circuits/circuits.ts';
import { roundExact } from '../../maths/numbers.ts';
import { recordFile } from './checker.ts';
import { fit, type FittedLap } from './fit.ts';
import { heights } from './heights.ts';
import { LAYOUTS } from './layouts.ts';
import type { Design } from './plan.ts';
import { settle } from './settle.ts';
import { sourceLine } from './source-line.ts';
import { TARGETS } from './targets.ts';
import { texts } from './texts.ts';

/** A real centreline of `lines/`. */
interface RealLine {
  points: [east: number, north: number][];
  elevation: number[];
  elevationSource: string;
}

const ids = process.argv.slice(2);
for (const id of ids.length ? ids : Object.keys(LAYOUTS)) {
  const design: Design = { ...TARGETS[id]!, ...LAYOUTS[id]! };
  // the game turns a circuit by a constant: the road leaves the start line to suit it
  const turn = CIRCUITS.find(({ line }) => line.id === id)?.turn;
  if (turn) design.heading = ((405 - (Math.atan2(turn[1], turn[0]) * 180) / Math.PI) % 360) - 180;

  const file = `tools/circuits/lines/${id}.json`;
  const real: RealLine | undefined = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
  const lap = fit(design, sourceLine(design.sketch ?? real!.points));
  const { control, cost } = settle(id, lap);
  writeRecord({
    id,
    nome: design.nome,
    cidade: design.cidade,
    pais: design.pais,
    tipo: design.tipo,
    real: design.real,
    sentido: design.sentido,
    comprimentoOficial: design.officialLength,
    comprimento: design.comprimento,
    // credits follow the first semicolon
    ...texts(design, real?.elevationSource.split('; ').slice(1).join('; ')),
    control,
    elev: heights(id, lap, real?.elevation),
    curvas: design.curvas.map(([nome, place, s]) => ({ nome, s: s ?? roundExact(lapFraction(lap, place!), 4) })),
    setores: design.setores,
  });
  console.log(`${id}: lap ${lap.cost.toFixed(0)}, start ${cost.toFixed(1)} (0 is best)`);
}

function lapFraction({ plan, bendsAt }: FittedLap, place: number): number {
  const [from, to] = bendsAt[Math.floor(place)]!;
  return (from + (to - from) * (place % 1)) / plan.length;
}

/** One line for each field, so that changes can be read. */
function writeRecord(record: CircuitDef): void {
  const lines = Object.entries(record)
    .filter(([, value]) => value !== undefined)
    .map(([field, value]) => `  ${JSON.stringify(field)}: ${JSON.stringify(value)}`);
  writeFileSync(recordFile(record.id), `{\n${lines.join(',\n')}\n}\n`);
}
