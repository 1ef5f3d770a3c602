// Open dry grass on a hill, a few trees, high stands at the first corner and around the stadium.

import type { Plan } from '../plan.ts';

export const cota: Plan = {
  id: 'cota',
  facts: {
    tipo: 'permanent',
    placa: { text: 'CIRCUIT OF THE AMERICAS', color: '#BF0A30' },
    bandeira: 'US',
    clima: ['sol', 'sol', 'nublado'],
    fauna: ['urubu', 'pombo'],
    arqTemp: ['Curva 1', 'Estádio'],
    nome: 'CIRCUIT OF THE AMERICAS',
  },
  compose(land) {
    land.stand([0.015, 0.065], 'outside', 32);
    land.stand([0.11, 0.15], 'outside', 32);
    land.stand([0.69, 0.73], 'outside', 32);
    land.houses([0.94, 1], 'outside', 33, 20, [6.5, 13.6]);

    land.ground('asfalto', [0.93, 1.07], 'outside', [22.5, 31], 1);
    land.ground('asfalto', [0.62, 0.74], 'outside', [22.5, 30], 1);
    land.ground('asfalto', [0.36, 0.41], 'outside', [24, 40], 2);
    land.ground('grama', [0.07, 0.18], 'outside', [22.5, 60], 6);
    land.ground('grama', [0.45, 0.6], 'inside', [22.5, 34], 4);
    for (const s of [0.22, 0.31, 0.52, 0.56, 0.8]) land.patch('mata', s, 'outside', 38, 14, 7);
    for (const s of [0.25, 0.48, 0.9]) land.patch('mata', s, 'inside', 36, 9, 6);
    land.pond(0.34, 'outside', 52, 22, 12);

    land.street('service', [0.16, 0.62], 'outside', 25.5);
    land.street('footway', [0.02, 0.16], 'outside', 29);
    land.way('footway', [[0.02, 29], [0.02, 60]], 'outside');
    land.way('service', [[0.4, 26], [0.41, 60], [0.44, 90]], 'outside');

    land.trees([0.2, 0.34], 'outside', [31, 70], 15, [0.86, 1.2]);
    land.trees([0.5, 0.6], 'outside', [30, 70], 14, [0.86, 1.2]);
    land.trees([0.76, 0.9], 'outside', [31, 60], 17, [0.86, 1.35]);
    land.trees([0.2, 0.95], 'inside', [31, 44], 21, [0.86, 1.2]);
  },
};
