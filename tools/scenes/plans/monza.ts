// A royal park: woods up to the fence, footpaths in them, stands wherever the road allows.

import type { Plan } from '../plan.ts';

export const monza: Plan = {
  id: 'monza',
  facts: {
    tipo: 'permanent',
    placa: { text: 'MONZA', color: '#008C45' },
    bandeira: 'IT',
    clima: ['sol', 'sol', 'nublado'],
    fauna: ['pombo', 'corvo'],
    arqTemp: ['Parabolica', 'Variante del Bosco'],
    nome: 'MONZA',
  },
  compose(land) {
    for (const s of [0.96, 0.005, 0.05, 0.1, 0.145, 0.19, 0.24, 0.3, 0.36, 0.46, 0.64, 0.7, 0.86]) land.stand(s, 'outside', 30);
    land.house(0.99, 'inside', 34, 40, 10, 12);
    land.house(0.26, 'inside', 34, 24, 10, 8.7);
    land.house(0.78, 'outside', 40, 16, 14, 15.5);

    land.ground('mata', [0, 1], 'outside', [23, 90], 2);
    land.ground('mata', [0, 1], 'inside', [23, 70], 2);
    land.ground('grama', [0.94, 1.34], 'outside', [22.5, 31.5], 0.6);
    land.ground('asfalto', [0.93, 1.05], 'inside', [22.5, 33]);
    for (const s of [0.5, 0.57, 0.75, 0.81]) land.patch('grama', s, 'outside', 36, 13, 8);
    land.street('path', [0.36, 0.9], 'outside', 26.5);
    land.street('footway', [0.9, 1.34], 'outside', 27);
    land.street('path', [0.08, 0.92], 'inside', 26.5);
    land.way('path', [[0.52, 26], [0.53, 50], [0.5, 90]], 'outside');
    land.way('path', [[0.8, 26], [0.79, 50], [0.81, 90]], 'outside');
    land.way('tertiary', [[0.6, 24], [0.6, 60], [0.62, 100]], 'outside');

    land.trees([0.36, 0.98], 'outside', [28.5, 52], 8, [0.95, 1.4]);
    land.trees([0.06, 0.94], 'inside', [28.5, 46], 8.5, [0.95, 1.4]);
    land.trees([0.98, 1.36], 'outside', [47, 58], 9, [0.95, 1.4]);
  },
};
