// A royal park: avenues and woods behind the fence, footpaths in them, stands wherever the road allows.

import { kerbside } from '../brushes.ts';
import { FRONT } from '../land.ts';
import type { Plan } from '../plan.ts';

export const monza: Plan = {
  id: 'monza',
  facts: {
    tipo: 'permanent',
    placa: { text: 'MONZA', color: '#008C45' },
    bandeira: 'IT',
    clima: ['sol', 'sol', 'nublado'],
    fauna: ['pombo', 'corvo'],
    arqTemp: ['Parabolica', 'Variante del Bosco'],
    nome: 'MONZA',
  },
  compose(land) {
    land.startZone();
    // Close by where the camera sees a stand's front, beyond the trees where it would see nothing but a corner.
    for (const s of [0.105, 0.15, 0.745, 0.8, 0.855]) land.stand(s, 'outside', 28);
    for (const s of [0.19, 0.235, 0.28, 0.32, 0.44, 0.49, 0.7]) land.stand(s, 'outside', 28, { out: 42 });
    land.house(0.56, 'outside', FRONT.house, 16, 12, 8.7);
    land.house(0.62, 'outside', FRONT.house, 18, 12, 8.7);

    for (const side of ['outside', 'inside'] as const) {
      land.ground('grama', [0, 1], side, [13, 26]);
      land.ground('mata', [0.06, 0.95], side, [25.5, 80], 0.5);
      for (let s = 0.07; s < 0.93; s += 0.07) land.ground('mata', [s, s + 0.045], side, [18, 22.8], 0.5);
      land.street('path', [0.06, 0.95], side, 23.9);
      land.row([0.06, 0.95], side, 25.6, 6.5, 1.1);
      land.trees([0.06, 0.95], side, [31, 48], 8.5, [1, 1.4]);
    }
    kerbside(land, 'cais', 15);
  },
};
