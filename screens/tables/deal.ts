// What the race is worth: the base beside a higher stake, each amount over its own button.
import { fill, h } from '../../ui/h.ts';
import { icon } from '../../ui/icon.ts';
import { T } from '../../ui/translate.ts';
import { sessao } from '../../wallet/sessao.ts';
import { plainPortrait } from '../drivers/portraits.ts';
import { agreeOnBase, propor, responder, stage } from './actions.ts';
import { digitsOf, fmt, multiple, paraRaw, paraTokens } from './amounts.ts';
import { ownSeat, type TableDialogState } from './steps.ts';
import { write } from './write.ts';

/**
 * Builds the stake panel: the base with its own button, and beside it either the raise that is on
 * the table or the form to propose one. Typed digits and shortcuts both pass through `typed`,
 * which stores the raw amount as `oferta` in the dialog record, and paintOffer draws the multiple
 * and the buttons from that. paint picks the half to show by `proposta`, and changes nothing until
 * a table is known. The handlers ask stage for the record at each event, since a new opening
 * replaces it.
 */
const FACTORS = [2n, 5n, 10n, 50n];
/** The chain can't hold an amount of more. */
const DIGITS = 13;

export interface Box {
  element: HTMLElement;
  paint(state: TableDialogState): void;
}

/**
 * Wraps the element it is given rather than its text, so the caller keeps hold of the amount and
 * can go on writing to it.
 */
export const sum = (amount: HTMLElement): HTMLElement => h('p', { class: 'ui-sum' }, amount, ' $MUZZO');

export function buildDeal(): Box {
  const state = (): TableDialogState => stage.state!;
  const players = h('p', { class: 'ui-label' });
  const base = h('b', { class: 'ui-num' });
  // The same button means two things: with a raise on the table it turns that down, without one it
  // agrees to the base.
  const runAtBase = (): void => void (state().mesa?.proposta ? responder(state(), false) : agreeOnBase(state()));
  const low = h('button', { class: 'ui-btn harm', on: { click: runAtBase } });

  const title = h('h2', { class: 'ui-head' });
  const raised = h('b', { class: 'ui-num' });
  const by = h('p', { class: 'by' });
  const accept = h('button', { class: 'ui-btn go', on: { click: () => void responder(state(), true) } });

  const times = h('b', { class: 'ui-num' });
  const typed = (): void => {
    const digits = digitsOf(field.value);
    // Written back only when something was stripped, since setting the value can move the caret
    // while the player types.
    if (digits !== field.value) field.value = digits;
    state().oferta = paraRaw(digits);
    paintOffer(state());
  };
  const field = h('input', {
    class: 'ui-field', inputmode: 'numeric', autocomplete: 'off', maxlength: DIGITS, 'aria-label': '$MUZZO', on: { input: typed },
  });
  const shortcuts = FACTORS.map((factor) => {
    const click = (): void => {
      // A value set by script fires no input event, so `typed` has to be called by hand. At a base
      // of 100 tokens, 5x puts 500 in the field.
      field.value = String(paraTokens(state().mesa!.baseRaw * factor));
      typed();
    };
    // Inside a form a button submits unless its type says otherwise; this one must only fill the
    // field.
    return h('button', { class: 'ui-btn small', type: 'button', on: { click } }, `${factor}x`);
  });
  const propose = h('button', { class: 'ui-btn main' });
  const submit = (event: Event): void => {
    event.preventDefault();
    if (!propose.disabled) void propor(state());
  };
  const form = h('form', { on: { submit } }, h('div', { class: 'type' }, field, times), h('div', { class: 'times' }, shortcuts), propose);
  const more = h('div', { class: 'ui-panel gloss more' }, title, by, sum(raised), accept, form);

  // Needs a table in the state: the multiple, the shortcuts and the limit are all measured against
  // its base.
  function paintOffer({ oferta, mesa }: TableDialogState): void {
    const offer = oferta ?? 0n;
    write(raised, fmt(offer));
    raised.classList.toggle('long', fmt(offer).length > 6);
    write(times, multiple(offer, mesa!.baseRaw));
    shortcuts.forEach((button, index) => button.setAttribute('aria-pressed', String(offer === mesa!.baseRaw * FACTORS[index]!)));
    // An offer has to exceed the base: at a base of 100, 100 keeps the button off and 101 turns it
    // on. An `oferta` of null counts as 0 and keeps it off too.
    propose.disabled = offer <= mesa!.baseRaw;
  }

  return {
    element: h('section', { class: 'deal' }, h('div', { class: 'base' }, players, sum(base), low), more),
    paint(now) {
      const { mesa, oferta } = now;
      if (!mesa) return;
      const { proposta, baseRaw, jogadores } = mesa;
      const own = proposta?.de === sessao.carteira();
      // Asked is whoever has a seat, didn't make the proposal and hasn't answered it. Without a
      // seat the comparison is undefined with null, which is false, so no accept button appears.
      const asked = proposta !== null && !own && ownSeat(now)?.aceitou === null;
      write(players, perPlayer(now));
      write(base, fmt(baseRaw));
      write(low, `${T('RUN AT ')}${fmt(baseRaw)}`);
      // Running at the base is on offer before any raise, and to those who still owe an answer to
      // one. The proposer and those who have answered don't see it.
      low.hidden = proposta !== null && !asked;
      write(title, T(proposta ? 'ON THE TABLE' : 'RAISE IT?'));
      form.hidden = proposta !== null;
      by.hidden = proposta === null;
      accept.hidden = !asked;
      if (proposta) {
        const proposer = jogadores.find(({ slot }) => slot === proposta.slot)?.piloto;
        const words = own ? 'your proposal · waiting for the others' : 'proposed by the other zinko';
        // Refilled only when the proposer or the words differ, so that an ordinary repaint leaves
        // the portrait in place. Comparing the translated words also catches a change of language.
        if (by.dataset['id'] !== proposer || by.lastChild?.textContent !== T(words)) {
          by.dataset['id'] = proposer ?? '';
          fill(by, proposer && h('span', { class: 'ui-face' }, plainPortrait(proposer)), T(words));
        }
        write(raised, fmt(proposta.valorRaw));
        raised.classList.toggle('long', fmt(proposta.valorRaw).length > 6);
        if (accept.lastChild?.textContent !== T('I AM IN')) fill(accept, icon('cheque'), T('I AM IN'));
        return;
      }
      write(propose, T('PROPOSE'));
      // The first paint without a proposal suggests twice the base, 200 for a base of 100. Going
      // through `typed` makes `oferta` non-null, so later paints keep what the player has chosen.
      if (oferta === null) {
        field.value = String(paraTokens(baseRaw * 2n));
        typed();
      } else {
        // A field that is typed into is never written to: an empty one stands for 0.
        if (paraRaw(field.value) !== oferta) field.value = String(paraTokens(oferta));
        paintOffer(now);
      }
    },
  };
}

/** How many play, and that each of them pays. */
export const perPlayer = ({ modo }: TableDialogState): string => `${T('PER PLAYER')} · ${modo.jogadores ?? 2} ${T('players')}`;
