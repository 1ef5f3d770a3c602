// The start of a race as television shows it: three lamps, three figures, GO! It reads the countdown and writes nothing into the race.
import type { Race } from '../../sim/race.ts';
import { fill, h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { element } from '../../ui/page.ts';
import './start-lights.css';

type Key = 'R' | '3' | '2' | '1' | 'G';

interface Scene {
  lamps: number;
  /** Milliseconds until it is taken away. */
  stays: number;
  sparks: number;
  /** Pixels that the sparks fly, at least and at most. */
  reach: [number, number];
}

const DIGIT = { stays: 1000, sparks: 12, reach: [50, 160] } satisfies Partial<Scene>;
const SCENES: Record<Key, Scene> = {
  R: { lamps: 0, stays: 4200, sparks: 0, reach: [0, 0] },
  3: { ...DIGIT, lamps: 1 },
  2: { ...DIGIT, lamps: 2 },
  1: { ...DIGIT, lamps: 3 },
  G: { lamps: 3, stays: 1150, sparks: 26, reach: [90, 290] },
};
const LAMPS = 3;
/** Seconds of race in which GO! may still come. */
const LATEST_GO = 3;
const SHAKE = 600;
let shaking = 0;

const SX = {
  el: null as HTMLElement | null,
  /** What was shown last in this race. */
  ultimo: null as Key | null,
  kicker: '',
  /** Laps of the race; 0 is not shown. */
  voltas: 0,
  t: 0,
  faiscas,
  tremor,
};

export interface StartLights {
  estado: typeof SX;
  mostrar(n: number): void;
}

export function setUpStartLights(): void {
  globalThis.ZNK_LARGADA_FX = {
    estado: SX,
    mostrar(n) {
      SX.ultimo = null;
      largadaFx(n);
    },
  };
}

/** A race begins: its banner, and all lights may come again. */
export function newStart(kicker: string, laps: number): void {
  Object.assign(SX, { kicker, voltas: laps, ultimo: null });
}

export function followCountdown(race: Readonly<Race>, intro: boolean): void {
  if (race.state === 'countdown') {
    if (!intro) largadaFx(Math.ceil(race.countdown));
  } else if (SX.ultimo && SX.ultimo !== 'R' && SX.ultimo !== 'G' && race.time < LATEST_GO) {
    largadaFx(0);
  }
}

/** Shows what belongs to a rounded-up countdown; nothing when it shows already. */
function largadaFx(n: number): void {
  const key = n > LAMPS ? 'R' : n > 0 ? (String(n) as Key) : 'G';
  if (key === SX.ultimo) return;
  SX.ultimo = key;
  const overlay = SX.el ?? sxMontar();
  clearTimeout(SX.t);
  // The animations start over only when the page has been laid out without them.
  overlay.className = '';
  overlay.getBoundingClientRect();

  const { lamps, stays } = SCENES[key];
  const word = key === 'R' ? T('ARE YOU READY?') : key === 'G' ? T('GO!') : key;
  if (key === 'R') {
    fill(part('.banner'), h('b', null, SX.kicker), ' ', SX.voltas > 0 && h('i', null, `${SX.voltas} ${T('LAPS')}`));
  }
  for (const [i, lamp] of [...part('.lamps').children].entries()) lamp.classList.toggle('lit', i < lamps);
  part('.word').textContent = word;
  // The colours that come apart behind the word are drawn from a copy.
  part('.word').dataset['word'] = word;
  overlay.className = `on f-${key}`;
  if (key !== 'R') {
    faiscas(part('.sparks'), key);
    tremor(key);
  }
  SX.t = window.setTimeout(() => overlay.classList.remove('on'), stays);
}

function sxMontar(): HTMLElement {
  const overlay = h(
    'div',
    { id: 'sx', 'aria-hidden': 'true', 'data-no-i18n': true },
    h('div', { class: 'sparks' }),
    h('div', { class: 'banner' }),
    h('div', { class: 'lamps' }, Array.from({ length: LAMPS }, () => h('i'))),
    h('div', { class: 'core' }, h('div', { class: 'bar' }), h('div', { class: 'word' })),
  );
  document.body.append(overlay);
  SX.el = overlay;
  return overlay;
}

const part = (selector: string): HTMLElement => SX.el!.querySelector<HTMLElement>(selector)!;

/** Sparks fly from the word to all sides, evenly but for a few degrees. */
function faiscas(layer: HTMLElement, key: Key): void {
  const { sparks, reach } = SCENES[key];
  const between = (least: number, most: number): number => least + Math.random() * (most - least);
  fill(
    layer,
    Array.from({ length: sparks }, (_, i) =>
      h('i', {
        style: {
          '--way': `${((360 * i) / sparks + between(-7, 7)).toFixed(1)}deg`,
          '--far': `${Math.round(between(...reach))}px`,
          'animation-duration': `${between(0.45, 0.85).toFixed(2)}s`,
        },
      }),
    ),
  );
}

/** Shakes the picture alone: the page itself may be turned. */
function tremor(key: Key): void {
  const canvas = element('game');
  const rest = (): void => canvas.classList.remove('shake', 'hard');
  clearTimeout(shaking);
  rest();
  canvas.getBoundingClientRect();
  canvas.classList.add('shake');
  canvas.classList.toggle('hard', key === 'G');
  shaking = window.setTimeout(rest, SHAKE);
}
