// The city picker: one postcard for each city of the season. It draws, keeps the choice and reports it; the shell decides.
import type { TrackDef } from '../../content/tracks.ts';
import { assetUrl } from '../../render/images.ts';
import { semErro } from '../../ui/attempt.ts';
import { fill, h } from '../../ui/h.ts';
import { inTurn } from '../../ui/load-order.ts';
import { boxInWindow } from '../../ui/page.ts';
import { hang } from '../hang.ts';
import { cityCard, themeOf, triple, type CityCard } from './city-card.ts';
import { dados } from './city-themes.ts';
import './cidades.css';

export interface CityPickerOptions {
  host: HTMLElement;
  /** The screen: it wears the chosen city's colours and its painting. */
  tela: HTMLElement;
  /** The way on, and the legend. */
  cta: HTMLElement;
  /**
   * Its contents are replaced at each choice by the track's name and the city's motto.
   */
  alvo: HTMLElement;
  tracks: readonly TrackDef[];
  /**
   * Decides the order of the cards and the stage numbers, whatever the order of `tracks`.
   */
  season: readonly string[];
  unlocked: readonly string[];
  /**
   * Only a wish: if it is locked or has no card, the first unlocked city of the season is taken.
   */
  selected: string;
  pontos: (track: TrackDef) => { x: number; z: number }[];
  /** Only for the player's own choice. */
  onSelect: (id: string) => void;
}

/**
 * The state below belongs to the module, so there is one picker at a time, and another `montar`
 * takes it over.
 */
let options: CityPickerOptions | null = null;
/**
 * A Map keeps the order of insertion, which is that of the season, so its values can go straight
 * into the grid.
 */
const cards = new Map<string, CityCard>();
const listening = new WeakSet<HTMLElement>();
let selected = '';
/** The background canvas that is painted next. */
let canvasTurn = 0;
/** The card under the pointer. */
let hovered = '';
/**
 * The latest position as fractions of the card's box. It also tells whether a frame has been asked
 * for: null means none is waiting.
 */
let pointer: { card: HTMLElement; x: number; y: number } | null = null;

/**
 * Defaults that do nothing. The picker calls whatever stands in `globalThis.ZNK_CIDADES_HOOKS`,
 * not this object directly.
 */
export const cidadesHooks = {
  onCityHover(_id: string): void {},
  onCitySelect(_id: string): void {},
  onRaceStart(_id: string): void {},
};
export type CityPickerHooks = typeof cidadesHooks;

function montar(wanted: CityPickerOptions): void {
  options = wanted;
  const { host, tracks, season, unlocked, pontos } = wanted;
  cards.clear();
  selected = '';
  // An id without a track gets no card but still uses up its number: if the second is unknown, the
  // third stays stage 3.
  season.forEach((id, index) => {
    const track = tracks.find((row) => row.id === id);
    if (track) cards.set(id, cityCard(track, index + 1, !unlocked.includes(id), pontos(track)));
  });
  // The cards have to be in the page before paintings are asked for, since `askForPainting` gives
  // up on a card that isn't connected.
  fill(host, [...cards.values()].map(({ element }) => element));
  host.classList.add('cidades-grid');
  host.classList.remove('tem-sel');
  listen(host);

  // An unknown id gives undefined, which isn't false, so it counts as not open.
  const open = (id: string): boolean => cards.get(id)?.locked === false;
  const first = open(wanted.selected) ? wanted.selected : (season.find((id) => unlocked.includes(id)) ?? '');
  selecionar(first, true);
  // The chosen city comes first in the queue, and the Set drops its second mention, so each
  // painting is asked for once. An empty `first` finds no card and ends at once.
  for (const id of new Set([first, ...cards.keys()])) void inTurn('s-stage', () => askForPainting(id));
}

/** Done when the painting has come, or won't. */
async function askForPainting(id: string): Promise<void> {
  // Looked up when its turn comes, not when it was queued, because the cards may have been
  // replaced or taken off the page by then.
  const card = cards.get(id);
  if (!card?.element.isConnected) return;
  const { element, painting } = card;
  // The listeners go on before the painting is hung, so that neither a quick arrival nor a quick
  // failure is missed.
  painting.addEventListener('load', () => {
    element.classList.add('pronta');
    // The city may have been chosen before its painting came; `paintBackground` did nothing then
    // and gets its chance now.
    if (id === selected) paintBackground();
  });
  painting.addEventListener('error', () => {
    element.classList.add('pronta');
    painting.hidden = true;
  });
  await hang(painting, assetUrl(`cidade/${id}.webp`));
}

/** False when there is no such card, or it is locked. */
function selecionar(id: string, silent = false): boolean {
  const chosen = cards.get(id);
  const track = options?.tracks.find((row) => row.id === id);
  // Everything is checked before anything changes, so a refused choice leaves the previous one
  // standing.
  if (!options || !chosen || !track || chosen.locked) return false;
  selected = id;
  for (const card of cards.values()) {
    card.element.classList.toggle('sel', card === chosen);
    card.element.setAttribute('aria-pressed', String(card === chosen));
  }
  options.host.classList.add('tem-sel');
  const { season, unlocked } = options;
  const last = season.findLast((city) => unlocked.includes(city));
  // The furthest unlocked city is the next race, unless it is the season's first. With A and B
  // unlocked out of A, B, C, choosing B says "NEXT RACE" and A "SELECTED"; with A alone it says
  // "SELECTED".
  chosen.pill.textContent = id === last && id !== season[0] ? 'NEXT RACE' : 'SELECTED';

  const { c1, c2, lema } = themeOf(track);
  // A city without a theme of its own leaves the screen in its former colours, though its card
  // wears the track's palette.
  if (dados[id]) {
    for (const [name, value] of Object.entries({ '--c1': c1, '--c2': c2, '--rgb': triple(c1) })) {
      options.tela.style.setProperty(name, value);
    }
  }
  paintBackground();
  const name = options.cta.querySelector('.cta-cidade');
  if (name) name.textContent = track.name;
  fill(options.alvo, h('b', { 'data-no-i18n': true }, `${track.name} — ${track.subtitle}`), h('span', null, lema));
  semErro(() => globalThis.ZNK_I18N?.aplicar());
  // Comes last, so a hook finds the new choice complete. `silent` spares it the choice that
  // `montar` makes by itself.
  if (!silent) semErro(() => globalThis.ZNK_CIDADES_HOOKS?.onCitySelect(id));
  return true;
}

/** The chosen painting fades in under the cards; until it is there the last one stays. */
function paintBackground(): void {
  const painting = cards.get(selected)?.painting;
  const canvases = options?.tela.querySelectorAll<HTMLCanvasElement>('.mundo canvas');
  const canvas = canvases?.[canvasTurn];
  // `complete` is also true for an image that failed, so the natural width has to be tested as
  // well: it is 0 when there is nothing to draw.
  if (!canvases || !canvas || !painting?.complete || !painting.naturalWidth) return;
  // Setting the size wipes a canvas, so it has to come before the drawing.
  canvas.width = painting.naturalWidth;
  canvas.height = painting.naturalHeight;
  canvas.getContext('2d')!.drawImage(painting, 0, 0);
  for (const one of canvases) one.classList.toggle('on', one === canvas);
  // The next painting goes to another canvas while this one stays visible. With two canvases the
  // turns run 0, 1, 0.
  canvasTurn = (canvasTurn + 1) % canvases.length;
}

/** Once for each grid element: it stays when its cards are replaced. */
function listen(host: HTMLElement): void {
  if (listening.has(host)) return;
  listening.add(host);
  host.addEventListener('pointermove', (event) => {
    const card = cardAt(event.target);
    if (!card) return;
    const { left, top, width, height } = boxInWindow(card);
    // Has to stand before `pointer` is set: further moves in the same frame then only replace the
    // position and ask for no second frame.
    if (!pointer) requestAnimationFrame(followPointer);
    pointer = { card, x: (event.clientX - left) / width, y: (event.clientY - top) / height };
  });
  host.addEventListener('pointerover', ({ target }) => {
    const id = cardAt(target)?.dataset['id'];
    // `pointerover` bubbles up from every element inside a card, so without the comparison the
    // hook would run again and again over the same card.
    if (!id || id === hovered) return;
    hovered = id;
    semErro(() => globalThis.ZNK_CIDADES_HOOKS?.onCityHover(id));
  });
  host.addEventListener('pointerout', ({ target, relatedTarget }) => {
    const card = cardAt(target);
    // Going from one child to another also sends `pointerout`; the card is left only when the new
    // target lies outside it. A null target, as when the pointer leaves the window, counts as
    // outside.
    if (!card || card.contains(relatedTarget as Node | null)) return;
    if (hovered === card.dataset['id']) hovered = '';
    setParallax(card, 0, 0);
  });
  host.addEventListener('click', ({ target }) => press(cardAt(target)));
}

const cardAt = (target: EventTarget | null): HTMLElement | null =>
  target instanceof Element ? target.closest<HTMLElement>('.cidade') : null;

function press(card: HTMLElement | null): void {
  const id = card?.dataset['id'];
  if (!card || !id) return;
  if (cards.get(id)?.locked) {
    // The class has to be off while the layout is read on the next line; taken off and put back in
    // one go, it would look unchanged to the browser and no animation would start.
    card.classList.remove('refused');
    void card.offsetWidth; // Starts the shake again.
    card.classList.add('refused');
  } else if (selecionar(id)) {
    // Reported only after `selecionar` has accepted the card. Code that calls `selecionar` itself
    // gets its answer from the return value and doesn't trigger `onSelect`.
    options?.onSelect(id);
  }
}

/** At most once a frame, however often the pointer moves. */
function followPointer(): void {
  if (!pointer) return;
  const { card, x, y } = pointer;
  // Emptied so that the next move asks for a frame again.
  pointer = null;
  card.style.setProperty('--light-x', `${(x * 100).toFixed(1)}%`);
  card.style.setProperty('--light-y', `${(y * 100).toFixed(1)}%`);
  // Moves the range from 0…1 to -1…1 with the centre of the card at 0: an x of 0.75 becomes 0.5.
  // Leaving the card sets both back to 0.
  setParallax(card, 2 * x - 1, 2 * y - 1);
}

function setParallax(card: HTMLElement, x: number, y: number): void {
  card.style.setProperty('--px', x.toFixed(2));
  card.style.setProperty('--py', y.toFixed(2));
}

export const cidades = { montar, selecionar, dados, atual: (): string => selected };
export type CityPicker = typeof cidades;
