// A hollow full of mixed trees with a lake in it, and the city's streets close by.

import type { Plan } from '../plan.ts';

export const interlagos: Plan = {
  id: 'interlagos',
  facts: { clima: ['sol', 'nublado', 'garoa', 'chuva'], fauna: ['pombo', 'quero-quero', 'urubu'] },
  compose(land) {
    land.stand([0.95, 1.0], 'outside', 32);
    land.stand([0.01, 0.04], 'outside', 32, 9, 6);
    land.stand([0.14, 0.18], 'outside', 32);
    land.houses([0.2, 0.36], 'outside', 41, 17, [3.5, 11]);
    land.houses([0.46, 0.58], 'outside', 42, 18, [3.1, 9]);
    land.houses([0.72, 0.86], 'outside', 41, 19, [5, 16.4]);

    land.ground('mata', [0.02, 0.14], 'outside', [24, 60], 5);
    land.ground('mata', [0.36, 0.48], 'outside', [23, 50], 5);
    land.ground('mata', [0.58, 0.72], 'outside', [23, 50], 5);
    land.ground('mata', [0.4, 0.75], 'inside', [25, 40], 5);
    land.ground('asfalto', [0.87, 1.01], 'outside', [22.5, 31], 1);
    land.pond(0.3, 'inside', 62, 55, 24);

    land.street('secondary', [0.18, 0.38], 'outside', 33);
    land.street('primary', [0.7, 0.88], 'outside', 33);
    land.street('residential', [0.45, 0.6], 'outside', 34);
    land.street('service', [0.05, 0.3], 'inside', 26);
    land.way('pista', [[0.16, 28], [0.2, 48], [0.26, 38]], 'inside');
    land.street('footway', [0.88, 1.05], 'outside', 29);

    land.trees([0.03, 0.16], 'outside', [29, 50], 9);
    land.trees([0.35, 0.47], 'outside', [29, 48], 9);
    land.trees([0.58, 0.72], 'outside', [29, 48], 9);
    land.trees([0.4, 0.95], 'inside', [30, 42], 11);
    land.row([0.18, 0.36], 'outside', 29, 12);
    land.row([0.72, 0.88], 'outside', 28.8, 13);
  },
};
