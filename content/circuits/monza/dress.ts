/*
 * Colours and planting for Monza, laid over the shared defaults.
 */
import { PLAIN, NORTHERN, RED, type Dress } from '../dress.ts';

/**
 * `PLAIN` is spread first so that the fields below it win.
 */
export const dress: Dress = {
  ...PLAIN,
  road: 'rgba(40,44,40,0.16)',
  flowers: '#CF9A3C',
  grass: '#689C3E',
  soil: '#8C7A3A',
  bare: 0.5,
  floor: '#42602A',
  trees: NORTHERN,
  shirts: RED,
  canvas: ['#D4121A', '#F4F1E6', '#FFD21F'],
  plots: { hedge: 0.3, bank: 0.3 },
};
