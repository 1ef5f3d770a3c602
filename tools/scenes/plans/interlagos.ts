// A hollow full of mixed trees with a lake in it, and the city's streets close by.

import type { Plan } from '../plan.ts';

export const interlagos: Plan = {
  id: 'interlagos',
  facts: { clima: ['sol', 'nublado', 'garoa', 'chuva'], fauna: ['pombo', 'quero-quero', 'urubu'] },
  compose(land) {
    land.stand(0.958, 'outside', 60);
    land.stand(0.02, 'outside', 30, 32, 6);
    land.stand(0.165, 'outside', 44);
    land.houses([0.2, 0.37], 'outside', 41, 15, [3.5, 11]);
    land.houses([0.7, 0.9], 'outside', 41, 16, [5, 16.4]);
    land.houses([0.2, 0.36], 'outside', 58, 17, [6, 14]);

    land.ground('mata', [0.03, 0.2], 'outside', [23, 60], 3);
    land.ground('mata', [0.36, 0.44], 'outside', [23, 46], 3);
    land.ground('mata', [0.04, 0.3], 'inside', [23.5, 60], 2);
    land.ground('mata', [0.4, 0.66], 'inside', [23.5, 40], 2);
    land.ground('mata', [0.43, 0.66], 'outside', [23.5, 40], 2);
    land.ground('mata', [0.76, 0.95], 'inside', [24, 36], 2);
    land.ground('mata', [0.2, 0.36], 'outside', [22.8, 27.5], 0.6);
    land.ground('mata', [0.71, 0.88], 'outside', [22.8, 27.5], 0.6);
    land.ground('asfalto', [0.89, 1.03], 'outside', [22.5, 31]);
    land.shore([0.12, 0.29], 'inside', [27.5, 70], 1.5);

    land.street('secondary', [0.19, 0.38], 'outside', 35);
    land.street('primary', [0.69, 0.9], 'outside', 35);
    land.street('footway', [0.2, 0.37], 'outside', 29);
    land.street('footway', [0.7, 0.89], 'outside', 28.7);
    land.street('service', [0.05, 0.19], 'outside', 26);
    land.way('residential', [[0.24, 35], [0.24, 76]], 'outside');
    land.way('residential', [[0.31, 35], [0.31, 76]], 'outside');
    land.way('residential', [[0.78, 35], [0.78, 76]], 'outside');
    land.way('pista', [[0.04, 33], [0.08, 44], [0.13, 46], [0.15, 60]], 'outside');

    land.trees([0.03, 0.15], 'outside', [29, 52], 8.5);
    land.trees([0.35, 0.44], 'outside', [29, 44], 8.5);
    land.trees([0.04, 0.2], 'inside', [28.5, 42], 8.5);
    land.trees([0.4, 0.66], 'inside', [28.5, 40], 8.5);
    land.trees([0.43, 0.66], 'outside', [28.5, 40], 8.5);
    land.trees([0.76, 0.95], 'inside', [28.5, 38], 9);
    land.row([0.19, 0.37], 'outside', 29, 9);
    land.row([0.7, 0.89], 'outside', 29, 9);
  },
};
