// Town houses with gardens up to the fence, and a river along the back of the lap.

import type { Plan } from '../plan.ts';

export const imola: Plan = {
  id: 'imola',
  facts: {
    tipo: 'permanent',
    placa: { text: 'IMOLA', color: '#008C45' },
    bandeira: 'IT',
    clima: ['sol', 'sol', 'nublado'],
    fauna: ['pombo', 'corvo'],
    arqTemp: ['Tosa', 'Rivazza'],
    nome: 'IMOLA',
  },
  compose(land) {
    land.stand([0.96, 1.0], 'outside', 32);
    land.stand([0.01, 0.05], 'outside', 32);
    land.stand([0.3, 0.34], 'outside', 32);
    land.stand([0.76, 0.79], 'outside', 32, 8, 6);
    land.houses([0.36, 0.74], 'outside', 33, 15, [5, 11.4]);
    land.houses([0.82, 0.95], 'outside', 33, 15, [3.2, 9]);

    land.ground('grama', [0.35, 0.75], 'outside', [22.5, 46], 1);
    land.ground('grama', [0.8, 0.96], 'outside', [22.5, 46], 1);
    land.ground('asfalto', [0.94, 1.07], 'inside', [22.5, 32], 0.5);
    land.ground('mata', [0.1, 0.3], 'inside', [23, 50], 4);
    land.ground('mata', [0.4, 0.6], 'inside', [24, 44], 4);
    land.shore([0.05, 0.3], 'outside', [33, 52], 2);
    land.street('residential', [0.35, 0.95], 'outside', 48);
    land.street('footway', [0.06, 0.3], 'outside', 30);
    for (const s of [0.4, 0.47, 0.54, 0.61, 0.68, 0.85, 0.91]) land.way('footway', [[s, 24], [s, 48]], 'outside');

    land.trees([0.36, 0.95], 'outside', [29.5, 31], 15, [0.8, 1.05]);
    land.row([0.06, 0.3], 'outside', 28.8, 14, 1.1);
    land.trees([0.08, 0.62], 'inside', [29, 46], 10);
    land.trees([0.7, 0.92], 'inside', [29, 40], 13);
  },
};
