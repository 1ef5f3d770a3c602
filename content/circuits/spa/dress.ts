/*
 * Spa's look: dark ground colours, spruces and a mixed crowd over the shared defaults.
 */
import { PLAIN, SPRUCES, ANY, type Dress } from '../dress.ts';

/**
 * Spreading `ANY` into a new array adds two orange entries here without changing the list that
 * other circuits may share.
 */
export const dress: Dress = {
  ...PLAIN,
  road: 'rgba(18,26,42,0.24)',
  grass: '#538C3A',
  lawn: '#5C9440',
  soil: '#4E5A2A',
  bare: 0.25,
  floor: '#2F5226',
  leaves: ['#1C3B1E', '#376330', '#6E9E4A'],
  blades: '#86B055',
  flowers: '#E9E4F2',
  trees: SPRUCES,
  shirts: [...ANY, '#FF7A00', '#FF7A00'],
  canvas: ['#C8102E', '#FDDA24', '#3B6E48', '#2F6FB0'],
  plots: { bank: 0.32, camp: 0.2, stalls: 0.08 },
  verge: { colors: ['#33343A', '#D9B72B', '#A92B33'], wide: 1.6, long: 8 },
};
