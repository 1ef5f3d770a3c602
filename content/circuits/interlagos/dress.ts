/*
 * Varies PLAIN, keeping its mixed trees, lawn and leaves.
 */
import { PLAIN, type Dress } from '../dress.ts';

/**
 * The spread comes first so that the fields below it win.
 */
export const dress: Dress = {
  ...PLAIN,
  road: 'rgba(132,84,66,0.16)',
  grass: '#629A40',
  soil: '#A4582F',
  bare: 0.62,
  shirts: ['#FFD21F', '#FFD21F', '#1F9D4A', '#1F9D4A', '#FFFFFF', '#1B3FA0', '#FFE066'],
  canvas: ['#FFD21F', '#1F9D4A', '#2456B5', '#E8E4DA'],
  plots: { terrace: 0.36, stalls: 0.14 },
  verge: { colors: ['#1F8F46', '#E9C425'], wide: 1.7, long: 12 },
};
