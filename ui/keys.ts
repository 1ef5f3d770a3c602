// Every key of the page comes in here, and nowhere else. It goes to the first that wants it: whatever lies over the page,
// the track intro, the race, the screen.

const ORDER = ['dialog', 'intro', 'race', 'screen'] as const;
type Layer = (typeof ORDER)[number];

/** Answers true to keep the key from everybody further down. What the browser does with it is up to the handler. */
export type KeyHandler = (event: KeyboardEvent) => boolean;

export interface KeyWatcher {
  pressed(event: KeyboardEvent): void;
  released?(event: KeyboardEvent): void;
}

const handlers: Record<Layer, KeyHandler[]> = { dialog: [], intro: [], race: [], screen: [] };
const watchers: KeyWatcher[] = [];
let listening = false;
let covered = (): void => {};

/** The newest of a layer is asked first. Calling the answer ends it. */
export function onKeys(layer: Layer, handler: KeyHandler): () => void {
  listen();
  handlers[layer].unshift(handler);
  if (layer === 'dialog') covered();
  return () => {
    handlers[layer] = handlers[layer].filter((one) => one !== handler);
    if (layer === 'dialog') covered();
  };
}

/** Hears when something comes to lie over the page, and when it goes. */
export function whenCovered(act: () => void): void {
  covered = act;
}

/**
 * Hears of every key that is meant for the game, before anybody is asked for it: who ends the track intro with the
 * pedal down starts with the pedal down. Releases are heard of always, so that nothing stays pressed.
 */
export function watchKeys(watcher: KeyWatcher): void {
  listen();
  watchers.push(watcher);
}

function listen(): void {
  if (listening) return;
  listening = true;
  addEventListener('keydown', pressed, true);
  addEventListener('keyup', (event) => watchers.forEach((watcher) => watcher.released?.(event)), true);
}

function pressed(event: KeyboardEvent): void {
  // A key held down presses a button once, not one on each screen that follows.
  const presses = event.key === 'Enter' || event.key === ' ';
  if (event.repeat && presses && event.target instanceof HTMLButtonElement) event.preventDefault();
  if (handlers.dialog.some((handler) => handler(event)) || typesInto(event.target)) return;
  for (const watcher of watchers) watcher.pressed(event);
  ORDER.slice(1).some((layer) => handlers[layer].some((handler) => handler(event)));
}

/** Keys go to a field now, or to something that lies over the page. A gamepad asks before it presses a button of the screen. */
export const keysAreTaken = (): boolean => handlers.dialog.length > 0 || typesInto(document.activeElement);

/** A key typed into a field is for the field. */
function typesInto(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea, select'));
}

/** Part of a shortcut of the browser or the system. */
export const isShortcut = ({ ctrlKey, metaKey, altKey }: KeyboardEvent): boolean => ctrlKey || metaKey || altKey;
