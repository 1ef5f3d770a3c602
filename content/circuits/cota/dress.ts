/*
 * Varies PLAIN for this circuit; fetchDrawn imports it on demand and expects the export name
 * `dress`.
 */
import { PLAIN, NORTHERN, type Dress } from '../dress.ts';

/**
 * `plots` replaces PLAIN's whole object: 0.3 + 0.12 + 0.16 fills 0.58 of the lap.
 */
export const dress: Dress = {
  ...PLAIN,
  road: 'rgba(222,206,184,0.15)',
  grass: '#A79A4E',
  lawn: '#A8A050',
  soil: '#CDB873',
  bare: 0.8,
  floor: '#8C8A48',
  leaves: ['#44552A', '#6C7E3A', '#A5AB63'],
  blades: '#DCCD8C',
  grassy: 0.6,
  trees: NORTHERN,
  shirts: ['#B22234', '#B22234', '#F4F4F0', '#F4F4F0', '#3C3B6E', '#27408B', '#7FA3C7', '#111111'],
  canvas: ['#B22234', '#F4F4F0', '#2B3A78'],
  plots: { bank: 0.3, stalls: 0.12, bales: 0.16 },
  verge: { colors: ['#A83240', '#DEDDD6', '#2F3E7C'], wide: 3.4 },
};
