// The one hand that writes on the race layer. It knows what stands there and touches the page only where something changes.
import { clamp } from '../../maths/numbers.ts';
import { fill, h, type Child } from '../../ui/h.ts';

/** An element, or the id of one. */
export type Place = string | Element;
type Aspect = 'content' | 'class' | 'width' | '--panel' | 'background' | 'transform' | 'opacity' | 'visibility';

interface Spot {
  element: HTMLElement;
  shown: Partial<Record<Aspect, string>>;
}

const hudMem = new Map<Place, Spot>();

/** Makes the next frame write everything anew. */
export function forgetHud(): void {
  hudMem.clear();
}

export function hudNo(place: Place): HTMLElement | null {
  return spotOf(place)?.element ?? null;
}

/** An element that is missing, or no longer on the page, is looked for again in the next frame. */
function spotOf(place: Place): Spot | null {
  const known = hudMem.get(place);
  if (known?.element.isConnected) return known;
  hudMem.delete(place);
  const element = typeof place === 'string' ? document.getElementById(place) : (place as HTMLElement);
  if (!element?.isConnected) return null;
  const spot: Spot = { element, shown: {} };
  hudMem.set(place, spot);
  return spot;
}

/** The element, when the page does not show this value yet; from now on it counts as shown. */
function toWrite(place: Place, aspect: Aspect, value: string): HTMLElement | null {
  const spot = spotOf(place);
  if (!spot || spot.shown[aspect] === value) return null;
  spot.shown[aspect] = value;
  return spot.element;
}

/** For places that the page's translation leaves alone. */
export function hudTxt(place: Place, text: string): void {
  const element = toWrite(place, 'content', text);
  if (!element) return;
  const node = element.firstChild;
  // A new text node would have the browser work out its styles, at every frame.
  if (node instanceof Text && node === element.lastChild) node.data = text;
  else element.textContent = text;
}

/** Content of several nodes. `key` says what it shows: the nodes are built only when that changes. */
export function hudNodes(place: Place, key: string, build: () => Child): void {
  const element = toWrite(place, 'content', key);
  if (element) fill(element, build());
}

export function hudCls(place: Place, classes: string): void {
  toWrite(place, 'class', classes)?.setAttribute('class', classes);
}

/** A share from 0 to 1 as the element's width. */
export function hudLarg(place: Place, share: number | undefined): void {
  hudStyle(place, 'width', `${(100 * clamp(share || 0, 0, 1)).toFixed(1)}%`);
}

export function hudStyle(place: Place, property: Exclude<Aspect, 'content' | 'class'>, value: string): void {
  toWrite(place, property, value)?.style.setProperty(property, value);
}

/** A row of `max` pips, the first `have` of them filled. */
export function pips(host: Place, have: number, max: number, extra = ''): void {
  hudNodes(host, `${have}/${max}`, () =>
    Array.from({ length: max }, (_, k) => h('i', { class: `${extra} ${k < have ? 'f' : ''}` })),
  );
}
