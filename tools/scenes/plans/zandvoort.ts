// Dunes by the sea: sand under thin grass, low scrub, ponds, hardly a building.

import type { Plan } from '../plan.ts';

export const zandvoort: Plan = {
  id: 'zandvoort',
  facts: {
    tipo: 'permanent',
    placa: { text: 'ZANDVOORT', color: '#F36C21' },
    bandeira: 'NL',
    clima: ['sol', 'nublado', 'garoa', 'sol'],
    fauna: ['gaivota', 'pombo'],
    arqTemp: ['Strandbocht', 'Zeebocht'],
    nome: 'ZANDVOORT',
  },
  compose(land) {
    land.stand([0.965, 1.0], 'outside', 32);
    land.house(0.02, 'inside', 34, 44, 10, 9.6);
    land.house(0.07, 'inside', 34, 18, 10, 5.6);

    land.ground('asfalto', [0.95, 1.08], 'inside', [22.5, 32], 0.5);
    for (let s = 0.1; s < 0.95; s += 0.045) {
      land.patch('mata', s, 'outside', 30, 13, 6);
      land.patch('mata', s + 0.02, 'inside', 31, 11, 6);
    }
    for (let s = 0.12; s < 0.95; s += 0.11) land.patch('grama', s, 'outside', 44, 16, 8);
    for (const s of [0.18, 0.37, 0.57, 0.78]) land.pond(s, 'outside', 46, 15, 9);
    for (const s of [0.3, 0.64]) land.pond(s, 'inside', 38, 12, 6);
    land.street('path', [0.1, 0.5], 'outside', 37);
    land.street('cycleway', [0.55, 0.95], 'outside', 39);
    land.way('path', [[0.2, 25], [0.23, 40], [0.3, 48], [0.34, 27]], 'inside');

    land.trees([0.1, 0.95], 'outside', [30, 52], 14, [0.8, 0.9]);
    land.trees([0.1, 0.95], 'inside', [30, 44], 16, [0.8, 0.9]);
  },
};
