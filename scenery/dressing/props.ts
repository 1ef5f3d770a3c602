// Vehicles and gear beside the road: their sizes, where on the lap they belong, and who is there with them.

import { spriteScales } from './scales.ts';

export interface PropKind {
  /** Its sprite. */
  s: string;
  /** Metres of the screen that it is wide, or else metres that it is high. */
  W?: number;
  H?: number;
  /** Share of the sprite's height above its lower edge at which the middle of its footprint lies. */
  pe: number;
  /** Radius of the footprint, as large as it is drawn. */
  r: number;
  /** Height of its lamp. */
  luz?: number;
  /** The sun goes through it. */
  open?: true;
}

type Row = readonly [sprite: string, size: number, pe: number, r: number];

const wide = ([s, W, pe, r]: Row): PropKind => ({ s, W, pe, r: r * spriteScales.props });
const high = ([s, H, pe, r]: Row, luz?: number): PropKind => ({ s, H, pe, r: r * spriteScales.props, luz });

export const PROPS = {
  ambulancia: wide(['prop_00', 6, 0.26, 2.8]),
  guincho: wide(['prop_01', 7.4, 0.24, 3.4]),
  foodtruck: wide(['prop_02', 6.8, 0.24, 3.2]),
  tvtruck: wide(['prop_03', 8.2, 0.22, 3.8]),
  cabine: wide(['prop_04', 7.6, 0.24, 3.6]),
  tenda: wide(['prop_05', 5.6, 0.24, 2.8]),
  banheiros: wide(['prop_06', 4, 0.2, 2]),
  gerador: wide(['prop_07', 4.6, 0.24, 2.2]),
  torreLuz: high(['prop_08', 7.5, 0.1, 1.5], 7.2),
  poste: high(['prop_09', 9, 0, 0.6], 8.6),
  barreira: { ...wide(['prop_10', 4.2, 0.24, 2]), open: true },
  cones: { ...wide(['prop_11', 3, 0.25, 1.4]), open: true },
  carrinho: wide(['veic_04', 3.6, 0.26, 1.7]),
  grua: high(['veic_05', 6.5, 0.12, 2]),
  torreCam: high(['veic_06', 6, 0.1, 1.8]),
  satVan: wide(['veic_07', 6.2, 0.26, 2.9]),
  varredeira: wide(['veic_08', 6.2, 0.26, 2.9]),
  pneus: wide(['veic_09', 1.8, 0.2, 0.9]),
  extintor: high(['veic_10', 1.6, 0.1, 0.5]),
  telao: wide(['veic_11', 6, 0.2, 2.8]),
} as const satisfies Record<string, PropKind>;

export type PropName = keyof typeof PROPS;

/** In the order in which they look for a place; null stands for a vehicle that no city has, and keeps its number. */
export const PLANO: readonly (readonly [PropName | null, lapFraction: number])[] = [
  ['cabine', 0.015], ['tvtruck', 0.05], ['satVan', 0.075], ['gerador', 0.035], ['torreLuz', 0.06], [null, 0.1],
  ['torreCam', 0.02], ['telao', 0.09], ['ambulancia', 0.16], ['guincho', 0.29], [null, 0.55], [null, 0.4],
  ['ambulancia', 0.68], ['guincho', 0.82], [null, 0.47], ['carrinho', 0.24], ['extintor', 0.14], ['extintor', 0.31],
  ['extintor', 0.57], ['extintor', 0.81], ['foodtruck', 0.12], ['foodtruck', 0.78], ['tenda', 0.2], ['tenda', 0.74],
  ['banheiros', 0.86], ['banheiros', 0.34], ['grua', 0.27], ['varredeira', 0.93], ['barreira', 0.44], ['barreira', 0.63],
  ['cones', 0.51], ['cones', 0.71], ['torreLuz', 0.37], ['torreLuz', 0.88], ['pneus', 0.03], ['gerador', 0.66],
];

/** Rows of a city's uniforms. */
export const UNIFORM = { police: 0, traffic: 1, firefighter: 2, paramedic: 3, security: 4, marshal: 5 } as const;

/** Uniforms beside a thing. */
export const SERV_ROW: Partial<Record<PropName, readonly number[]>> = {
  ambulancia: [3], tenda: [3, 4], torreCam: [4], telao: [4], extintor: [4], banheiros: [4], cabine: [4], guincho: [4], grua: [4],
};

/** The crew of everything else, and of all where a city has no uniforms. For each post the first of these that is still to be had. */
export const JUNTO: Partial<Record<PropName, readonly (readonly string[])[]>> = {
  ambulancia: [['anL_3', 'serv_13', 'staff_06']],
  tvtruck: [['anL_0', 'serv_08'], ['anL_1', 'staff_05']],
  satVan: [['serv_09']],
  cabine: [['staff_07'], ['serv_10']],
  foodtruck: [['staff_14'], ['anK_5', 'serv_06']],
  torreCam: [['anL_2', 'serv_11']],
  telao: [['anK_4', 'serv_05']],
  grua: [['serv_12']],
  tenda: [['anL_4', 'serv_07'], ['anL_5', 'serv_15']],
  guincho: [['staff_04']],
  banheiros: [['serv_14']],
};
