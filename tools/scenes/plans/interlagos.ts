// A hollow full of mixed trees with a lake in it, and the city's streets close by.

import type { Plan } from '../plan.ts';

/**
 * Alternates city and woods along the outside and puts the lake on the inside. The city holds
 * about 0.2 to 0.37 and 0.7 to 0.92, and the outside woods and scattered trees fill stretches
 * between. Only weather and fauna are given as facts; the type lets a plan leave out the rest.
 */
export const interlagos: Plan = {
  id: 'interlagos',
  facts: { clima: ['sol', 'nublado', 'garoa', 'chuva'], fauna: ['pombo', 'quero-quero', 'urubu'] },
  compose(land) {
    land.startZone();
    land.stand(0.92, 'outside', 36);
    land.stand(0.165, 'outside', 44);
    // the city begins behind the rail
    land.houses([0.2, 0.37], 'outside', 24.5, 11, [3.5, 7]);
    land.houses([0.7, 0.92], 'outside', 24.5, 11, [3.5, 8]);
    // The back row of the city: with the front row at 24.5 and this one at 48, there is room for
    // the street at 41 and the trees at 36.
    land.houses([0.2, 0.36], 'outside', 48, 15, [5, 14]);
    land.houses([0.7, 0.9], 'outside', 48, 16, [6, 16.4]);

    land.ground('mata', [0.07, 0.2], 'outside', [18.5, 60], 2);
    land.ground('mata', [0.36, 0.44], 'outside', [18.5, 46], 2);
    land.ground('mata', [0.04, 0.3], 'inside', [18.5, 60], 1);
    land.ground('mata', [0.4, 0.66], 'inside', [18.5, 40], 1);
    land.ground('mata', [0.43, 0.66], 'outside', [18.5, 40], 1);
    land.ground('mata', [0.76, 0.95], 'inside', [19, 36], 1);
    land.ground('asfalto', [0.2, 0.36], 'outside', [22.4, 48]);
    land.ground('asfalto', [0.7, 0.92], 'outside', [22.4, 48]);
    // The inside trees stop at 0.11 and start again at 0.3, just where this shore begins and ends.
    land.shore([0.11, 0.3], 'inside', [22.5, 70], 1);

    land.street('secondary', [0.19, 0.38], 'outside', 41);
    land.street('primary', [0.69, 0.9], 'outside', 41);
    // These three side streets run from 35 to 76 metres out, so they cross the long streets at 41;
    // their fractions must stay within those streets' stretches.
    land.way('residential', [[0.24, 35], [0.24, 76]], 'outside');
    land.way('residential', [[0.31, 35], [0.31, 76]], 'outside');
    land.way('residential', [[0.78, 35], [0.78, 76]], 'outside');
    land.way('pista', [[0.07, 33], [0.09, 44], [0.13, 46], [0.15, 60]], 'outside');

    land.trees([0.06, 0.15], 'outside', [24.5, 62], 6.4);
    land.trees([0.35, 0.68], 'outside', [24.5, 56], 6.4);
    land.trees([0.04, 0.11], 'inside', [24.5, 42], 6.4);
    land.trees([0.3, 0.95], 'inside', [24.5, 40], 6.4);
    land.row([0.19, 0.37], 'outside', 36, 9);
    land.row([0.7, 0.89], 'outside', 36, 9);
  },
};
