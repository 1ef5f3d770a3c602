// How sharp and how rich the player wants the picture. The renderer reads both choices itself.
import { local } from '../../ui/store.ts';

const RESOLUTION = 'znk2_qual';
const GRAPHICS = 'znk2_desemp';

export const RESOLUTIONS = {
  hd: { name: 'HD', text: 'HD · lightest' },
  fhd: { name: 'FULL HD', text: 'FULL HD · sharp and smooth' },
  '4k': { name: '4K', text: '4K · maximum sharpness · needs a strong graphics card' },
};
type Resolution = keyof typeof RESOLUTIONS;

export const MODES = {
  auto: { name: 'AUTOMATIC', text: 'AUTOMATIC · adjusts itself to your device' },
  alto: { name: 'HIGH', text: 'HIGH · every effect, 60 fps' },
  equil: { name: 'BALANCED', text: 'BALANCED · no glow or reflections' },
  eco: { name: 'BATTERY SAVER', text: 'BATTERY SAVER · steady 30 fps, fewer particles' },
  min: { name: 'MINIMUM', text: 'MINIMUM · for weak phones, lightest possible' },
};
type GraphicsMode = keyof typeof MODES;

/** Names that older versions have stored. */
const OLD: Record<string, Resolution | undefined> = { auto: 'fhd', alta: 'fhd', leve: 'hd' };

const isKey = <Table extends object>(table: Table, key: string): key is Extract<keyof Table, string> => Object.hasOwn(table, key);

export function resolution(): Resolution {
  const stored = local.get(RESOLUTION) ?? '';
  return isKey(RESOLUTIONS, stored) ? stored : (OLD[stored] ?? globalThis.ZNK_RES_PADRAO?.() ?? 'fhd');
}

export function graphics(): GraphicsMode {
  const stored = local.get(GRAPHICS) ?? '';
  return isKey(MODES, stored) ? stored : 'auto';
}

function next<Key extends string>(table: Record<Key, unknown>, key: Key): Key {
  const keys = Object.keys(table) as Key[];
  return keys[(keys.indexOf(key) + 1) % keys.length]!;
}

export function nextResolution(): void {
  local.set(RESOLUTION, next(RESOLUTIONS, resolution()));
  const renderer = globalThis.ZNK_GAME?.renderer;
  if (!renderer) return;
  // What slowed the old resolution down says nothing about this one.
  Object.assign(renderer, { escalaRender: 1, quality: 1 });
  if (renderer.gov) Object.assign(renderer.gov, { nivel: 0, folga: 0 });
  renderer.resize();
}

export function nextGraphics(): void {
  local.set(GRAPHICS, next(MODES, graphics()));
  const gov = globalThis.ZNK_GAME?.renderer?.gov;
  if (gov) Object.assign(gov, { ini: 0, folga: 0 });
}
