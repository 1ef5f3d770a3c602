// One postcard of the city picker.
import type { TrackDef } from '../../content/tracks.ts';
import { h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { T } from '../../ui/translate.ts';
import { dados, type CityTheme } from './city-themes.ts';
import { silhouette } from './silhouette.ts';

/**
 * Length of the gauge. A difficulty of 3 lights the first three marks and leaves five dark;
 * anything above 8 lights them all.
 */
const DIFFICULTIES = 8;
/**
 * They stand 17% apart from 8% on, so the sixth is at 93% and a seventh would fall outside the
 * card at 110%.
 */
const SPARKS = 6;

export interface CityCard {
  element: HTMLElement;
  /**
   * Still without a source: the picker attaches its listeners and then loads it in turn.
   */
  painting: HTMLImageElement;
  /** "SELECTED" or "NEXT RACE". */
  pill: HTMLElement;
  /**
   * Fixed when the card is built, like the padlock and the `closed` class, so unlocking a city
   * takes a new card.
   */
  locked: boolean;
}

export const themeOf = (track: TrackDef): CityTheme =>
  dados[track.id] ?? {
    c1: track.palette.neon,
    c2: track.palette.neon2,
    pais: track.country,
    tipo: 'STREET CIRCUIT',
    frase: '',
    lema: '',
    geo: '',
  };

/** The channels of "#rrggbb". */
export const triple = (color: string): string =>
  [1, 3, 5].map((at) => Number.parseInt(color.slice(at, at + 2), 16)).join(', ');

/** Written in English: the page pass translates it, but for the names. */
export function cityCard(track: TrackDef, stage: number, locked: boolean, points: { x: number; z: number }[]): CityCard {
  // Either the city's own entry or one made up from the track's palette. In the second case motto,
  // quotation and coordinates are empty, and the quotation is left out below.
  const theme = themeOf(track);
  const painting = h('img', { class: 'arte', alt: '', decoding: 'async', draggable: 'false' });
  // Each card has this pill, chosen or not; `selecionar` rewrites its text when the card is
  // picked.
  const pill = h('span', null, 'SELECTED');
  const name = { 'data-no-i18n': true };
  // `data-id` is what the picker's handlers read to find the card in its map, so it has to equal
  // the key there. `--rgb` holds bare channels for styles that add their own opacity, as `--shine`
  // does here: "#D5AA50" gives "213, 170, 80" and so "rgba(213, 170, 80, .55)". A locked card gets
  // no tab position but keeps its id, because a click on it still has to be answered with the
  // shake.
  const element = h(
    'div',
    {
      class: `cidade choice ${locked ? 'closed' : ''}`,
      role: 'button',
      tabindex: locked ? null : 0,
      'aria-disabled': String(locked),
      'aria-label': `${track.name} — ${track.subtitle}`,
      'data-id': track.id,
      style: {
        '--c1': theme.c1,
        '--c2': theme.c2,
        '--shine': `rgba(${triple(theme.c1)}, .55)`,
        '--rgb': triple(theme.c1),
      },
    },
    painting,
    h('i', { class: 'pointer-light' }),
    h('i', { class: 'sombra' }),
    silhouette(points),
    h(
      'div',
      { class: 'topo' },
      h('span', null, 'STAGE', ' ', h('b', null, String(stage).padStart(2, '0'))),
      h('span', name, theme.pais),
    ),
    h('div', { class: 'lateral' }, 'ZINKO WORLD TOUR'),
    h('div', { class: 'selo' }, h('i'), pill),
    h(
      'div',
      { class: 'nome' },
      h('h2', name, track.name),
      h('p', { class: 'sub', ...name }, track.subtitle),
      theme.frase && h('q', null, theme.frase),
    ),
    h(
      'div',
      { class: 'meta' },
      h('span', null, h('b', null, track.laps), ' ', 'LAPS'),
      h('span', { class: 'tipo' }, theme.tipo),
      h(
        'span',
        { class: 'dific', title: T('DIFFICULTY') },
        Array.from({ length: DIFFICULTIES }, (_, i) => h('i', { class: i < track.difficulty ? 'on' : '' })),
      ),
    ),
    h('div', { class: 'geo', ...name }, theme.geo),
    locked && h('div', { class: 'padlock' }, icon('padlock'), h('span', null, 'WIN PREVIOUS CITY IN 1ST')),
    h('i', { class: 'volta' }),
    Array.from({ length: SPARKS }, (_, i) =>
      h('i', { class: 'spark', style: { left: `${8 + i * 17}%`, 'animation-delay': `${i * 0.23}s` } }),
    ),
  );
  // `painting` and `pill` are nodes inside `element`, handed out so that the picker can change
  // them without searching the card.
  return { element, painting, pill, locked };
}
