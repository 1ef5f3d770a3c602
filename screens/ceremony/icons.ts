// Pictures of the ceremony: the painted icons of items and crowns, and line icons where there are none.
import { imageFailed } from '../../render/images.ts';
import { h } from '../../ui/h.ts';
import { drawn, icon, type IconName } from '../../ui/icon.ts';

/** What only the ceremony shows, by name, on a square of 24. */
const LINES = {
  flag: 'M6 21V4M6 4h12l-3 4 3 4H6',
  alvo: 'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16ZM12 9.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5ZM12 1.5v4M12 18.5v4M1.5 12h4M18.5 12h4',
  drift: 'M4 20c2-8 7-12 16-13M15 3l5 4-4 5M9 20c1-3 3-5 6-6M14 20c.6-1.4 1.6-2.4 3-3',
  escudo: 'M12 3l8 3v6c0 5-3.5 7.6-8 9-4.5-1.4-8-4-8-9V6ZM8.5 12l2.5 2.5 4.5-5',
  tempo: 'M12 8v5l3 2M9 2h6M12 5a8 8 0 1 0 0 16 8 8 0 0 0 0-16Z',
  boom: 'M12 2l2.2 5.6L20 5l-2.6 5.4L22 12l-4.6 1.6L20 19l-5.8-2.6L12 22l-2.2-5.6L4 19l2.6-5.4L2 12l4.6-1.6L4 5l5.8 2.6Z',
  moeda: 'M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18ZM15 9c-.6-1-1.7-1.5-3-1.5-1.7 0-3 .9-3 2.2 0 3 6 1.6 6 4.6 0 1.3-1.3 2.2-3 2.2-1.4 0-2.5-.5-3-1.5M12 5.8v12.4',
  grafico: 'M4 20V12M10 20V4M16 20V9M21 20H3',
  sobe: 'M12 20V5M6 11l6-6 6 6',
  medalha: 'M8 2l4 7 4-7M12 9a6 6 0 1 0 0 12 6 6 0 0 0 0-12ZM12 13.5v3',
  partilha: 'M8.5 11l7-4M8.5 13l7 4M6 9.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5ZM18 3.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5ZM18 15.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5Z',
  estrela: 'M12 3l2.7 5.8 6.3.8-4.6 4.4 1.2 6.3L12 17.2l-5.6 3.1 1.2-6.3L3 9.6l6.3-.8Z',
};
export type Line = keyof typeof LINES | IconName;

/** What stands in for a painted icon; a star for all others. */
const STAND_INS: Record<string, Line> = {
  ammo: 'alvo', drop: 'boom', crown: 'coroa', crown2: 'coroa', crown3: 'coroa', shield: 'escudo', armor: 'escudo', nitro: 'nitro', muzzo: 'moeda', repair: 'cheque',
};

export const line = (name: Line): SVGElement => (name in LINES ? drawn(LINES[name as keyof typeof LINES]) : icon(name as IconName));

export function art(key: string, look = 'ico'): Element {
  const src = globalThis.ZNK_ICONES_ARTE?.[key];
  if (src && !imageFailed(src)) return h('img', { class: look, src, alt: '', draggable: 'false' });
  const standIn = line(STAND_INS[key] ?? 'estrela');
  // It may be several classes.
  standIn.setAttribute('class', `ui-icon ${look}`);
  return standIn;
}
