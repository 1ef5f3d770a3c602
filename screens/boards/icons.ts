// Line icons of the boards and the profile, of 24 units.
import { svg } from '../../ui/svg.ts';

const ICONS = {
  trofeu: 'M7 4h10v5a5 5 0 0 1-10 0ZM7 6H4c0 3 1 5 3.6 5M17 6h3c0 3-1 5-3.6 5M12 14v4M8 20h8',
  bandeira: 'M5 21V4M5 5c5-2.5 8 2.5 14 0v9c-6 2.5-9-2.5-14 0',
  relogio: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 7v5l3.5 2',
  info: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM12 11v5.5M12 7.5h.01',
  alvo: 'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16ZM12 9.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5ZM12 1.5v4M12 18.5v4M1.5 12h4M18.5 12h4',
  espadas: 'M4 4l11 11M20 4L9 15M4 4h3M4 4v3M20 4h-3M20 4v3M12.5 17.5l5-5M11.5 17.5l-5-5M16 16l4 4M8 16l-4 4',
  atualiza: 'M20 11a8 8 0 0 0-14.5-3.5M4 4v4h4M4 13a8 8 0 0 0 14.5 3.5M20 20v-4h-4',
  pessoas: 'M9 5a3.2 3.2 0 1 0 0 6.4A3.2 3.2 0 0 0 9 5ZM3 19c0-3.4 2.6-5.4 6-5.4s6 2 6 5.4M16 5.3a3 3 0 0 1 0 5.8M17.5 14c2.2.6 3.5 2.3 3.5 5',
  baixar: 'M12 4v11M7 10.5l5 5 5-5M4 20h16',
  fogo: 'M12 2c1 4 6 6 6 12a6 6 0 0 1-12 0c0-2.5 1-4 2.5-5.5C9 11 10 12 11 12c1-3-.5-6 1-10Z',
};
export type Icon = keyof typeof ICONS;

export const ico = (name: Icon): SVGElement => svg('svg', { class: 'ui-icon', viewBox: '0 0 24 24', 'aria-hidden': 'true' }, svg('path', { d: ICONS[name] }));
