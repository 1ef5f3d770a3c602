// `node tools/run.mjs circuits/check [--sheet FILE.svg]`: every target of the circuit records, and a drawing of them.

import { writeFileSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { centreline, checkCircuits, loaded, readRecord } from './checker.ts';
import { sheet } from './sheet.ts';
import { TARGETS } from './targets.ts';

const { values } = parseArgs({ options: { sheet: { type: 'string' } } });

const findings = checkCircuits();
for (const { circuit, what, value, target, met } of findings) {
  console.log(circuit.padEnd(18), what.padEnd(36), value, met ? '' : `NOT MET: ${target}`);
}
const missed = findings.filter((finding) => !finding.met).length;
console.log(`\n${findings.length - missed} of ${findings.length} targets met`);
// Setting the exit code instead of exiting here lets the drawing below still be written when a
// target is missed.
if (missed) process.exitCode = 1;

// The drawing starts from loaded(), so it shows each lap with its start line moved and its axis
// turned, not the points as stored.
if (values.sheet) {
  writeFileSync(values.sheet, sheet(Object.keys(TARGETS).map((id) => [id, centreline(loaded(readRecord(id)).control)])));
}
