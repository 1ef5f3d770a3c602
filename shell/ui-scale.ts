// How large the menus are on a desktop: they are designed for a window 720 px high, and fit into one 900 px wide.
import { clamp } from '../maths/numbers.ts';
import { semErro } from '../ui/attempt.ts';
import { girado, isTouch } from '../ui/page.ts';
import { buildGarage } from '../screens/drivers/driver-select.ts';
import { buildShop } from '../screens/garage/workshop.ts';
import { state } from '../race/state.ts';

const DESIGN_HEIGHT = 720;
const LEAST_WIDTH = 900;
/** Milliseconds of rest after the last resize. */
const REST = 120;

export function setUpScale(): void {
  let resting = 0;
  ajustarEscalaUI();
  addEventListener('resize', () => {
    clearTimeout(resting);
    resting = window.setTimeout(ajustarEscalaUI, REST);
  });
}

function ajustarEscalaUI(): void {
  const { classList } = document.body;
  const desk = !isTouch();
  classList.toggle('desk', desk);
  const k = desk ? clamp(Math.min(innerHeight / DESIGN_HEIGHT, innerWidth / LEAST_WIDTH), 0.75, 3) : 1;
  document.documentElement.style.setProperty('--k', k.toFixed(3));
  globalThis.ZNK_UIK = k;
  if (!desk || girado()) return;
  if (state.screen === 's-garage') semErro(buildGarage);
  if (state.screen === 's-shop') semErro(buildShop);
}
