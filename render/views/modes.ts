// The table of views.

export interface ViewMode {
  id: string;
  /** English; translated where it is shown. */
  nome: string;
  /** Metres behind the car's middle, and above its ground. */
  atras: number;
  alt: number;
  /** Radians downwards. */
  incl: number;
  /** Degrees across, at rest. */
  fov: number;
  /** Shares of the gap that the camera turns in a second. */
  k: number;
  /** The player's own car is seen. */
  carro?: boolean;
  /** The camera looks where the car goes, not where it points. */
  vel?: boolean;
  /** A cockpit or a hood lies before the camera. */
  painel?: boolean;
  capo?: boolean;
  /** Share of the frame's height at which the optical centre lies, half unless given. */
  cy?: number;
  /** Metres to the right. */
  lado?: number;
}

/** In the order in which a key goes through them. */
export const MODOS: readonly ViewMode[] = [
  { id: 'classica', nome: 'CLASSIC', atras: 0, alt: 0, incl: 0, fov: 0, k: 0 },
  { id: 'cima', nome: 'ABOVE THE CAR', atras: 34, alt: 12.5, incl: 0.2, fov: 62, k: 4, carro: true, vel: true },
  { id: 'dentro', nome: 'COCKPIT', atras: 0.2, alt: 2.1, incl: 0.05, fov: 92, k: 16, painel: true, cy: 0.36, lado: -0.75 },
  { id: 'teto', nome: 'HOOD CAM', atras: 0.7, alt: 2.7, incl: 0.07, fov: 76, k: 12, capo: true, cy: 0.52 },
];

/** Views of older versions, and what has taken their place. */
export const MIGRA: Record<string, string | undefined> = { perseguicao: 'cima', tetolonge: 'cima', primeira: 'dentro' };
