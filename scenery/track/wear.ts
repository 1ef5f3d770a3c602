// What years of racing left on the asphalt: patches, cracks, brake marks. The same in every race.

import { caixa } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { Site } from '../site.ts';
import type { AsphaltCrack, AsphaltPatch, BrakeMark, Road } from './analysis.ts';
import { groundAt } from './segments.ts';

const SEED = 0xa5f417;
/** Metres from a car's middle to its wheels. */
const WHEELS = 0.85;

export function roadWear(scene: Pick<Site, 'tr' | 'pista0' | 'relevo'> & Pick<Road, 'ponto' | 'linha' | 'freio'>): { remendos: AsphaltPatch[]; trincas: AsphaltCrack[]; marcas: BrakeMark[] } {
  const { tr, ponto, linha, freio } = scene;
  const { n, dist } = tr;
  const half = scene.pista0.asfalto;
  const rnd = new Rnd(SEED);

  const remendos: AsphaltPatch[] = [];
  const trincas: AsphaltCrack[] = [];
  for (let i = 0; i < n; i += 4) {
    if (rnd.next() < 0.16) {
      const u = rnd.range(-half + 1.5, half - 1.5);
      // One draw of the sequence that nothing uses.
      rnd.next();
      const w = rnd.range(1.2, 3.2) / 2;
      const k = rnd.next() < 0.5 ? 0.92 : 1.07;
      const j = (i + 2) % n;
      const q = [ponto(i, u - w), ponto(j, u - w), ponto(j, u + w), ponto(i, u + w)];
      remendos.push({ q, k, caixa: caixa(scene, q) });
    }
    if (rnd.next() < 0.22) {
      const u = rnd.range(-half + 0.6, half - 0.6);
      const p = Array.from({ length: 5 }, (_, k) => groundAt(tr, dist[i]! + k * rnd.range(0.6, 1.4), u + rnd.range(-0.5, 0.5)));
      trincas.push({ p, caixa: caixa(scene, p) });
    }
  }

  const marcas: BrakeMark[] = [];
  for (let i = 0; i < n; i++) {
    const braking = freio[i]!;
    if (braking < 0.35 || rnd.next() > 0.5) continue;
    const u = linha[i]! + rnd.range(-1.2, 1.2);
    const length = rnd.range(4, 14);
    const drift = rnd.range(-0.4, 0.4);
    // Both wheels leave one, along the racing line.
    for (const wheel of [-WHEELS, WHEELS]) {
      const p = [0, 0.25, 0.5, 0.75, 1].map((part) => {
        const at = i + (part * length * n) / tr.length;
        const j = Math.floor(at);
        const line = linha[j % n]! + (linha[(j + 1) % n]! - linha[j % n]!) * (at - j);
        return groundAt(tr, dist[i]! + part * length, u + line - linha[i]! + wheel + part * drift);
      });
      marcas.push({ p, a: 0.1 + 0.22 * braking, caixa: caixa(scene, p) });
    }
  }
  return { remendos, trincas, marcas };
}
