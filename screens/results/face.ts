// A racer's face: the player's own picture, or the cat's.
import { content } from '../../content/content.ts';
import { pintarRostoPerfil } from '../../race/identity.ts';
import type { Racer } from '../../race/identity.ts';
import type { SoloFigures } from '../../race/results/solo-figures.ts';
import { drawPortrait } from '../drivers/portraits.ts';

/** What the ceremony over the results is given. */
export interface ResultScreenData extends SoloFigures {
  pintaRosto: typeof pintaRosto;
  /** Painted again in another language: everything stands at once. */
  refeito?: boolean;
}

export function pintaRosto(canvas: HTMLCanvasElement, car: Racer): void {
  if ('perfilNick' in car && car.perfilNick) {
    pintarRostoPerfil(canvas, car.fotoUrl, car.perfilNick);
    return;
  }
  const driver = car.driver ?? content.DRIVERS.find(({ id }) => id === car.id);
  if (driver) drawPortrait(canvas, driver);
}
