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
    land.stand(0.01, 'outside', 36);
    land.stand(0.05, 'outside', 34);
    land.stand(0.15, 'outside', 34);
    land.stand(0.655, 'outside', 40);
    land.stand(0.72, 'outside', 34);
    land.house(0.95, 'outside', 33, 34, 12, 9);
    land.house(0.42, 'outside', 36, 22, 12, 6.5);
    land.house(0.985, 'outside', 36, 14, 14, 13.6);
    land.house(0.82, 'outside', 34, 20, 10, 7);

    land.ground('asfalto', [0.92, 1.08], 'outside', [23, 31]);
    land.ground('asfalto', [0.64, 0.74], 'outside', [23, 31], 0.5);
    land.ground('asfalto', [0.4, 0.44], 'outside', [23, 36], 1);
    land.ground('grama', [0.09, 0.24], 'outside', [22.5, 31], 1);
    land.ground('grama', [0.46, 0.6], 'outside', [22.5, 30], 1);
    for (const s of [0.2, 0.26, 0.32, 0.37, 0.49, 0.53, 0.58, 0.78, 0.87, 0.91]) land.patch('mata', s, 'outside', 31, 10, 5);
    for (const s of [0.22, 0.3, 0.42, 0.48, 0.54, 0.6]) land.patch('mata', s, 'inside', 29, 7, 3.5);
    land.pond(0.29, 'outside', 45, 20, 11);

    land.street('service', [0.17, 0.4], 'outside', 26);
    land.street('service', [0.45, 0.63], 'outside', 25.5);
    land.street('service', [0.75, 0.92], 'outside', 25.5);
    land.street('footway', [0.92, 1.18], 'outside', 29.5);
    land.way('footway', [[0.035, 29], [0.035, 64]], 'outside');
    land.way('footway', [[0.125, 29], [0.125, 64]], 'outside');
    land.way('service', [[0.43, 26], [0.43, 60], [0.45, 90]], 'outside');

    land.trees([0.17, 0.4], 'outside', [29, 62], 15, [0.86, 1.2]);
    land.trees([0.45, 0.64], 'outside', [29, 62], 15, [0.86, 1.2]);
    land.trees([0.75, 0.93], 'outside', [29, 55], 15, [0.86, 1.35]);
    land.trees([0.18, 0.95], 'inside', [29, 42], 14, [0.86, 1.2]);
  },
};
