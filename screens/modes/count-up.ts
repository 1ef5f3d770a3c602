// The season's prize counts up when its door is chosen.
import { count } from '../../ui/format.ts';

const DURATION = 900;
/** A number with whatever a language groups its digits by. */
const NUMBER = /\d(?:[\d., \u00A0\u202F]*\d)?/;
const SEPARATOR = /[., \u00A0\u202F]/;

let frame = 0;

export function stopCount(): void {
  cancelAnimationFrame(frame);
}

/** Whatever else the line says stands still. */
export function countUp(line: HTMLElement, goesOn: () => boolean): void {
  stopCount();
  const final = line.dataset['full'] ?? '';
  line.textContent = final;
  line.style.minWidth = '';
  const found = NUMBER.exec(final)?.[0];
  if (!found) return;
  const target = Number(found.replace(/\D/g, ''));
  const separator = SEPARATOR.exec(found)?.[0] ?? '';
  frame = requestAnimationFrame((begun) => {
    if (!line.isConnected || !line.offsetWidth) return;
    line.style.minWidth = `${line.offsetWidth}px`;
    const step = (now: number): void => {
      const k = Math.min(1, Math.max(0, now - begun) / DURATION);
      const value = Math.round(target * (1 - (1 - k) ** 3));
      const runs = k < 1 && goesOn();
      line.textContent = runs ? final.replace(found, () => count(value).replaceAll(',', separator)) : final;
      if (runs) frame = requestAnimationFrame(step);
    };
    step(begun);
  });
}
