// Town houses with gardens up to the fence, and a river along the back of the lap.

import type { Plan } from '../plan.ts';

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
    land.stand(0.97, 'outside', 34);
    land.stand(0.02, 'outside', 34);
    land.stand(0.31, 'outside', 38);
    land.stand(0.765, 'outside', 30, 32, 6);
    land.houses([0.34, 0.74], 'outside', 33, 15, [5, 11.4]);
    land.houses([0.8, 0.94], 'outside', 33, 15, [3.2, 9]);
    land.houses([0.36, 0.93], 'outside', 60, 17, [5, 11]);

    land.ground('grama', [0.33, 0.96], 'outside', [22.5, 47], 0.5);
    land.ground('asfalto', [0.94, 1.06], 'inside', [22.5, 31]);
    land.ground('mata', [0.08, 0.6], 'inside', [23.5, 50], 3);
    for (const s of [0.1, 0.3, 0.5]) land.patch('grama', s, 'inside', 32, 14, 6);
    // hedges between the gardens and the fence, and from garden to garden
    for (let s = 0.345; s < 0.93; s += 0.026) {
      if (s > 0.74 && s < 0.8) continue;
      land.ground('mata', [s, s + 0.021], 'outside', [27.4, 28.8]);
      land.ground('mata', [s + 0.021, s + 0.0222], 'outside', [27.4, 46]);
    }
    land.shore([0.06, 0.29], 'outside', [31, 50], 1.5);
    land.street('residential', [0.34, 0.48], 'outside', 51);
    land.street('residential', [0.62, 0.95], 'outside', 51);
    land.street('footway', [0.05, 0.3], 'outside', 27);
    land.street('footway', [0.33, 0.95], 'outside', 25);

    land.trees([0.34, 0.94], 'outside', [29, 46], 15, [0.8, 1.05]);
    land.row([0.06, 0.3], 'outside', 29, 10, 1.1);
    land.row([0.06, 0.3], 'outside', 53, 10, 1.1);
    land.trees([0.08, 0.62], 'inside', [28.5, 46], 9);
    land.trees([0.68, 0.92], 'inside', [28.5, 40], 11);
  },
};
