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
    land.stand(0.99, 'outside', 60);
    land.stand(0.26, 'outside', 46);
    land.house(0.14, 'outside', 34, 70, 24, 13.9, 'telhado');
    land.houses([0.03, 0.12], 'outside', 42, 26, [5.3, 12]);
    land.houses([0.17, 0.23], 'outside', 40, 24, [5.3, 10]);
    land.house(0.95, 'inside', 34, 50, 12, 9);
    land.house(0.1, 'inside', 36, 24, 14, 8);

    land.ground('cais', [0.28, 0.92], 'outside', [22.5, 32]);
    land.ground('cais', [0.28, 0.88], 'inside', [22.5, 29]);
    land.ground('asfalto', [0.92, 1.04], 'outside', [22.5, 46]);
    land.ground('asfalto', [0.93, 1.06], 'inside', [22.5, 34]);
    land.ground('cais', [0.04, 0.26], 'outside', [26, 60]);
    for (let s = 0.045; s < 0.25; s += 0.036) land.ground('grama', [s, s + 0.026], 'outside', [28, 32]);
    for (let s = 0.46; s < 0.9; s += 0.05) land.ground('grama', [s, s + 0.03], 'outside', [24, 26]);
    land.shore([0.27, 0.93], 'outside', [32, 130]);
    land.shore([0.3, 0.4], 'inside', [29, 50]);
    land.shore([0.56, 0.8], 'inside', [29, 50]);
    land.street('footway', [0.03, 0.26], 'outside', 35);

    land.row([0.04, 0.26], 'outside', 30, 9, 0.95);
    land.row([0.27, 0.93], 'outside', 29, 10, 0.9);
    land.row([0.92, 1.04], 'outside', 50, 10, 0.95);
    land.trees([0.06, 0.28], 'inside', [29, 46], 11, [0.8, 1]);
  },
};
