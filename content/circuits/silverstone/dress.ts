/*
 * Silverstone's look: the shared defaults with its own ground, crowd and verge.
 */
import { PLAIN, NORTHERN, type Dress } from '../dress.ts';

/**
 * '#F4F4F0' fills two of the eight shirt entries, so an even draw picks it twice as often as the
 * others.
 */
export const dress: Dress = {
  ...PLAIN,
  road: 'rgba(196,204,214,0.15)',
  mown: true,
  grass: '#609A42',
  lawn: '#67A043',
  soil: '#A3A95E',
  bare: 0.3,
  flowers: '#F4F1DC',
  trees: NORTHERN,
  shirts: ['#012169', '#C8102E', '#F4F4F0', '#F4F4F0', '#3C7A5A', '#FF8000', '#5E7FA8', '#111111'],
  canvas: ['#2F6FB0', '#D9662B', '#5C8A3A', '#C9B458', '#7A4FA0', '#E8E6DE'],
  plots: { camp: 0.3, bank: 0.26 },
  verge: { colors: ['#A3A199', '#98968F'], wide: 2.2, long: 5 },
};
