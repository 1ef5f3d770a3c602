// Line icons of the boards and the profile.
import { drawn, icon, type IconName } from '../../ui/icon.ts';

/** What only they show, by name, on a square of 24. */
const LINES = {
  bandeira: 'M5 21V4M5 5c5-2.5 8 2.5 14 0v9c-6 2.5-9-2.5-14 0',
  alvo: 'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16ZM12 9.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5ZM12 1.5v4M12 18.5v4M1.5 12h4M18.5 12h4',
  espadas: 'M4 4l11 11M20 4L9 15M4 4h3M4 4v3M20 4h-3M20 4v3M12.5 17.5l5-5M11.5 17.5l-5-5M16 16l4 4M8 16l-4 4',
  atualiza: 'M20 11a8 8 0 0 0-14.5-3.5M4 4v4h4M4 13a8 8 0 0 0 14.5 3.5M20 20v-4h-4',
  baixar: 'M12 4v11M7 10.5l5 5 5-5M4 20h16',
};
export type Icon = keyof typeof LINES | IconName;

export const ico = (name: Icon): SVGElement => (name in LINES ? drawn(LINES[name as keyof typeof LINES]) : icon(name as IconName));
