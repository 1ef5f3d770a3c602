// What a driver's car can do, in the figures of the race itself.
import { UPGRADE_KEYS } from '../../content/prices.ts';
import type { CarConfig } from '../../sim/cars.ts';
import type { UpgradeLevels } from '../../sim/header.ts';
import type { Simulation } from '../../sim/sim.ts';
import { tenths } from '../../ui/format.ts';
import type { IconName } from '../../ui/icon.ts';
import { T } from '../../ui/translate.ts';

export interface StatAxis {
  /** Label, the same in few letters, and unit. */
  rot: string;
  curto: string;
  un: string;
  /** As the race has it: bare, with the levels that count now, with all levels. */
  base: number;
  cur: number;
  max: number;
  /** `cur` and `max` for the player. */
  txt: string;
  txtMax: string;
}

export interface AbilityInfo {
  slot: string;
  nome: string;
  ico: IconName;
  tipo: string;
  /** Cooldown; how many are carried, and the label of that. */
  cd: string;
  carga: number;
  cargaRot: string;
  /** Translated. */
  desc: string;
}

const whole = (value: number): string => String(Math.round(value));

/** What upgrades change. `times` brings the race's unit to the player's. */
export const AXES = [
  { field: 'topSpeed', rot: 'SPEED', curto: 'SPD', un: 'km/h', times: 3.6, text: whole },
  { field: 'accel', rot: 'ACCEL', curto: 'ACC', un: 'm/s²', times: 1, text: tenths },
  { field: 'grip', rot: 'GRIP', curto: 'GRIP', un: '', times: 1, text: tenths },
  { field: 'armor', rot: 'ARMOR', curto: 'ARMR', un: 'HP', times: 1, text: whole },
  { field: 'boostTop', rot: 'NITRO', curto: 'NTR', un: '', times: 1, text: tenths },
] as const;

/** A car as it comes, with its levels, and with all of them. */
export function ficha(S: Simulation, car: CarConfig, levels?: Partial<UpgradeLevels>): StatAxis[] {
  const now = S.applyUpgrades(car, levels);
  const full = S.applyUpgrades(car, Object.fromEntries(UPGRADE_KEYS.map((key) => [key, S.UPGRADE[key].max])));
  return AXES.map(({ field, rot, curto, un, times, text }) => ({
    rot,
    curto,
    un,
    base: car[field],
    cur: now[field],
    max: full[field],
    txt: text(now[field] * times),
    txtMax: text(full[field] * times),
  }));
}

const GUIDED = 'Locks onto a target ahead: guided shot, {a} damage. No lock: straight shot, {b} damage.';
const DROPPED = 'Drops a mine that stays on the track until someone drives over it. {a} damage.';

const seconds = (cooldown: number): string => `${Math.round(cooldown * 100) / 100} s`;

/** What a car shoots, and what it leaves behind. */
export function habilidades(S: Simulation, car: CarConfig): [AbilityInfo, AbilityInfo] {
  const { missile, dumb, mine } = S.WEAPON;
  const drop = S.WEAPON[car.drop] ?? mine;
  return [
    {
      slot: 'PRIMARY', nome: car.weaponName, ico: 'missil', tipo: 'PROJECTILE', cd: seconds(dumb.cooldown),
      carga: car.ammoMax, cargaRot: 'AMMO',
      desc: T(GUIDED).replace('{a}', String(missile.damage)).replace('{b}', String(dumb.damage)),
    },
    {
      slot: 'SECONDARY', nome: car.dropName, ico: 'mina', tipo: 'DROP', cd: seconds(drop.cooldown),
      carga: car.dropMax, cargaRot: 'CARRY', desc: T(DROPPED).replace('{a}', String(drop.damage)),
    },
  ];
}
