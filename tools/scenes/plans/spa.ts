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
    for (const s of [0.97, 0.015, 0.06]) land.stand(s, 'outside', 36);
    land.stand(0.2, 'outside', 40);
    land.stand(0.62, 'outside', 34);
    land.houses([0.76, 0.965], 'outside', 36, 14, [5.1, 8]);
    land.houses([0.8, 1.08], 'outside', 54, 14, [5.1, 10]);
    land.houses([0.9, 1.0], 'outside', 70, 16, [5.1, 13.1]);

    land.ground('mata', [0.03, 0.8], 'outside', [22.8, 100], 2);
    land.ground('mata', [0.05, 0.94], 'inside', [22.8, 70], 2);
    land.ground('grama', [0.77, 1.05], 'outside', [22.5, 80], 3);
    for (const s of [0.28, 0.42]) land.patch('grama', s, 'inside', 40, 22, 12);
    for (const s of [0.15, 0.33, 0.5, 0.69]) land.patch('grama', s, 'outside', 42, 14, 9);
    land.ground('mata', [0.82, 0.94], 'outside', [23, 25]);
    land.ground('asfalto', [0.94, 1.05], 'inside', [22.5, 31]);
    land.street('residential', [0.75, 1.1], 'outside', 50);
    land.street('track', [0.07, 0.34], 'outside', 25.8);
    land.street('path', [0.46, 0.62], 'outside', 26);
    land.way('path', [[0.7, 24], [0.69, 44], [0.72, 80]], 'outside');
    land.way('footway', [[0.85, 25], [0.85, 50]], 'outside');

    land.trees([0.075, 0.78], 'outside', [28.5, 50], 7.6, [0.95, 1.4]);
    land.trees([0.05, 0.94], 'inside', [28.5, 44], 8, [0.95, 1.4]);
    land.trees([0.8, 0.97], 'outside', [29, 76], 15, [0.8, 1.1]);
  },
};
