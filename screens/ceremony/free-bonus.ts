// Tokens picked up on the track: theirs who win and share the race. In the store's build, coins that are the player's already.
import { count } from '../../ui/format.ts';
import { fill, h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import type { ResultScreenData } from '../results/face.ts';
import { art, line } from './icons.ts';
import { panel } from './pieces.ts';

/** So many items count, each worth so many tokens. */
const MOST = 50;
const WORTH = 100;

/** Of the race last shown. */
const bonus = {
  /** Whole tokens as the server granted them, ready to read. */
  granted: null as string | null,
  claimed: false,
  /** The server has said that there is none. */
  none: false,
};

export function freeBonus(data: ResultScreenData): HTMLElement {
  if (!data.refeito) Object.assign(bonus, { granted: data.muzzoPago, claimed: false, none: false });
  const repaint = (): void => {
    const body = document.querySelector('#res-aaa .ra-free .body');
    if (body) fill(body, bodyOf(data));
    pulse(bonus.claimed ? null : bonus.granted);
  };
  globalThis.ZNK_RES_BONUS = (amount) => {
    Object.assign(bonus, { granted: amount, claimed: false, none: amount === null });
    repaint();
  };
  globalThis.ZNK_RES_BONUS_OK = () => {
    bonus.claimed = true;
    repaint();
  };
  pulse(bonus.claimed ? null : bonus.granted);
  return globalThis.ZNK_LOJA ? coins(data) : tokens(data);
}

const collected = ({ muzzoColetado }: ResultScreenData): HTMLElement =>
  h('div', { class: 'got' }, art('muzzo'), h('b', { class: 'ui-num' }, muzzoColetado), h('small', null, T('COLLECTED')));

const tokens = (data: ResultScreenData): HTMLElement =>
  panel(
    'ra-free',
    900,
    '$MUZZO FREE',
    'moeda',
    collected(data),
    h('div', { class: 'body', 'aria-live': 'polite' }, bodyOf(data)),
    h('p', { class: 'foot' }, T('Paid by the house when you win and share. No stake, no cost.')),
  );

const coins = (data: ResultScreenData): HTMLElement =>
  panel(
    'ra-free',
    900,
    'MUZZO COINS',
    'moeda',
    collected(data),
    h('div', { class: 'sum' }, `+${data.lojaGanho} ${T('COINS')}`),
    h('p', null, `${T('Balance')} ${data.lojaSaldo}. ${T('Spend them on car upgrades in the garage.')}`),
  );

/** Without anything to say the count stands alone. */
function bodyOf({ place, muzzoColetado: got, withoutBonus }: ResultScreenData): Child {
  if (withoutBonus) return null;
  const say = (text: string): HTMLElement => h('p', null, T(text));
  if (place !== 1) return say(got > 0 ? 'Win the race to receive them' : 'Collect $MUZZO on the track');
  if (got <= 0) return say('Collect $MUZZO on the track to earn more');
  if (bonus.none) return null;
  const amount = h('span', { class: 'amount' }, `+${bonus.granted ?? count(Math.min(got, MOST) * WORTH)} $MUZZO`);
  if (bonus.claimed) return [h('div', { class: 'sum' }, amount), say('Confirmed! Your $MUZZO is on its way.')];
  return [
    h('div', { class: 'sum' }, amount, h('span', { class: 'ui-chip go' }, line('partilha'), T('SHARE TO EARN'))),
    say(bonus.granted === null ? 'Preparing your share code…' : 'You only get this $MUZZO if you share. Post your race on X or Telegram and paste the link to claim.'),
  ];
}

/** The share button glows while there is something to earn with it. */
export function pulse(amount: string | null): void {
  const button = document.getElementById('b-share');
  button?.classList.toggle('ra-pulse', amount !== null);
  button?.querySelector('.badge')?.remove();
  if (amount !== null) button?.append(h('span', { class: 'badge' }, art('muzzo'), `+${amount}`));
}
