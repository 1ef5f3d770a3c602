// The card table of a raise round: who sits there, the pot, the chips, what is said, and the buttons.
import { assetUrl } from '../../render/images.ts';
import { dialog } from '../../ui/dialog.ts';
import { fill, h, type Child } from '../../ui/h.ts';
import { isCalm } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import styles from './bid.css' with { type: 'text' };
import { fmt, parseNum, ratio, type Round } from './raise-round.ts';

wear(styles);

/** Milliseconds. */
const COUNTING = 420;
const BETWEEN_CHIPS = 55;
const MOST_CHIPS = 64;
/** Times the base from which the pot warns. */
const HIGH = 4;

/** For the eye alone: the table is complete without it. */
function move(element: HTMLElement, frames: Keyframe[], duration: number, easing: string): void {
  if (!isCalm()) element.animate(frames, { duration, easing });
}

export interface Action {
  words: string;
  look: '' | 'main' | 'go';
  press(): void;
}

export type CardTable = ReturnType<typeof buildCardTable>;

export function buildCardTable() {
  const frame = dialog({ id: 'bid', title: '', dismissable: false });
  frame.box.dataset['noI18n'] = '';
  const seats = h('ol', { class: 'around' });
  const figure = h('b', { class: 'ui-num' });
  const label = h('p', { class: 'ui-label' });
  const times = h('p', { class: 'times' });
  const pile = h('div', { class: 'pile', 'aria-hidden': 'true' });
  const time = h('span');
  const speech = h('p', { class: 'speech', 'aria-live': 'polite' });
  const own = h('form', { class: 'own', hidden: true });
  frame.body.append(
    seats,
    h('div', { class: 'felt' }, pile, h('div', { class: 'pot' }, label, figure, times)),
    h('div', { class: 'time', 'aria-hidden': 'true' }, time),
    speech,
    own,
  );

  let shown = 0;
  let counting = 0;
  let drop = (): void => {};
  let agree = (): void => {};
  own.addEventListener('submit', (event) => {
    event.preventDefault();
    agree();
  });
  let running: Animation | undefined;

  function count(to: number): void {
    cancelAnimationFrame(counting);
    const from = shown;
    const begun = performance.now();
    const step = (now: number): void => {
      const k = Math.min(1, Math.max(0, now - begun) / COUNTING);
      shown = from + (to - from) * (1 - (1 - k) ** 3);
      figure.textContent = fmt(shown);
      if (k < 1) counting = requestAnimationFrame(step);
    };
    counting = requestAnimationFrame(step);
  }

  function land(color: string): void {
    if (!frame.isOpen) return;
    const share = (from: number, to: number): number => from + Math.random() * (to - from);
    // On both sides of the pot, which stays to be read on the lowest screen.
    const [angle, far] = [share(-0.8, 0.8) + (Math.random() < 0.5 ? Math.PI : 0), share(34, 50)];
    const place = { left: `${50 + far * Math.cos(angle)}%`, top: `${50 + far * Math.sin(angle)}%` };
    const chip = h('i', { style: { '--c': color, ...place } }, h('img', { src: assetUrl('ui/muzzo-logo.webp'), alt: '' }));
    const turn = `rotate(${share(-50, 50)}deg)`;
    chip.style.transform = turn;
    pile.append(chip);
    const above = `translate(${share(-160, 160)}px, -340px) rotate(${share(-300, 300)}deg)`;
    move(chip, [{ transform: above, opacity: 0 }, { opacity: 1, offset: 0.3 }, { transform: turn }], 380, 'cubic-bezier(.3, .1, .6, 1)');
    while (pile.childElementCount > MOST_CHIPS) pile.firstElementChild!.remove();
    drop();
  }

  return {
    open(coin: () => void): void {
      drop = coin;
      cancelAnimationFrame(counting);
      shown = 0;
      figure.textContent = '0';
      label.textContent = T('POT ON THE TABLE');
      frame.box.setAttribute('aria-label', label.textContent);
      pile.replaceChildren();
      own.hidden = true;
      frame.footer.replaceChildren();
      frame.open();
      frame.footer.hidden = false;
    },
    close(): void {
      cancelAnimationFrame(counting);
      running?.cancel();
      frame.close();
    },

    seats({ mesa, euId }: Round): void {
      const now = mesa.map(({ id, nome, valor, ativo }, index) => {
        const seat = seats.children[index] as HTMLElement | undefined;
        const error = ({ target }: Event): void => void ((target as HTMLElement).hidden = true);
        const card =
          seat?.dataset['id'] === id
            ? seat
            : h('li', { 'data-id': id }, h('img', { src: assetUrl(`drivers/${id}.webp`), alt: '', on: { error } }), h('b', null, nome), h('span', { class: 'ui-num' }));
        card.className = `${id === euId ? 'eu' : ''} ${ativo ? 'ativo' : ''}`;
        card.lastElementChild!.textContent = valor ? fmt(valor) : '';
        return card;
      });
      if (now.some((card, index) => card !== seats.children[index]) || now.length !== seats.childElementCount) seats.replaceChildren(...now);
    },

    pot(amount: number, base: number, pulse: boolean): void {
      count(amount);
      times.textContent = `×${ratio(amount, base)} ${T('of the base $MUZZO')}`;
      times.classList.toggle('high', amount / base >= HIGH);
      if (pulse) move(figure, [{ transform: 'scale(1.16)' }, { transform: 'none' }], 420, 'cubic-bezier(.2, 1.4, .3, 1)');
    },
    chips(many: number, color: string): void {
      for (let i = 0; i < many; i++) setTimeout(() => land(color), i * BETWEEN_CHIPS);
    },

    say(...words: Child[]): void {
      fill(speech, words);
      move(speech, [{ transform: 'scale(.94)', opacity: 0.2 }, { transform: 'none', opacity: 1 }], 240, 'ease-out');
    },

    runTime(duration: number): void {
      running?.cancel();
      running = time.animate([{ transform: 'scaleX(1)' }, { transform: 'scaleX(0)' }], { duration, fill: 'forwards' });
    },
    stopTime(): void {
      running?.cancel();
    },

    actions(actions: Action[]): void {
      const buttons = actions.map(({ words, look, press }) => h('button', { class: `ui-btn ${look}`, on: { click: press } }, words));
      frame.footer.replaceChildren(...buttons);
      buttons[0]?.focus({ preventScroll: true });
    },
    /** The last answer has been given; its buttons stay to be seen. */
    rest(): void {
      for (const button of frame.footer.querySelectorAll('button')) button.disabled = true;
      frame.box.focus({ preventScroll: true });
    },

    askAmount({ min, max, step }: { min: number; max: number; step: number }, cap: number, confirm: (amount: number) => void): void {
      const slider = h('input', { class: 'ui-slider', type: 'range', min, max, step, value: Math.round((min + max) / 2), 'aria-label': '$MUZZO' });
      const field = h('input', { class: 'ui-field', inputmode: 'decimal', autocomplete: 'off', value: fmt(Number(slider.value)), 'aria-label': '$MUZZO' });
      const paint = (): void => slider.style.setProperty('--v', String(max > min ? ((Number(slider.value) - min) / (max - min)) * 100 : 100));
      slider.addEventListener('input', () => {
        field.value = fmt(Number(slider.value));
        paint();
      });
      field.addEventListener('input', () => {
        const typed = parseNum(field.value);
        if (Number.isFinite(typed)) slider.value = String(Math.min(max, Math.max(min, typed)));
        paint();
      });
      agree = () => {
        const typed = parseNum(field.value);
        confirm(Math.min(max, Math.max(min, Math.round(Number.isFinite(typed) ? typed : Number(slider.value)))));
      };
      const range = `${T('between')} ${fmt(min)} ${T('and')} ${fmt(max)} · ${T('mode cap')} ${fmt(cap)}`;
      fill(own, slider, field, h('button', { class: 'ui-btn main' }, T('CONFIRM')), h('p', null, range));
      own.hidden = false;
      paint();
    },
    closeAmount(): void {
      own.hidden = true;
    },
  };
}
