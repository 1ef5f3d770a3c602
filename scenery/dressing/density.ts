// How many live sprites a device gets.

import { parametro } from '../../ui/parameter.ts';
import { local } from '../../ui/store.ts';
import type { SceneView } from '../view.ts';

/**
 * Settles the share of live sprites: a known name in the parameter `amb` wins over the stored one,
 * and without either the pointer and the quality decide.
 */
export const DENS = { ultra: 1, high: 0.8, medium: 0.6, low: 0.4, mobile: 0.25 } as const;

/**
 * Own keys only: `toString` counts as no wish.
 */
const named = (name: string | null | undefined): number | undefined => (name && Object.hasOwn(DENS, name) ? DENS[name as keyof typeof DENS] : undefined);

export function densidade({ quality }: Pick<SceneView, 'quality'>): number {
  const asked = named(parametro('amb')) ?? named(local.get('znk2_amb_densidade'));
  if (asked !== undefined) return asked;
  if (matchMedia('(pointer: coarse)').matches) return quality > 0 ? DENS.low : DENS.mobile;
  return quality > 0 ? DENS.ultra : DENS.medium;
}
