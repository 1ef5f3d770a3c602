// Turns the race circuits so that they leave the start line straight up the screen.

import { CIRCUITS } from './circuits/circuits.ts';
import type { CircuitTable } from './circuits/line.ts';

export function giraEixo(circuits: CircuitTable): void {
  for (const { line, turn } of CIRCUITS) {
    const circuit = circuits[line.id];
    if (!circuit || circuit.giro) continue;
    const [cos, sin] = turn;
    circuit.control = circuit.control.map((p) => ({ ...p, x: p.x * cos - p.z * sin, z: p.x * sin + p.z * cos }));
    circuit.giro = turn;
  }
}
