// The player's car as the player commands it.
import { quantSteer } from '../../sim/input.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { semErro } from '../../ui/attempt.ts';
import { state } from '../state.ts';
import { setUpFullscreen } from './fullscreen.ts';
import { clearKeys, keyboardDrives, setUpKeys, tecla } from './keys.ts';
import { setUpStick, stickSolta, stickSteering } from './stick.ts';
import { botao, clearTouch, setUpTouch, thumbsDrive } from './touch.ts';
import { setUpZoom } from './zoom.ts';

export { touchState } from './touch.ts';

export function setUpInput(): void {
  setUpKeys();
  setUpTouch();
  setUpStick();
  setUpZoom();
  setUpFullscreen();
  addEventListener('blur', soltaTudo);
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) soltaTudo();
  });
}

/** Writes keys, buttons and stick into the car's input. */
export function readInput({ input }: Vehicle): void {
  const right = tecla('KeyD', 'ArrowRight') || botao('right');
  const left = tecla('KeyA', 'ArrowLeft') || botao('left');
  input.steer = quantSteer(stickSteering() || Number(right) - Number(left));
  input.brake = tecla('KeyS', 'ArrowDown') || botao('brake') ? 1 : 0;
  // Thumbs have no pedal for it: the car goes unless it brakes.
  const rolls = thumbsDrive() && !keyboardDrives() && input.brake === 0;
  input.throttle = tecla('KeyW', 'ArrowUp') || rolls ? 1 : 0;
  input.handbrake = tecla('Space');
  input.boost = tecla('ShiftLeft', 'ShiftRight') || botao('boost');
  input.fire = tecla('KeyE') || botao('fire');
  input.drop = tecla('KeyR') || botao('drop');
}

/** Forgets what is held or was tapped, so that nothing leaks into the next race. */
export function clearInput(): void {
  clearKeys();
  clearTouch();
  stickSolta();
}

/** A window that loses the focus never hears of a key's release: the car follows at once. */
function soltaTudo(): void {
  clearInput();
  const { hero } = state;
  if (hero && !globalThis.ZNK_AUTO) semErro(() => readInput(hero));
}
