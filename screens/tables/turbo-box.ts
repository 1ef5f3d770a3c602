// The box that sells levels for the race at hand.
import { content } from '../../content/content.ts';
import { UPGRADE_KEYS } from '../../content/prices.ts';
import { upgRelogio } from '../../race/upgrades.ts';
import { fill, h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { repaint, stage } from './actions.ts';
import { fmt } from './amounts.ts';
import type { Box } from './deal.ts';
import type { TableDialogState } from './steps.ts';
import { queimarTurbo, turboClique, turboCusto, turboEscolha, turboMax, turboPago, turboResta } from './turbo.ts';
import { write } from './write.ts';

/** In every language. */
const LABELS = { engine: 'MOTOR', tires: 'PNEUS', armor: 'BLINDAGEM', nitro: 'NITRO' };
/**
 * The highest level of each part. It sets how many buttons a row has, and the total that the
 * others' levels are counted against.
 */
const { maxNivel } = content.QUEIMA;

/**
 * Builds one row of level buttons for each upgrade key, once. Presses change the choice in the
 * dialog record through the functions of turbo.ts, and paint then reads choice, paid levels and
 * price back from there, so the buttons hold no state of their own.
 */
export function buildTurbo(): Box {
  const state = (): TableDialogState => stage.state!;
  // Wraps a change to the choice so that a repaint follows it; the price and the other buttons
  // depend on the same choice.
  const change = (how: () => void) => (): void => {
    how();
    repaint(state());
  };
  const title = h('span');
  const cost = h('span');
  const fine = h('p', { class: 'fine' });
  const rows = UPGRADE_KEYS.map((key) => {
    const levels = Array.from({ length: maxNivel }, (_, index) =>
      h('button', { 'aria-label': `${LABELS[key]} ${index + 1}`, on: { click: change(() => turboClique(state(), key, index + 1)) } }, index + 1));
    return { key, levels, element: h('div', null, h('dt', null, LABELS[key]), h('dd', null, h('div', { class: 'ui-nodes' }, levels))) };
  });
  const max = h('button', { class: 'ui-btn small', on: { click: change(() => turboMax(state())) } });
  const burn = h('button', { class: 'ui-btn small', on: { click: () => void queimarTurbo(state()) } });

  return {
    element: h('section', { class: 'ui-panel wing turbo' }, h('h2', { class: 'ui-head' }, title, cost), fine, h('dl', null, rows.map(({ element }) => element)), h('footer', null, max, burn)),
    paint(now) {
      const [chosen, paid, price] = [turboEscolha(now), turboPago(now), turboCusto(now)];
      write(title, T('RACE TURBO'));
      fill(cost, `${T('BURN')} `, h('b', null, fmt(price)), ' $MUZZO');
      fill(fine, terms(now));
      for (const { key, levels } of rows) {
        levels.forEach((button, index) => {
          const level = index + 1;
          // Paid is tested first, since a paid level may lie within the chosen ones too. With 1
          // paid and 3 chosen, level 1 is 'paid', 2 and 3 are 'on', 4 is 'next', and those above
          // get no class.
          button.className = level <= paid[key] ? 'paid' : level <= chosen[key] ? 'on' : level === chosen[key] + 1 ? 'next' : '';
          button.disabled = level <= paid[key];
          button.setAttribute('aria-pressed', String(level <= chosen[key]));
        });
      }
      write(max, T('MAX'));
      write(burn, T(now.queimando ? 'BURNING…' : 'BURN UPGRADE'));
      burn.disabled = price === 0 || now.queimando;
      // The burn becomes the main button only in the step after the player's own entry, while the
      // others' are awaited. Before that it can be pressed but doesn't compete with agreeing or
      // paying.
      burn.classList.toggle('main', price > 0 && !now.queimando && now.passo === 'esperar');
    },
  };
}

/** Price and term, the time that is left, and what the others have: every burn is public anyway. */
function terms(state: TableDialogState): Child[] {
  const left = upgRelogio(turboResta(state));
  // The player's own seat and seats without levels return an empty array, which flatMap drops, so
  // they leave no gap in the joined text.
  const others = (state.mesa?.jogadores ?? []).flatMap(({ slot, piloto, upg }) => {
    if (slot === state.slot || !upg) return [];
    // Levels of 2, 1, 0 and 3 add up to 6, shown against the highest level times the number of
    // keys.
    const total = UPGRADE_KEYS.reduce((sum, key) => sum + upg[key], 0);
    return `${piloto} ${total}/${maxNivel * UPGRADE_KEYS.length}`;
  });
  return [
    T('5,000 $MUZZO the whole car · lasts 24 h · this car only'),
    left && [' · ', h('b', null, `${T('ACTIVE')} ${left}`)],
    others.length > 0 && ` · ${T('grid')}: ${others.join(' · ')}`,
  ];
}
