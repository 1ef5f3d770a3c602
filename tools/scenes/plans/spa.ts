// Deep forest on both sides, meadows between it, a village of small houses.

import type { Plan } from '../plan.ts';

export const spa: Plan = {
  id: 'spa',
  facts: {
    tipo: 'permanent',
    placa: { text: 'SPA-FRANCORCHAMPS', color: '#C8102E' },
    bandeira: 'BE',
    clima: ['nublado', 'garoa', 'chuva', 'sol'],
    fauna: ['corvo', 'pombo'],
    arqTemp: ['La Source', 'Les Combes'],
    nome: 'SPA-FRANCORCHAMPS',
  },
  compose(land) {
    for (const s of [0.965, 0.015, 0.08]) land.stand([s, s + 0.035], 'outside', 32);
    land.stand([0.2, 0.23], 'outside', 32);
    land.stand([0.46, 0.49], 'outside', 32);
    land.houses([0.84, 0.96], 'outside', 36, 13, [5.1, 9]);
    land.houses([0.85, 0.95], 'outside', 52, 14, [5.1, 9]);
    land.houses([0.96, 1.1], 'outside', 54, 14, [5.1, 13.1]);

    land.ground('asfalto', [0.93, 1.05], 'inside', [22.5, 32], 0.5);
    land.ground('mata', [0.07, 0.83], 'outside', [22.5, 90], 3);
    land.ground('mata', [0.08, 0.36], 'inside', [23, 60], 3);
    land.ground('mata', [0.48, 0.92], 'inside', [23, 60], 3);
    land.ground('grama', [0.36, 0.48], 'inside', [22.5, 60], 3);
    land.ground('grama', [0.83, 0.97], 'outside', [22.5, 70], 4);
    land.street('residential', [0.83, 1.1], 'outside', 50);
    land.street('track', [0.1, 0.4], 'outside', 26);
    land.way('path', [[0.5, 24], [0.52, 40], [0.56, 44], [0.6, 30]], 'inside');

    land.trees([0.09, 0.83], 'outside', [29, 48], 7.5, [0.95, 1.4]);
    land.trees([0.08, 0.36], 'inside', [29, 44], 8, [0.95, 1.4]);
    land.trees([0.48, 0.92], 'inside', [29, 44], 8, [0.95, 1.4]);
    land.trees([0.84, 0.96], 'outside', [31, 70], 16, [0.8, 1.1]);
  },
};
