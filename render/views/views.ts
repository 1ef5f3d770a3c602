// How the race is seen: the player's choice, kept between visits. What paints the other views comes when one is first chosen.

import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { local } from '../../ui/store.ts';
import type { GroundPoint } from '../view.ts';
import { cam, type EyeView } from './eye/camera.ts';
import type * as Eye from './eye/eye.ts';
import { MIGRA, MODOS, type ViewMode } from './modes.ts';

const STORED = 'znk2_visao';
const CLASSIC = 'classica';

let chosen = CLASSIC;
/** What paints all views but the classic one, once it has arrived. */
let eye: typeof Eye | null = null;
let code: Promise<typeof Eye> | null = null;
let asked = false;
/** Done when the chosen view can be shown, or won't be. */
let coming: Promise<void> | null = null;
const watchers: (() => void)[] = [];

/** Reads the last choice. An old name becomes the one that has taken its place. */
export function readChoice(): void {
  const stored = local.get(STORED) || CLASSIC;
  chosen = MIGRA[stored] ?? stored;
  if (chosen !== stored) local.set(STORED, chosen);
  prepare();
}

/** The chosen view; an unknown one is the classic. */
export const atual = (): ViewMode => MODOS.find(({ id }) => id === chosen) ?? MODOS[0]!;

export function escolher(id: string): void {
  chosen = id;
  cam.pronto = false;
  local.set(STORED, id);
  prepare();
  changed();
}

/** The next view of the table, after the last the first. */
export function proximo(): ViewMode {
  escolher(MODOS[(MODOS.indexOf(atual()) + 1) % MODOS.length]!.id);
  return atual();
}

/** Has `paint` called when another view is chosen, and when one has arrived. */
export function onChoice(paint: () => void): void {
  watchers.push(paint);
}

function changed(): void {
  for (const paint of watchers) paint();
}

/** True while the chosen view is still on its way. */
export const isComing = (): boolean => atual().id !== CLASSIC && !eye?.arrived(atual());

/** Milliseconds after which code that didn't come may be asked for again. */
const PATIENCE = 3000;

function fetchEye(): Promise<typeof Eye> {
  return (code ??= import('./eye/eye.ts').then(
    (module) => (eye = module),
    (error: unknown) => {
      setTimeout(() => (code = null), PATIENCE);
      throw error;
    },
  ));
}

/** Milliseconds of the classic view after which the others' pictures go: whoever looks through all views passes it. */
const PASSING = 5000;
let leaving: ReturnType<typeof setTimeout> | undefined;

/** Asks for all that the chosen view needs, and gives it up some time after it. A line that fails is tried again with the next choice. */
function prepare(): void {
  const needed = atual().id !== CLASSIC;
  clearTimeout(leaving);
  if (asked && !needed) leaving = setTimeout(giveUp, PASSING);
  if (asked || !needed) return;
  asked = true;
  coming = fetchEye()
    .then((module) => module.load(atual()))
    .then(changed)
    .catch((error: unknown) => {
      asked = false;
      console.error('visao', error);
      escolher(CLASSIC);
    });
}

function giveUp(): void {
  asked = false;
  void coming?.then(() => atual().id === CLASSIC && eye?.leave());
}

/** Gets all that the chosen view shows, a car from inside too: a race begins in it. Done when it has come or won't. */
export async function loadInside(car: Vehicle, race?: Race): Promise<void> {
  // What the others have shown was of the race before.
  if (atual().id === CLASSIC) giveUp();
  else await Promise.all([coming, fetchEye().then((module) => module.loadInside(car, atual(), race), () => {})]);
}

/** What other screens borrow from the views. Asks for it, and answers null meanwhile. */
function lent(): typeof Eye | null {
  if (!eye) fetchEye().catch(() => {});
  return eye;
}

/** Whether a race is seen along the road now, and not from above. */
export const looksAhead = (): boolean => atual().id !== CLASSIC && eye?.arrived(atual()) === true;

/** The view along the road that was painted last. */
let before: ViewMode | null = null;

/** Paints a frame in the chosen view. Null where that is the classic one, or has to stand in. */
export function chosenView(R: EyeView & { readonly foco: GroundPoint | null }): ((race: Race, hero: Vehicle, dt: number) => void) | null {
  const mode = atual();
  if (!eye || !looksAhead() || R.foco) return (before = null);
  const { paintEye, warmInside } = eye;
  return (race, hero, dt) => {
    // Over the road nobody holds the car's inside: that view stays until it is back.
    if (mode.carro || !before?.carro || warmInside(hero)) before = mode;
    paintEye(R, race, hero, dt, before);
  };
}

/** A view that fails is given up until the player chooses again. */
export const viewFailed = (): void => escolher(CLASSIC);

export const visao = {
  MODOS,
  cam,
  atual,
  escolher,
  proximo,
  /** Whether there is a renderer that asks for the chosen view. */
  ligar: (): boolean => Boolean(globalThis.ZNK_RENDER),
  /** Gets ready before the start what the chosen view will show. */
  aquecer: (race: Race): void => {
    if (atual().id !== CLASSIC) eye?.aquecer(race, atual());
  },
  /** A picture of a car from inside: "capo", "cabine" or "volante". */
  arteCarro: (kind: string, key: string): ReturnType<typeof Eye.arteCarro> => lent()?.arteCarro(kind, key) ?? null,
  /** A car's steering wheel with its display. False while it is on its way. */
  volante: (...given: Parameters<typeof Eye.wheelAlone>): boolean => lent()?.wheelAlone(...given) ?? false,
  /** The whole cockpit of a car that goes through its gears. */
  cabineGaragem: (...given: Parameters<typeof Eye.cabineGaragem>): void => lent()?.cabineGaragem(...given),
};
export type CameraViews = typeof visao;
