// A flat airfield: old runways everywhere, mown grass between them, trees only in rows.

import type { Plan } from '../plan.ts';

/**
 * Spreads grass around the whole lap and lays strips of runway and tarmac on it, with stands and
 * buildings along the outside. Trees come only from row calls, never scattered.
 */
export const silverstone: Plan = {
  id: 'silverstone',
  facts: {
    tipo: 'permanent',
    placa: { text: 'SILVERSTONE', color: '#012169' },
    bandeira: 'GB',
    clima: ['nublado', 'garoa', 'chuva', 'sol'],
    fauna: ['corvo', 'pombo'],
    arqTemp: ['Copse', 'Stowe'],
    nome: 'SILVERSTONE',
  },
  compose(land) {
    for (const s of [0.3, 0.345, 0.4, 0.58, 0.625, 0.71]) land.stand(s, 'outside', 40);
    land.stand(0.17, 'outside', 26, { size: 'low' });
    land.stand(0.82, 'outside', 26, { size: 'low' });
    // The houses fill the gaps in the stands: this stretch lies between those at 0.17 and 0.3, the
    // next one between 0.4 and 0.58.
    land.houses([0.19, 0.29], 'outside', 34, 26, [5.2, 12]);
    land.houses([0.44, 0.57], 'outside', 36, 28, [5.2, 9]);
    land.house(0.76, 'outside', 30, 24, 16, 19.2);

    land.ground('grama', [0, 1], 'outside', [17, 70]);
    land.ground('grama', [0, 1], 'inside', [17, 60]);
    // Called after the grass, which runs through the start as well; the other plans call it first.
    land.startZone();
    // Old runways lie across the lap, and the road was laid over them.
    for (const s of [0.115, 0.2, 0.27, 0.375, 0.44, 0.52, 0.6, 0.68, 0.77, 0.86, 0.93]) {
      // Both sides use the same fractions, so a strip seems to go on across the road, say from
      // 0.115 to 0.135. It starts at 13 metres, nearer the road than the grass at 17.
      land.ground('cais', [s, s + 0.02], 'outside', [13, 60]);
      land.ground('cais', [s, s + 0.02], 'inside', [13, 30]);
    }
    land.ground('asfalto', [0.1, 0.33], 'outside', [24, 33]);
    land.ground('asfalto', [0.42, 0.57], 'outside', [24, 34]);
    land.ground('asfalto', [0.45, 0.62], 'inside', [24, 34]);
    land.ground('asfalto', [0.74, 0.86], 'inside', [24, 34]);

    // Two metres behind the tarmac's far edge at 33; the rows at 36 keep the same distance from
    // tarmac that ends at 34.
    land.row([0.1, 0.32], 'outside', 35, 9, 1.1);
    land.row([0.42, 0.57], 'outside', 36, 9, 1.15);
    land.row([0.72, 0.98], 'outside', 26, 9, 1.05);
    land.row([0.45, 0.62], 'inside', 36, 10, 1.1);
  },
};
