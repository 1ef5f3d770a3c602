// Dunes by the sea: sand under thin grass, low scrub, ponds, hardly a building.

import type { Plan } from '../plan.ts';

/**
 * Scatters scrub, ponds and thin trees along both sides, with three small houses as the only
 * buildings besides the start zone. Loops with fixed steps place the scrub, while the ponds are
 * listed by hand.
 */
export const zandvoort: Plan = {
  id: 'zandvoort',
  facts: {
    tipo: 'permanent',
    placa: { text: 'ZANDVOORT', color: '#F36C21' },
    bandeira: 'NL',
    clima: ['sol', 'nublado', 'garoa', 'sol'],
    fauna: ['gaivota', 'pombo'],
    arqTemp: ['Strandbocht', 'Zeebocht'],
    nome: 'ZANDVOORT',
  },
  compose(land) {
    land.startZone();
    land.house(0.87, 'outside', 27, 12, 8, 5.6);
    land.house(0.46, 'outside', 30, 10, 8, 5.6);
    land.house(0.22, 'outside', 30, 10, 8, 5.6);

    for (let s = 0.07; s < 0.95; s += 0.027) {
      // The remainder shifts each patch by less than 6 metres without dice: at 0.07, 1.19 leaves
      // 0.19, which gives 29.7 metres; at 0.097 it is about 25.5.
      land.patch('mata', s, 'outside', 24 + 30 * ((s * 17) % 0.2), 13, 6);
      // About half a step further on, so the patches of the two sides don't face each other.
      land.patch('mata', s + 0.013, 'inside', 24, 11, 5);
    }
    for (let s = 0.1; s < 0.93; s += 0.08) land.patch('mata', s, 'outside', 42, 18, 9);
    for (const s of [0.1, 0.33, 0.41, 0.52, 0.7, 0.84, 0.9]) land.pond(s, 'outside', 30, 13, 6);
    for (const s of [0.3, 0.66, 0.88]) land.pond(s, 'inside', 28, 9, 4);
    land.street('path', [0.08, 0.5], 'outside', 26.5);
    // Takes over at 0.5, where the path ends, but 11.5 metres further out.
    land.street('cycleway', [0.5, 0.95], 'outside', 38);
    land.way('path', [[0.36, 25], [0.37, 44], [0.35, 70]], 'outside');

    land.trees([0.04, 0.94], 'outside', [25, 56], 12, [0.8, 0.9]);
    land.trees([0.08, 0.94], 'inside', [25, 44], 12, [0.8, 0.9]);
  },
};
