// A marina in the desert: harbour water and quays, wide paved areas, one great open roof.

import type { Plan } from '../plan.ts';

export const yasMarina: Plan = {
  id: 'yas-marina',
  facts: {
    tipo: 'permanent',
    placa: { text: 'YAS MARINA', color: '#00732F' },
    bandeira: 'AE',
    clima: ['sol'],
    fauna: ['gaivota', 'pombo'],
    arqTemp: ['Curva 1', 'Hotel'],
    nome: 'YAS MARINA',
  },
  compose(land) {
    land.stand([0.97, 1.01], 'outside', 32);
    land.stand([0.24, 0.28], 'outside', 32);
    land.house(0.52, 'outside', 34, 70, 26, 13.9, 'telhado');
    land.houses([0.3, 0.44], 'outside', 40, 26, [5.3, 12]);
    land.houses([0.66, 0.78], 'inside', 40, 26, [5.3, 10]);

    land.ground('asfalto', [0.9, 1.1], 'outside', [22.5, 44], 0);
    land.ground('asfalto', [0.93, 1.06], 'inside', [22.5, 34], 0);
    land.ground('asfalto', [0.1, 0.44], 'outside', [24, 40], 0);
    land.ground('cais', [0.44, 0.9], 'outside', [22.5, 33], 0);
    land.ground('cais', [0.5, 0.84], 'inside', [22.5, 30], 0);
    land.shore([0.44, 0.9], 'outside', [33, 90]);
    land.shore([0.52, 0.62], 'inside', [30, 60]);
    land.street('pedestrian', [0.46, 0.88], 'outside', 28);

    land.row([0.46, 0.9], 'outside', 31, 16, 0.9);
    land.row([0.1, 0.44], 'outside', 31, 15, 0.9);
    land.trees([0.08, 0.5], 'inside', [30, 42], 17, [0.8, 1]);
  },
};
