// The seven seconds before a race: the track, how to drive it, what lies on it, and what to beat.
import type { TrackDef } from '../../content/tracks.ts';
import { state } from '../../race/state.ts';
import { economy } from '../../race/upgrades.ts';
import { hex } from '../../render/colors.ts';
import { assetUrl } from '../../render/images.ts';
import type { Track } from '../../sim/track.ts';
import { semErro } from '../../ui/attempt.ts';
import { fmtTime } from '../../ui/format.ts';
import { h } from '../../ui/h.ts';
import { onKeys } from '../../ui/keys.ts';
import { T } from '../../ui/translate.ts';
import { drawMap } from './track-map.ts';
import { recorde, registrar, type TrackRecord } from './track-records.ts';
import { COIN, ITENS, TEMA } from './track-themes.ts';
import './intro-pista.css';

/** Seconds. */
const DUR = 7;
/** Milliseconds: when a press may end it, how often it counts, how long it takes to go. */
const SKIP_FROM = 1200;
const STEP = 50;
const EXIT = 380;

/** The intro that is up. */
let up: { end: () => void; remove: () => void } | null = null;

/**
 * Calls back once, when the time is over or the player skips, but not before all is `loaded`, a share from 0 to 1. The
 * race does not move meanwhile.
 */
function mostrar(def: TrackDef, track: Track, onEnd: () => void, loaded: () => number = () => 1): { fim: () => void } {
  fechar(true);
  const bar = h('i', { class: 'barra' });
  const counter = h('span');
  const neon = color(def.palette.neon ?? '#D5AA50');
  const neon2 = color(def.palette.neon2 ?? '#FFC53D');
  const overlay = h(
    'div',
    {
      id: 'introp',
      role: 'dialog',
      'aria-label': def.name,
      'data-no-i18n': true,
      style: {
        '--rgb': hex(neon).join(),
        '--neon2': neon2,
        '--ceu': color(def.palette.sky?.[0] ?? '#2A2250'),
        '--arte': `url("${assetUrl(`cidade/${def.id}.webp`)}")`,
      },
    },
    ...sheet(def, track),
    bar,
    h('footer', null, counter, h('span', null, T('TAP / PRESS ANY KEY TO SKIP'))),
  );
  (document.getElementById('app') ?? document.body).append(overlay);
  semErro(() => drawMap(overlay.querySelector('canvas')!, def, track, neon, neon2));

  /** Milliseconds for which nothing has hidden it. */
  let seen = 0;
  let last = performance.now();
  let skipped = false;
  const count = (): void => {
    const now = performance.now();
    if (!state.covered) seen += now - last;
    last = now;
    const left = skipped ? 0 : Math.max(0, DUR - seen / 1000);
    const share = loaded();
    if (left === 0 && share === 1) return end();
    bar.style.transform = `scaleX(${(left > 0 ? left / DUR : share).toFixed(4)})`;
    counter.textContent = left > 0 ? `${T('RACE STARTS IN')} ${Math.ceil(left)}` : `${T('LOADING')} ${Math.floor(100 * share)} %`;
  };
  const skip = (): void => {
    count();
    if (seen < SKIP_FROM) return;
    skipped = true;
    count();
  };
  const onKey = (event: KeyboardEvent): boolean => {
    if (event.key !== 'Escape' && !event.repeat) {
      event.preventDefault();
      skip();
    }
    return true;
  };
  const timer = setInterval(count, STEP);
  const stopKeys = onKeys('intro', onKey);
  // The swipe that leads back begins with a finger here, too, but none is lifted.
  overlay.addEventListener('pointerup', skip);

  const stop = (): boolean => {
    if (up !== me) return false;
    up = null;
    clearInterval(timer);
    stopKeys();
    return true;
  };
  const end = (): void => {
    if (!stop()) return;
    overlay.classList.add('sai');
    setTimeout(() => overlay.remove(), EXIT);
    semErro(onEnd);
  };
  const me = {
    end,
    remove(): void {
      stop();
      overlay.remove();
    },
  };
  up = me;
  count();
  return { fim: end };
}

/** With `mudo` it goes at once and never calls back; else it ends as by a key. */
function fechar(mudo?: boolean): void {
  if (mudo) up?.remove();
  else up?.end();
}

function sheet(def: TrackDef, track: Track): HTMLElement[] {
  const { lema, dica } = TEMA[def.id] ?? {
    lema: def.subtitle.toUpperCase(),
    dica: 'Grab pickups, hold your line, and send it.',
  };
  const record = recorde(def.id);
  const stars = [1, 2, 3].map((star) => (star <= (def.difficulty || 1) ? '★' : '☆')).join('');
  const figure = (value: string | number, label: string): HTMLElement =>
    h('div', null, h('b', { class: 'ui-num' }, value), h('small', null, T(label)));
  const box = (kind: string, title: string, ...inside: (Node | false)[]): HTMLElement =>
    h('section', { class: kind }, h('h2', { class: 'ui-head' }, T(title)), ...inside);
  return [
    h('header', null, h('h1', { class: 'ui-name' }, def.name), h('b', null, def.subtitle), h('p', null, T(lema))),
    h(
      'div',
      { class: 'numeros' },
      figure(def.laps || track.laps || 3, 'LAPS'),
      figure(track.length ? `${(track.length / 1000).toFixed(2)} km` : '—', 'LENGTH'),
      figure(stars, 'DIFFICULTY'),
    ),
    box('mapa', 'THE TRACK', h('small', null, '© OpenStreetMap contributors'), h('canvas', { id: 'ip-mapa' })),
    box(
      'recordes',
      'YOUR RECORDS ON THIS TRACK',
      h(
        'div',
        { class: 'linha' },
        icon(globalThis.ZNK_ICONES_ARTE?.[crownOf(record)]),
        figure(record?.place ? `P${record.place}` : '—', 'BEST PLACE'),
        figure(lapText(record?.lap), 'BEST LAP'),
        figure(record?.pts ? `+${record.pts}` : '—', 'BEST RANK SCORE'),
      ),
      h('p', { class: 'meta' }, goal(record)),
      h('p', { class: 'dica' }, h('b', null, T('TIP')), ' ', T(dica)),
    ),
    box(
      'itens',
      'PICKUPS ON THE ROAD',
      h(
        'ul',
        null,
        [...ITENS.slice(0, -1), economy.currency === 'coins' ? COIN : ITENS.at(-1)!].map(({ k, n, d }) => h('li', null, icon(globalThis.ZNK_ICONES?.url(k)), h('b', null, T(n)), h('small', null, T(d)))),
      ),
    ),
  ];
}

const icon = (src: string | undefined): HTMLElement | false => Boolean(src) && h('img', { src, alt: '' });

/** The crown of the best place; the winner's is also the goal of everyone else. */
const crownOf = (record: TrackRecord | null): string =>
  record?.place === 2 ? 'crown2' : record?.place === 3 ? 'crown3' : 'crown';

const lapText = (seconds: number | undefined): string => (seconds && Number.isFinite(seconds) ? fmtTime(seconds) : '—');

function goal(record: TrackRecord | null): string {
  if (!record?.corridas) return T('FIRST RUN HERE — set the bar to beat.');
  if (record.place === 1) return T('You own this track. Beat your best lap and your best rank score.');
  return T('Beat it: finish ahead of P{n} and push your rank score.').replace('{n}', () => String(record.place ?? '—'));
}

/** Gold in place of what is no colour. */
const color = (text: string): string => (/^#?([\da-f]{3}|[\da-f]{6})$/i.test(text) ? `#${text.replace('#', '')}` : '#FFC53D');

export const intro = { mostrar, fechar, recorde, registrar, DUR, ativa: (): boolean => up !== null };
export type TrackIntro = typeof intro;
