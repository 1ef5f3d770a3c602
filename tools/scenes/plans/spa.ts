// Deep forest up to the rail on both sides, meadows between it, a village of small houses.

import { FRONT } from '../land.ts';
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
    land.startZone();
    land.stand(0.21, 'outside', 40);

    // The forest leaves room for a farm, the village at the top of the hill and the one in the valley.
    for (const stretch of [[0.075, 0.13], [0.175, 0.25], [0.345, 0.655], [0.69, 0.78]] as const) {
      land.ground('mata', stretch, 'outside', [18, 90], 1);
      land.row(stretch, 'outside', 23.9, 5, 0.85);
      land.trees(stretch, 'outside', [28, 36], 6, [1, 1.4]);
      land.trees(stretch, 'outside', [41, 54], 9, [1, 1.4]);
    }
    land.ground('mata', [0.07, 0.92], 'inside', [18, 70], 1);
    land.row([0.06, 0.94], 'inside', 23.9, 5, 0.85);
    land.trees([0.06, 0.94], 'inside', [28, 38], 6, [1, 1.4]);

    for (const stretch of [[0.14, 0.165], [0.253, 0.345], [0.775, 0.96]] as const) {
      land.houses(stretch, 'outside', FRONT.house, 12, [5.1, 5.4]);
      land.houses(stretch, 'outside', 41, 14, [5.1, 9]);
      land.trees(stretch, 'outside', [24, 62], 12, [0.8, 1]);
      // hedges from garden to garden, and along the rail
      for (let s: number = stretch[0]; s < stretch[1]; s += 0.012) {
        land.ground('mata', [s, s + 0.0015], 'outside', [19, 40]);
        land.ground('mata', [s, s + 0.009], 'outside', [18.4, 19.8]);
      }
    }
    land.way('path', [[0.14, 24], [0.135, 44], [0.12, 70]], 'outside');
    land.way('path', [[0.68, 24], [0.68, 44], [0.7, 80]], 'outside');
  },
};
