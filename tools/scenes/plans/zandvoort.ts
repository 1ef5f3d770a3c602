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
    land.stand(0.975, 'outside', 44);
    land.house(0.98, 'inside', 34, 44, 9, 9.6);
    land.house(0.87, 'outside', 36, 12, 8, 5.6);
    land.house(0.46, 'outside', 42, 10, 8, 5.6);

    land.ground('asfalto', [0.93, 1.05], 'inside', [22.5, 32]);
    for (let s = 0.03; s < 0.94; s += 0.035) {
      land.patch('mata', s, 'outside', 28.5 + 30 * ((s * 17) % 0.2), 13, 5.5);
      land.patch('mata', s + 0.017, 'inside', 28.5, 11, 5);
    }
    for (let s = 0.1; s < 0.93; s += 0.08) land.patch('mata', s, 'outside', 48, 18, 9);
    for (let s = 0.06; s < 0.93; s += 0.06) land.patch('grama', s, 'outside', 36, 9, 4);
    for (const s of [0.1, 0.33, 0.41, 0.52, 0.84, 0.9]) land.pond(s, 'outside', 36, 13, 6);
    for (const s of [0.3, 0.66, 0.88]) land.pond(s, 'inside', 31, 9, 4);
    land.street('path', [0.08, 0.5], 'outside', 25.5);
    land.street('cycleway', [0.5, 0.95], 'outside', 43);
    land.street('path', [0.83, 0.95], 'outside', 26);
    land.way('path', [[0.36, 25], [0.37, 44], [0.35, 70]], 'outside');

    land.trees([0.04, 0.94], 'outside', [29, 56], 19, [0.8, 0.9]);
    land.trees([0.08, 0.94], 'inside', [29, 44], 19, [0.8, 0.9]);
  },
};
