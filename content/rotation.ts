// Turns the race circuits so that they leave the start line straight up the screen.

import type { Circuitos } from './circuitos.ts';

/** Cosine and sine for each circuit: of -135 degrees less the heading at its start line. */
export const GIRO: Record<string, readonly [number, number]> = {
  cota: [-0.99237914740751, 0.12322186409377],
  interlagos: [-0.86244261824284, -0.506154848083503],
  spa: [-0.999737603561408, 0.02290685542133],
  silverstone: [0.998943082968048, -0.045964301259695],
  zandvoort: [0.383446872093594, 0.923562935744846],
  monza: [-0.629668600516061, -0.776863857779563],
  'yas-marina': [0.439907133597893, 0.898043269452918],
  imola: [0.794407611657318, -0.60738500684567],
};

export function giraEixo(circuits: Circuitos): void {
  for (const [id, giro] of Object.entries(GIRO)) {
    const circuit = circuits[id];
    if (!circuit || circuit.giro) continue;
    const [cos, sin] = giro;
    circuit.control = circuit.control.map((p) => ({ ...p, x: p.x * cos - p.z * sin, z: p.x * sin + p.z * cos }));
    circuit.giro = giro;
  }
}
