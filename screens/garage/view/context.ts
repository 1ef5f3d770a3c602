// What the garage view needs of the game: it shows and asks, the game decides and pays.
import type { Content } from '../../../content/content.ts';
import type { DriverDef } from '../../../content/drivers.ts';
import type { CarConfig } from '../../../sim/cars.ts';
import type { UpgradeLevels } from '../../../sim/header.ts';
import type { Simulation } from '../../../sim/sim.ts';
import type { IconName } from '../../../ui/icon.ts';

export type Key = keyof UpgradeLevels;

/** Made anew for each paint. Prices are base units, or coins in the store build. */
export interface GarageContext {
  S: Simulation;
  C: Content;
  driver: DriverDef;
  base: CarConfig;
  meta: Record<Key, { color: string }>;
  /** Levels chosen, and those that count now. */
  esc: UpgradeLevels;
  pagos: UpgradeLevels;
  /** What the choice still costs. */
  custoAberto(): number;
  /** Milliseconds for which paid levels still count, and how a player reads them. */
  resta(): number;
  relogio(ms: number): string;
  /** A purchase is under way. */
  queimando(): boolean;
  /** Store build: coins buy levels for good. */
  loja: boolean;
  porNivel: number;
  moedas(): number;
  /** A ranked race comes next: it is run with cars as they came. */
  ranked: boolean;
  conectado(): boolean;
  conectar(): void;
  /** These paint the view again before they return. */
  setNivel(key: Key, level: number): void;
  max(): void;
  zerar(): void;
  pagar(): void;
  seguir(): void;
}

/** What levels are good for, and what is told instead while a ranked race comes next. */
export const SCOPE = 'Counts in practice and at $MUZZO tables, not in ranked races.';
export const NOT_RANKED = 'NOT IN RANKED RACES';

interface Category {
  id: Key;
  nome: string;
  sub: string;
  icon: IconName;
  /** The view that shows it. */
  cam: string;
}

/** In the order of the screen. */
export const CATEGORIAS: readonly Category[] = [
  { id: 'engine', nome: 'ENGINE', sub: 'TOP SPEED + ACCELERATION', icon: 'motor', cam: 'trasa' },
  { id: 'tires', nome: 'TYRES', sub: 'GRIP + DRIFT CONTROL', icon: 'pneu', cam: 'roda' },
  { id: 'armor', nome: 'ARMOR', sub: 'SURVIVABILITY', icon: 'escudo', cam: 'lado' },
  { id: 'nitro', nome: 'NITRO', sub: 'BOOST POWER + DURATION', icon: 'nitro', cam: 'ré' },
];

/** Whoever listens is told; nobody has to. */
export const garagemHooks = {
  onGarageEnter(_driver: string): void {},
  onCarRotate(_yaw: number): void {},
  onUpgradeSelect(_key: Key): void {},
  onUpgradePreview(_wanted: { chave: Key; nivel: number }): void {},
  onUpgradeConfirm(_build: { total: number; niveis: UpgradeLevels }): void {},
  onUpgradeComplete(_keys: Key[]): void {},
  onGarageExit(): void {},
};
export type GarageHooks = typeof garagemHooks;
