// What the player does in the garage: each deed changes what is known, and shows it.
import { tell } from '../../hook.ts';
import { alternaFoco, irPara } from './camera.ts';
import { CATEGORIAS, type Key } from './context.ts';
import { loadPhotos, type GarageViewState } from './state.ts';

/** The garage on show. */
export interface Garage {
  state: GarageViewState;
  /** Shows where the camera stands and which part is lit. */
  mark(): void;
  /** Shows everything. */
  paint(): void;
}

export function go(garage: Garage, preset: string): void {
  const { state } = garage;
  state.frontal = preset === 'frente' && state.sheet === null;
  irPara(state.camera, preset);
  loadPhotos(state, 's-shop');
  state.sujo = true;
  garage.mark();
}

export function focus(garage: Garage): void {
  alternaFoco(garage.state.camera);
  garage.state.sujo = true;
  garage.mark();
}

/** Into the seat, and out again. */
export function sitDown(garage: Garage): void {
  const { state } = garage;
  state.tocou = true;
  state.ckOn = !state.ckOn && globalThis.ZNK_VISAO !== undefined;
  garage.mark();
}

/** From the seat there is no camera to move. */
export function outside(garage: Garage, move: (garage: Garage) => void): void {
  Object.assign(garage.state, { tocou: true, ckOn: false });
  move(garage);
}

/** A hand is on the car: it may be seen from any side now. */
export function touch(garage: Garage): void {
  garage.state.tocou = true;
  loadPhotos(garage.state, 's-shop');
  garage.mark();
}

/** By keys. All angles are radians. */
export function turn(garage: Garage, by: number): void {
  const { camera } = garage.state;
  camera.yawAlvo += by;
  camera.cam = null;
  touch(garage);
}

export function drag(garage: Garage, by: number): void {
  const { state } = garage;
  state.camera.yawAlvo += by;
  state.camera.cam = null;
  state.frontal = false;
  garage.mark();
  tell(globalThis.ZNK_GARAGEM_HOOKS, 'onCarRotate', state.camera.yawAlvo);
}

export function select(garage: Garage, key: Key): void {
  garage.state.sel = key;
  tell(globalThis.ZNK_GARAGEM_HOOKS, 'onUpgradeSelect', key);
  go(garage, CATEGORIAS.find(({ id }) => id === key)!.cam);
  garage.paint();
}

export function trocaCat(garage: Garage, by: -1 | 1): void {
  const at = CATEGORIAS.findIndex(({ id }) => id === garage.state.sel);
  select(garage, CATEGORIAS.at((at + by) % CATEGORIAS.length)!.id);
}

/** A press on a level chooses up to it; on the highest chosen one it takes that back. */
export function choose({ state }: Garage, key: Key, level: number): void {
  const chosen = level === state.ctx.esc[key] ? level - 1 : level;
  state.modoPrev = true;
  state.ctx.setNivel(key, chosen);
  tell(globalThis.ZNK_GARAGEM_HOOKS, 'onUpgradePreview', { chave: key, nivel: Math.max(state.ctx.pagos[key], chosen) });
}

export function chooseAll({ state }: Garage): void {
  state.modoPrev = true;
  state.ctx.max();
}

export function preview(garage: Garage, on: boolean): void {
  garage.state.modoPrev = on;
  garage.paint();
}
