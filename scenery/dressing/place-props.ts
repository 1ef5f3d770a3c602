// Sets up vehicles, gear and street lamps.

import type { Rng } from '../../maths/numbers.ts';
import type { GroundPoint } from '../../render/view.ts';
import type { Places } from './places.ts';
import { PLANO, PROPS, type PropKind, type PropName } from './props.ts';
import { sheets } from './sheets.ts';

export interface EnvProp extends GroundPoint {
  t: PropName;
  P: PropKind;
  d: number;
  /** Lamps reach over the road. */
  flip: boolean;
  /** Phase of the light on its roof. */
  fase: number;
}

export interface EnvLight extends GroundPoint {
  h: number;
  /** Red, green, blue. */
  cor: string;
}

/** Metres from lamp to lamp, and into the lap to the first. Every third stands on the near side. */
const LAMPS = { apart: 30, first: 8 };
const WARM = '255,196,130';
const COLD = '235,240,255';

/** One after the other, a step for each. */
export function* placeProps(places: Places, dice: Rng, density: number): Generator<void, EnvProp[]> {
  const props: EnvProp[] = [];
  const { length } = places.tr;
  const add = (t: PropName, at: GroundPoint | null, room: number, flip: boolean, fase: () => number): void => {
    if (!at) return;
    props.push({ t, P: PROPS[t], ...at, d: at.x + at.z, flip, fase: fase() });
    places.ground.take(at, room);
  };

  for (const [i, [t, fraction]] of PLANO.entries()) {
    if (!t || (density < 0.5 && i % 3 === 2) || !sheets.info(PROPS[t].s)) continue;
    const { r, H, W = 0 }: PropKind = PROPS[t];
    const s = fraction * length;
    const far = places.farSide(s);
    const at = places.find(s, r, 0.85 * (H ?? 0.55 * W), [2, 12], [far, -far]);
    add(t, at, r + 0.8, false, () => dice.next() * 2 * Math.PI);
    yield;
  }

  if (sheets.info(PROPS.poste.s)) {
    for (let s = LAMPS.first; s < length; s += LAMPS.apart) {
      const side = places.farSide(s) * (Math.floor(s / LAMPS.apart) % 3 === 2 ? -1 : 1);
      const at = places.find(s, 0.5, 9, [0.6, 3.5], [side]);
      const crowded = at && props.some(({ t, x, z }) => t === 'poste' && Math.hypot(x - at.x, z - at.z) < LAMPS.apart / 2);
      if (at && !crowded) add('poste', at, 1, !places.hasRoadToItsRight(at), () => 0);
      yield;
    }
  }
  return props;
}

export function lightsOf(props: readonly EnvProp[]): EnvLight[] {
  return props.flatMap(({ t, x, z, P }) => (P.luz ? [{ x, z, h: P.luz, cor: t === 'poste' ? WARM : COLD }] : []));
}
