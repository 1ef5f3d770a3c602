// The stick under the left thumb, and the choice between it and two arrows.
import { audio } from '../../audio/audio.ts';
import { fill, h } from '../../ui/h.ts';
import { local } from '../../ui/store.ts';
import { element, girado, onClick } from '../../ui/page.ts';
import { readStick } from './stick-reading.ts';
import { shrunk } from './zoom.ts';

const KEY = 'znk2_dir';
/** How far from its centre, in its own widths, the stick still catches a thumb. */
const CATCH = 0.85;

type Holder = number | 'mouse';

/** False: steering by the two arrows. */
let modoAnalogico = true;
let stickSteer = 0;
let stickId: Holder | null = null;
/** Read when the stick is taken: reading the layout at every move would hold up the frame. */
let stickRect: DOMRect | null = null;

/** −1 to 1; 0 when idle, or when the arrows steer. */
export const stickSteering = (): number => (modoAnalogico ? stickSteer : 0);

export function setUpStick(): void {
  modoAnalogico = local.get(KEY) !== 'setas';
  pintarModoDir();
  onClick('modoDir', () => {
    modoAnalogico = !modoAnalogico;
    local.set(KEY, modoAnalogico ? 'analog' : 'setas');
    audio.sfx.ui();
    pintarModoDir();
  });
  element('stick').addEventListener('mousedown', (event) => {
    event.preventDefault();
    takeStick('mouse', event.clientX, event.clientY);
  });
  addEventListener('mousemove', (event) => moveStick('mouse', event.clientX, event.clientY));
  addEventListener('mouseup', () => letGoOfStick('mouse'));
  addEventListener('resize', () => (stickRect = null));
}

function pintarModoDir(): void {
  element('touch').classList.toggle('analog', modoAnalogico);
  const button = element('modoDir');
  fill(button, 'CONTROL:', ' ', h('b', null, modoAnalogico ? 'ANALOG' : 'ARROWS'));
  globalThis.ZNK_I18N?.aplicar(button);
  if (!modoAnalogico) stickSolta();
}

/** Whether a thumb that lands here means the stick. */
export function noStick(x: number, y: number): boolean {
  if (!modoAnalogico) return false;
  const box = element('stick').getBoundingClientRect();
  const away = Math.hypot(x - box.x - box.width / 2, y - box.y - box.height / 2);
  return box.width > 0 && away < CATCH * box.width;
}

export function takeStick(holder: Holder, x: number, y: number): void {
  stickId = holder;
  stickRect = element('stick').getBoundingClientRect();
  element('stick').classList.add('ativo');
  moveStick(holder, x, y);
}

export function moveStick(holder: Holder, x: number, y: number): void {
  if (stickId !== holder) return;
  const box = (stickRect ??= element('stick').getBoundingClientRect());
  const by = shrunk();
  const reading = readStick(by * (x - box.x - box.width / 2), by * (y - box.y - box.height / 2), girado());
  stickSteer = reading.steer;
  placeKnob(reading.x, reading.y);
}

export function letGoOfStick(holder: Holder): void {
  if (stickId === holder) stickSolta();
}

/** The finger that holds the stick, unless it is among those on the screen. */
export function dropLostStick(onScreen: ReadonlySet<number>): void {
  if (typeof stickId === 'number' && !onScreen.has(stickId)) stickSolta();
}

export function stickSolta(): void {
  stickId = null;
  stickSteer = 0;
  element('stick').classList.remove('ativo');
  placeKnob(0, 0);
}

function placeKnob(x: number, y: number): void {
  const knob = element('stick').firstElementChild as HTMLElement;
  knob.style.transform = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px)`;
}
