// How a circuit answers to the race: the stands warm up and erupt, cameras flash, marshals wave.

import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { passoAves, type SceneBird } from './birds/birds.ts';
import type { TracksidePerson } from './people/trackside.ts';
import type { Site } from './site.ts';
import { som, type Audience } from './sound/ambience.ts';
import type { Grandstand } from './structures/piece.ts';
import { CALM, stretchMiddle } from './structures/stand-shape.ts';

/** Excitement before the start. */
const EXPECTANT = 0.55;
/** Metres from which a car and an overtaking are felt. */
const CAR_REACH = 60;
const CHEER_REACH = 160;
/** Square metres around a photographer and a marshal. */
const PHOTO = 600;
const FLAG = 2500;

interface Witnesses extends Audience, Pick<Site, 'free'> {
  /** The running order of the frame before: the cars' ids joined by "|". */
  ordem: string | null;
  gente: readonly TracksidePerson[];
  aves: readonly SceneBird[];
  torcida(strength: number, car?: Vehicle): void;
}

export function reagir(scene: Witnesses, race: Race, hero: Vehicle, dt: number): void {
  const overtaker = findOvertaker(scene, race);
  const base = race.state === 'countdown' ? EXPECTANT : CALM;
  for (const stand of scene.arqs) excite(stand, race, hero, overtaker, base, dt);
  if (overtaker) scene.torcida(overtaker === hero ? 1 : 0.6, overtaker);

  for (const person of scene.gente) {
    person.flash = Math.max(0, person.flash - 6 * dt);
    person.bandeira = Math.max(0, (person.bandeira || 0) - dt);
    for (const car of race.cars) {
      const far = (car.x - person.x) ** 2 + (car.z - person.z) ** 2;
      if (person.tipo === 'foto' && far < PHOTO && Math.random() < 3 * dt) person.flash = 1;
      if (person.tipo === 'fiscal' && far < FLAG && (car.wiped > 0 || car.offTrack)) person.bandeira = 3;
    }
  }
  passoAves(scene, race, dt);
  som(scene, dt);
}

/** The first car from the front that has gained a place since the frame before. */
function findOvertaker(scene: Witnesses, race: Race): Vehicle | null {
  const order = race.order ?? race.cars;
  const text = order.map((car) => car.id).join('|');
  const before = scene.ordem;
  scene.ordem = text;
  if (before === null || before === text || race.state !== 'racing') return null;
  const places = before.split('|');
  return order.find((car, place) => places.indexOf(car.id) > place) ?? null;
}

function excite(stand: Grandstand, race: Race, hero: Vehicle, overtaker: Vehicle | null, base: number, dt: number): void {
  const { emo } = stand;
  for (let k = 0; k < emo.length; k++) {
    const { x, z } = stretchMiddle(stand, k);
    let target = base;
    for (const car of race.cars) {
      const square = (car.x - x) ** 2 + (car.z - z) ** 2;
      if (square > CAR_REACH ** 2) continue;
      const near = 1 - Math.sqrt(square) / CAR_REACH;
      target = Math.max(target, near * (car === hero ? 1 : 0.75) + (car.boosting ? 0.15 : 0));
    }
    if (overtaker && (overtaker.x - x) ** 2 + (overtaker.z - z) ** 2 < CHEER_REACH ** 2) emo[k] = Math.min(1, emo[k]! + 0.7);
    emo[k]! += (target - emo[k]!) * Math.min(1, dt * (target > emo[k]! ? 4 : 0.6));
  }
}
