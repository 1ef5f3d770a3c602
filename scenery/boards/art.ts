// Pictures on the boards: brands and paying sponsors.

import type { Cenario } from '../scenery.ts';

export function artePatro(_scene: Cenario, _address: string): HTMLImageElement | null {
  return null;
}

export function logoMarca(_scene: Cenario, _key: string): HTMLImageElement | null {
  return null;
}

/** Puts what sponsors have booked on the boards. */
export function bookSponsors(_scene: Cenario): void {}
