// Everything that stands in the world, from the farthest to the nearest.

import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import type { Particle } from '../../effects/particles.ts';
import { withState, type Context } from '../../view.ts';
import type { ViewMode } from '../modes.ts';
import { blocos } from './beside-road/blocks.ts';
import { placas } from './beside-road/boards.ts';
import { porticoLista } from './beside-road/gantry.ts';
import { pecas2d } from './beside-road/pieces.ts';
import { ordemPredios } from './beside-road/reorder.ts';
import { arquibancadas } from './beside-road/stands.ts';
import { muros } from './beside-road/walls.ts';
import { cam, paraCamera, perto, prof, type EyeView } from './camera.ts';
import { Kind, type ViewItem } from './items.ts';
import { carro } from './on-road/car.ts';
import { explosao, paintFire } from './on-road/explosion.ts';
import { burn, FORWARD } from './on-road/fire.ts';
import { missil } from './on-road/missile.ts';
import { mina } from './on-road/ordnance.ts';
import { particula } from './on-road/particles.ts';
import { item } from './on-road/pickup.ts';
import { poeira } from './road/rush.ts';
import { mundo } from './world.ts';

/** Metres up to which each is seen. */
const REACH = { item: 260, missile: 320, car: 430, particle: 160, explosion: 260 };
const PARTICLES = 140;
/** In a mirror: it is as small as a stamp. */
const MIRRORED = 24;
/** Hides the race from a camera high behind the car, when it stands between the two. Metres before the car up to which it is left out, and over which it fades. */
const BEFORE_CAR: readonly Kind[] = [Kind.building, Kind.standBlock, Kind.piece, Kind.prop, Kind.board];
const CLEAR = { before: 4, fades: 6 };

export function desenhaObjetos(g: Context, race: Race, hero: Vehicle, m: ViewMode, R: EyeView): void {
  const list = collect(race, hero, m, R).flatMap((thing) => (m.atras > 10 && BEFORE_CAR.includes(thing.k) ? cleared(thing, m.atras - CLEAR.before) : thing));
  ordemPredios(list);
  list.sort((a, b) => b.d - a.d);
  for (const thing of list) thing.paint(g);
}

/** Nothing within so many metres of the camera, and only a shade of it where that ends. */
function cleared(thing: ViewItem, metres: number): ViewItem[] {
  const seen = (thing.d - metres) / CLEAR.fades;
  if (seen <= 0) return [];
  if (seen >= 1) return [thing];
  const paint = (g: Context): void =>
    withState(g, () => {
      g.globalAlpha = seen;
      thing.paint(g);
    });
  return [{ ...thing, paint }];
}

export function collect(race: Race, hero: Vehicle, m: ViewMode, R: EyeView): ViewItem[] {
  const { cena, time } = R;
  const list: ViewItem[] = [];
  const add = ({ x, z }: { x: number; z: number }, k: Kind, reach: number, paint: ViewItem['paint'], nearer = 0): void => {
    if (perto(x, z, reach)) list.push({ d: prof(x, z) - nearer, k, x, z, paint });
  };
  muros(list, cena?.anuncios ?? []);
  blocos(list, mundo.predios, Kind.building);
  if (cena) {
    pecas2d(list, cena, R);
    placas(list, cena);
    arquibancadas(list, cena, R);
    porticoLista(list, cena, race, R);
  } else blocos(list, mundo.arquib, Kind.standBlock);
  for (const box of race.pickups) if (!(box.cool > 0)) add(box, Kind.pickup, REACH.item, (g) => item(g, box, time));
  for (const thing of race.ordnance) add(thing, Kind.ordnance, REACH.item, (g) => mina(g, thing, time));
  for (const shot of race.projectiles) add(shot, Kind.missile, REACH.missile, (g) => missil(g, shot, m, time));
  // It flies past a driver; from above there is none to be seen.
  if (!cam.above && !cam.espelho && !cena?.clima?.chuva) poeira(list, hero);
  for (const p of nearest(R.particles)) add(p, Kind.particle, REACH.particle, (g) => particula(g, p), 0.1);
  for (const blast of R.explosoes) {
    const { x, z } = burn(blast, time);
    const part = (g: Context, share: number): void => paintFire(g, R, blast, share);
    if (perto(x, z, REACH.explosion)) list.push({ d: prof(x, z) - FORWARD, k: Kind.explosion, x, z, paint: (g) => explosao(g, R, blast, hero), part });
  }
  for (const car of race.cars) {
    if (car !== hero || m.carro) add(car, Kind.car, REACH.car, (g) => paintCar(g, car, R), car === hero ? 0.4 : 0);
  }
  return list;
}

/** Distant smoke goes first where there is too much of it. */
function nearest(particles: readonly Particle[]): readonly Particle[] {
  const seen = particles.filter(({ x, z }) => perto(x, z, REACH.particle));
  const most = cam.espelho ? MIRRORED : PARTICLES;
  if (seen.length <= most) return seen;
  const far = ({ x, z }: Particle): number => (x - cam.x) ** 2 + (z - cam.z) ** 2;
  return seen.sort((a, b) => far(a) - far(b)).slice(0, most);
}

function paintCar(g: Context, car: Vehicle, R: EyeView): void {
  const p = paraCamera(car.x, car.y || 0, car.z);
  if (p[1] < 1.4) return;
  carro(g, car, p, R);
}
