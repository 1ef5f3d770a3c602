// Gardens with town houses behind the fence, and a river along the back of the lap.

import { FRONT } from '../land.ts';
import type { Plan } from '../plan.ts';

/**
 * Splits the outside of the lap between water and town: the river takes 0.06 to 0.29, the gardens
 * and houses follow from about 0.33 on. The inside is grass with trees and one stretch of houses.
 */
export const imola: Plan = {
  id: 'imola',
  facts: {
    tipo: 'permanent',
    placa: { text: 'IMOLA', color: '#008C45' },
    bandeira: 'IT',
    clima: ['sol', 'sol', 'nublado'],
    fauna: ['pombo', 'corvo'],
    arqTemp: ['Tosa', 'Rivazza'],
    nome: 'IMOLA',
  },
  compose(land) {
    land.startZone();
    land.stand(0.31, 'outside', 38);
    land.stand(0.765, 'outside', 30, { size: 'low' });

    land.ground('grama', [0.33, 0.96], 'outside', [13, 47], 0.5);
    land.ground('grama', [0.07, 0.93], 'inside', [13, 50], 1);
    land.ground('cais', [0.33, 0.95], 'outside', [18.4, 20.2]);
    // Size and height come from the position, not from dice, so the same row comes out on each
    // run. At 0.335, i is 335: 9 + 2 gives 11, and 3.2 + 5/6 gives about 4.03.
    for (let s = 0.335; s < 0.945; s += 0.0135) {
      const i = Math.round(s * 1000);
      land.house(s, 'outside', FRONT.house, 9 + (i % 3), 6.5, 3.2 + ((i * 7) % 10) / 6);
      // A narrow strip centred on the same fraction as the house, so it moves along with it.
      land.ground('cais', [s - 0.0012, s + 0.0012], 'outside', [19, 25]);
    }
    land.houses([0.34, 0.94], 'outside', 38, 14, [5, 11.4]);
    land.houses([0.4, 0.62], 'inside', FRONT.house, 13, [3.2, 5]);
    land.shore([0.06, 0.29], 'outside', [22.5, 46], 0.5);
    // Reaches 0.1 metres over the shore's near edge at 22.5 and 0.01 of a lap past both its ends.
    land.ground('cais', [0.05, 0.3], 'outside', [18.4, 22.6]);

    land.row([0.06, 0.3], 'outside', 49, 9, 1.1);
    land.trees([0.34, 0.94], 'outside', [33, 54], 12, [0.8, 1]);
    land.trees([0.08, 0.92], 'inside', [24.5, 46], 9, [0.8, 1.2]);
  },
};
