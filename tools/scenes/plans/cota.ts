// Open dry grass on a hill, a few trees, high stands at the first corner and around the stadium.

import type { Plan } from '../plan.ts';

/**
 * Pairs the circuit's facts with a compose step that draws on the land it is handed: buildings
 * first, then ground, streets and trees. Places are lap fractions with metres out from the road.
 * The stretches of street and wood leave out the fractions where the stands are.
 */
export const cota: Plan = {
  id: 'cota',
  facts: {
    tipo: 'permanent',
    placa: { text: 'CIRCUIT OF THE AMERICAS', color: '#BF0A30' },
    bandeira: 'US',
    clima: ['sol', 'sol', 'nublado'],
    fauna: ['urubu', 'pombo'],
    arqTemp: ['Curva 1', 'Estádio'],
    nome: 'CIRCUIT OF THE AMERICAS',
  },
  compose(land) {
    land.startZone();
    // the high stands above the first corner and around the stadium
    land.stand(0.105, 'outside', 40);
    land.stand(0.152, 'outside', 36);
    land.stand(0.63, 'outside', 34);
    land.stand(0.69, 'outside', 40);
    land.stand(0.735, 'outside', 30);
    land.house(0.95, 'outside', 26, 34, 12, 9);
    land.house(0.42, 'outside', 27, 22, 12, 6.5);
    land.house(0.82, 'outside', 26, 20, 10, 7);

    land.ground('asfalto', [0.61, 0.76], 'outside', [20, 31], 0.5);
    land.ground('asfalto', [0.4, 0.44], 'outside', [20, 36], 1);
    // The outside list jumps from 0.57 to 0.79, which keeps these patches off the stadium's stands
    // at 0.63 to 0.735.
    for (const s of [0.19, 0.24, 0.3, 0.35, 0.47, 0.52, 0.57, 0.79, 0.86, 0.91]) land.patch('mata', s, 'outside', 25, 15, 6);
    for (const s of [0.2, 0.27, 0.34, 0.42, 0.48, 0.54, 0.6, 0.72, 0.84]) land.patch('mata', s, 'inside', 23, 10, 4);
    land.pond(0.29, 'outside', 42, 20, 11);

    // The three streets break off around the house at 0.42 and around the stadium, and the outside
    // trees below keep nearly the same stretches; move them together.
    land.street('service', [0.17, 0.4], 'outside', 32);
    land.street('service', [0.45, 0.61], 'outside', 32);
    land.street('service', [0.77, 0.92], 'outside', 32);
    land.way('footway', [[0.125, 26], [0.125, 64]], 'outside');
    // Each corner is a lap fraction and metres out: straight away from the road at 0.43 as far as
    // 60, then slanting on to 0.45 at 90.
    land.way('service', [[0.43, 26], [0.43, 60], [0.45, 90]], 'outside');

    land.trees([0.17, 0.4], 'outside', [25, 62], 14, [0.86, 1.2]);
    land.trees([0.45, 0.61], 'outside', [25, 62], 14, [0.86, 1.2]);
    land.trees([0.77, 0.93], 'outside', [25, 55], 14, [0.86, 1.35]);
    land.trees([0.18, 0.95], 'inside', [25, 42], 13, [0.86, 1.2]);
  },
};
