/*
 * Varies PLAIN, which still gives road, floor and leaves.
 */
import { PLAIN, NORTHERN, RED, type Dress } from '../dress.ts';

/**
 * Three verge colours of 9 m each repeat every 27 m.
 */
export const dress: Dress = {
  ...PLAIN,
  grass: '#72A642',
  lawn: '#74A845',
  soil: '#B0A45C',
  bare: 0.5,
  flowers: '#E8433A',
  trees: NORTHERN,
  shirts: RED,
  canvas: ['#D4121A', '#F4F1E6', '#008C45'],
  plots: { hedge: 0.4, terrace: 0.2 },
  verge: { colors: ['#2E8B57', '#D9D6CC', '#B5343A'], wide: 1.5, long: 9 },
};
