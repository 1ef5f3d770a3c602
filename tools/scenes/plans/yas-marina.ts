// A marina in the desert: harbour basins between moles with palms, wide quays, one great open roof.

import { blanket } from '../brushes.ts';
import { FRONT } from '../land.ts';
import type { Plan } from '../plan.ts';

/**
 * Builds up the first quarter of the lap and turns most of the rest of the outside into harbour.
 * Basins and moles share one loop and one step, so the palms stand between the basins.
 */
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
    land.startZone('cais');
    land.stand(0.26, 'outside', 46);
    // Stands in the gap that the two front stretches of houses leave between 0.115 and 0.18; the
    // back row at 50 runs on behind it.
    land.house(0.145, 'outside', FRONT.house, 60, 24, 6, 'telhado');
    land.houses([0.05, 0.115], 'outside', FRONT.house, 26, [5.3, 8]);
    land.houses([0.18, 0.23], 'outside', FRONT.house, 24, [5.3, 10]);
    land.houses([0.05, 0.23], 'outside', 50, 28, [8, 13.9]);

    blanket(land, 'cais', 60);
    for (let s = 0.05; s < 0.95; s += 0.02) {
      // Each step of 0.02 lays 0.013 of grass and leaves 0.007 open, so the beds stay apart.
      land.ground('grama', [s, s + 0.013], 'outside', [18.7, 21]);
      land.ground('grama', [s, s + 0.013], 'inside', [18.7, 21]);
    }
    for (let s = 0.275; s < 0.93; s += 0.06) {
      land.shore([s, s + 0.045], 'outside', [22.5, 130]);
      // The first basin ends at 0.32 and the next begins at 0.335; the palms take 0.3225 to 0.333.
      // A change to the step or the basin's length must move these two offsets too.
      for (const out of [24, 31, 38, 45]) land.row([s + 0.0475, s + 0.058], 'outside', out, 6, 0.9);
    }
    for (const stretch of [[0.29, 0.34], [0.74, 0.8], [0.86, 0.935]] as const) land.shore(stretch, 'inside', [22.5, 50]);

    land.row([0.04, 0.26], 'outside', 24.5, 8, 0.95);
    land.trees([0.06, 0.28], 'inside', [24.5, 46], 11, [0.8, 1]);
  },
};
