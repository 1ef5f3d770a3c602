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
    for (const s of [0.96, 0.01, 0.3, 0.36, 0.57, 0.7]) land.stand([s, s + 0.035], 'outside', 32);
    for (const s of [0.1, 0.82]) land.stand([s, s + 0.025], 'outside', 32, 8, 6);
    land.houses([0.16, 0.3], 'outside', 40, 24, [5.2, 12]);
    land.house(0.0, 'inside', 34, 60, 14, 9);

    land.ground('asfalto', [0.9, 1.05], 'inside', [22.5, 34], 0);
    land.ground('asfalto', [0.13, 0.32], 'outside', [24, 38], 0);
    land.ground('asfalto', [0.4, 0.56], 'outside', [25, 44], 0);
    land.ground('asfalto', [0.62, 0.8], 'inside', [25, 40], 0);
    land.ground('asfalto', [0.2, 0.34], 'inside', [28, 44], 0);
    land.ground('grama', [0.32, 0.4], 'outside', [22.5, 60], 0);
    land.ground('grama', [0.56, 0.9], 'outside', [22.5, 46], 0);
    land.ground('grama', [0.05, 0.2], 'inside', [22.5, 40], 0);
    land.ground('grama', [0.36, 0.62], 'inside', [22.5, 40], 0);
    land.street('service', [0.56, 0.9], 'outside', 27);
    land.street('pista', [0.42, 0.55], 'inside', 34);

    land.row([0.12, 0.32], 'outside', 39, 10, 1.1);
    land.row([0.58, 0.72], 'outside', 33, 9, 1.1);
    land.row([0.74, 0.94], 'outside', 31, 9, 1.05);
    land.row([0.4, 0.56], 'outside', 46, 10, 1.2);
  },
};
