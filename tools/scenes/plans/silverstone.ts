// A flat airfield: old runways everywhere, mown grass between them, trees only in rows.

import type { Plan } from '../plan.ts';

export const silverstone: Plan = {
  id: 'silverstone',
  facts: {
    tipo: 'permanent',
    placa: { text: 'SILVERSTONE', color: '#012169' },
    bandeira: 'GB',
    clima: ['nublado', 'garoa', 'chuva', 'sol'],
    fauna: ['corvo', 'pombo'],
    arqTemp: ['Copse', 'Stowe'],
    nome: 'SILVERSTONE',
  },
  compose(land) {
    for (const s of [0.3, 0.345, 0.4, 0.58, 0.625, 0.71]) land.stand(s, 'outside', 40);
    land.stand(0.17, 'outside', 26, 32, 6);
    land.stand(0.82, 'outside', 26, 32, 6);
    land.houses([0.19, 0.29], 'outside', 42, 26, [5.2, 12]);
    land.houses([0.44, 0.57], 'outside', 44, 28, [5.2, 9]);
    land.house(0.98, 'inside', 34, 60, 14, 9);
    land.house(0.76, 'outside', 36, 24, 16, 19.2);

    land.ground('grama', [0.1, 0.98], 'outside', [22.5, 70]);
    land.ground('grama', [0.33, 0.62], 'inside', [22.5, 60]);
    land.ground('grama', [0.62, 0.95], 'inside', [22.5, 50]);
    land.ground('asfalto', [0.1, 0.33], 'outside', [25, 37]);
    land.ground('asfalto', [0.42, 0.57], 'outside', [25, 40]);
    land.ground('asfalto', [0.64, 0.7], 'outside', [24, 31]);
    land.ground('asfalto', [0.84, 0.94], 'outside', [25, 36]);
    land.ground('asfalto', [0.45, 0.62], 'inside', [26, 42]);
    land.ground('asfalto', [0.74, 0.86], 'inside', [25, 37]);
    land.ground('asfalto', [0.9, 1.04], 'inside', [22.5, 34]);
    for (const [from, to] of [[0.33, 0.42], [0.57, 0.64], [0.7, 0.84]] as const) land.ground('mata', [from, to], 'outside', [29.4, 31.4]);
    land.street('service', [0.57, 0.84], 'outside', 25.5);
    land.street('service', [0.33, 0.42], 'outside', 25.5);

    land.row([0.1, 0.32], 'outside', 39, 9, 1.1);
    land.row([0.42, 0.57], 'outside', 42, 9, 1.15);
    land.row([0.66, 0.98], 'outside', 30.5, 9, 1.05);
    land.row([0.32, 0.42], 'outside', 30.5, 9, 1.1);
    land.row([0.45, 0.62], 'inside', 44, 10, 1.1);
  },
};
