/*
 * Zandvoort's look: dune colours and a mostly orange crowd over the shared defaults.
 */
import { PLAIN, NORTHERN, type Dress } from '../dress.ts';

/**
 * '#FF7A00' stands three times among eight shirts; the repeats act as weights in an even draw.
 */
export const dress: Dress = {
  ...PLAIN,
  road: 'rgba(222,194,140,0.17)',
  grass: '#A3A468',
  lawn: '#9AA25C',
  soil: '#E6D6A8',
  bare: 1,
  floor: '#C2B27C',
  leaves: ['#5C6A3E', '#869257', '#B7BB7C'],
  blades: '#E2DCA4',
  grassy: 0.72,
  trees: NORTHERN,
  shirts: ['#FF7A00', '#FF7A00', '#FF6A00', '#FF8C1A', '#FF7A00', '#F36C21', '#FFFFFF', '#21468B'],
  canvas: ['#FF7A00', '#F4F1E6', '#21468B'],
  plots: { bank: 0.34, fences: 0.36 },
};
