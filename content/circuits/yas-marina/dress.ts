/*
 * Yas Marina's look: sand, palms and a harbour over the shared defaults.
 */
import { PLAIN, PALMS, type Dress } from '../dress.ts';

/**
 * The spread is shallow: `plots` and `verge` replace any in `PLAIN` whole, so `verge` has no
 * `long` here.
 */
export const dress: Dress = {
  ...PLAIN,
  road: 'rgba(40,54,96,0.24)',
  grass: '#7CAA4A',
  lawn: '#6FA544',
  soil: '#DCC494',
  bare: 0.9,
  floor: '#B79F6C',
  leaves: ['#3F5E30', '#679042', '#A9C46C'],
  blades: '#CFCB86',
  flowers: '#D2559A',
  trees: PALMS,
  harbour: true,
  shirts: ['#FFFFFF', '#FFFFFF', '#F4F1E6', '#FFFFFF', '#111111', '#C8102E', '#00732F'],
  canvas: ['#FBF8EE', '#FBF8EE', '#2AA3B5'],
  plots: { stalls: 0.3, terrace: 0.16 },
  verge: { colors: ['#2C7FB8', '#2C7FB8', '#DCE6E8'], wide: 2.6 },
};
