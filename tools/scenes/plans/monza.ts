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
    for (const s of [0.0, 0.045, 0.13, 0.175, 0.22, 0.27, 0.33, 0.4, 0.55, 0.62, 0.7, 0.86, 0.95]) land.stand([s, s + 0.03], 'outside', 32);
    land.house(0.2, 'inside', 34, 40, 10, 12);
    land.house(0.26, 'inside', 34, 24, 10, 8.7);
    land.house(0.15, 'inside', 36, 12, 12, 15.5);

    land.ground('asfalto', [0.12, 0.29], 'inside', [22.5, 33], 0.5);
    land.ground('grama', [0.12, 0.3], 'outside', [22.5, 31], 1);
    land.ground('mata', [0.3, 1.12], 'outside', [23, 80], 4);
    land.ground('mata', [0.3, 1.12], 'inside', [23, 60], 4);
    land.street('path', [0.3, 0.66], 'outside', 26.5);
    land.street('footway', [0.68, 1.1], 'outside', 26.5);
    land.street('path', [0.32, 0.7], 'inside', 27);
    land.way('tertiary', [[0.5, 24], [0.5, 60], [0.52, 100]], 'outside');

    land.trees([0.3, 1.12], 'outside', [29, 52], 8.5, [0.95, 1.4]);
    land.trees([0.3, 1.12], 'inside', [29, 48], 9, [0.95, 1.4]);
    land.trees([0.12, 0.3], 'outside', [48, 60], 9, [0.95, 1.4]);
  },
};
