// What came of the last thing that the player did on the profile's page, with the lights of a payment beside it. Both outlive
// every repaint.
import { h } from '../../ui/h.ts';
import { followWithLights } from '../../wallet/payments/progress.ts';

const lights = h('i');
const text = h('span');
const line = h('p', { class: 'aviso', role: 'status' }, lights, text);
followWithLights(lights);

export const noticeLine = (): HTMLElement => line;

export function dizer(words = '', good = false): void {
  text.textContent = words;
  line.classList.toggle('go', good);
}
