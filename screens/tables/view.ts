// The dialog of a table, painted from what is known of it.
import { goFullscreen } from '../../race/input/fullscreen.ts';
import { dialog } from '../../ui/dialog.ts';
import { h } from '../../ui/h.ts';
import { isTouch } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { followWithLights } from '../../wallet/payments/progress.ts';
import { avancar, fechar, hasSession, stage } from './actions.ts';
import { fmt } from './amounts.ts';
import { buildChat } from './chat-box.ts';
import { buildDeal, perPlayer, sum } from './deal.ts';
import { buildSeats } from './seats.ts';
import type { Step, TableDialogState } from './steps.ts';
import styles from './table.css' with { type: 'text' };
import { buildTurbo } from './turbo-box.ts';
import { write } from './write.ts';

wear(styles);

const LINES: Record<Step, string> = {
  entrar: 'Sign in with your wallet. The signature moves no tokens — it only proves the wallet is yours.',
  sentar: 'Get in. Your $MUZZO is only charged on the next step.',
  esperarGrade: 'You are in. Nothing has been charged — the amount is agreed once the grid is full.',
  negociar: 'The grid is full. Agree on how much this race is worth — nobody has paid anything yet.',
  pagar: 'Pay your $MUZZO. It goes to the treasury and comes back as prize — or back to you if the grid never fills.',
  esperar: 'Your $MUZZO is in. The race starts by itself when the grid fills.',
  correndo: '',
};

const TALKING: Step[] = ['esperarGrade', 'negociar', 'pagar', 'esperar'];
const FULL: Step[] = ['negociar', 'pagar', 'esperar'];

interface View {
  open(): void;
  close(): void;
  paint(state: TableDialogState): void;
  tell: typeof stage.tell;
}

export function buildView(): View {
  const name = h('small');
  const title = h('h1', { class: 'ui-title' }, h('span'), ' ', name);
  const line = h('p');
  const frame = dialog({
    id: 'mesa',
    title: [title, line],
    label: 'TABLE',
    // The countdown takes the player along. Later the race comes whatever is on the page.
    dismissable: () => !stage.open || stage.state?.passo !== 'correndo',
    onClose: fechar,
  });
  frame.box.dataset['noI18n'] = '';

  const [seats, deal, turbo, chat] = [buildSeats(), buildDeal(), buildTurbo(), buildChat()];
  const full = h('p', { class: 'ui-head full', role: 'status' });
  const told = h('p', { class: 'told', role: 'status', 'aria-live': 'polite' });
  const players = h('p', { class: 'ui-label' });
  const amount = h('b', { class: 'ui-num' });
  const lights = h('span', { class: 'ui-gaze' });
  const main = h('button', { class: 'ui-btn main', autofocus: true, on: { click: () => void avancar(stage.state!) } });
  const pay = h('section', { class: 'ui-panel gloss pay' }, players, sum(amount), lights, main);
  followWithLights(lights);
  const clock = h('p', { class: 'clock' }, h('span'), ' ', h('b', { class: 'ui-num' }), ' ', h('small'));
  const terms = h('p', { class: 'terms' });
  const number = h('b', { class: 'ui-num' });
  const ready = h('p');
  const count = h('div', { class: 'count', 'aria-live': 'assertive' }, number, ready);
  const leave = h('button', { class: 'ui-btn harm', on: { click: frame.close } }, h('span'), ' ', h('kbd', null, 'ESC'));
  // What lies between the boxes is no way out: a thumb that misses a button would give up the seat.
  const floor = h('div', { class: 'floor' });
  frame.body.append(floor, seats.element, full, told, pay, deal.element, turbo.element, chat.element, clock, terms, count);
  frame.footer.append(leave);
  // Phones leave fullscreen for a wallet's app. Browsers grant one thing for a press, and one that pays or signs needs it for the wallet.
  frame.box.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest('button');
    const pays = button === main ? stage.state?.passo === 'pagar' : button?.closest('.turbo footer');
    if (isTouch() && button && hasSession() && !pays) goFullscreen(false);
  }, true);

  function paintClock({ mesa, passo }: TableDialogState): void {
    const until = mesa?.prazoEntrada;
    clock.hidden = !until || !TALKING.includes(passo);
    if (!until) return;
    const [before, left, after] = clock.children as unknown as [HTMLElement, HTMLElement, HTMLElement];
    const seconds = Math.max(0, Math.round((until - Date.now()) / 1000));
    write(before, T('the table expires in '));
    write(left, `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`);
    write(after, T('if it does not fill, every $MUZZO comes back whole'));
  }

  function paint(state: TableDialogState): void {
    const { passo, modo, mesa, erro, aviso, ocupado, countdown } = state;
    const running = passo === 'correndo';
    frame.box.setAttribute('aria-label', T('TABLE'));
    write(title.firstElementChild as HTMLElement, T('TABLE'));
    write(name, modo.nome ? `· ${T(modo.nome)}` : '');
    write(line, T(LINES[passo]));
    seats.paint(state);
    write(full, T(gridLine(state)));
    full.hidden = !TALKING.includes(passo);
    write(told, T(erro || aviso));
    told.classList.toggle('aguardando', erro === '');

    pay.hidden = passo === 'negociar' || running;
    const stake = fmt(mesa?.valorRaw ?? modo.fichaRaw ?? 0);
    write(players, perPlayer(state));
    write(amount, stake);
    write(main, mainWords(state, stake));
    main.disabled = ocupado || passo === 'esperarGrade' || passo === 'esperar';
    // While a payment is under way its lights tell.
    main.setAttribute('aria-busy', String(main.disabled && passo !== 'pagar'));

    deal.element.hidden = passo !== 'negociar';
    if (passo === 'negociar') deal.paint(state);
    turbo.element.hidden = !FULL.includes(passo);
    if (FULL.includes(passo)) turbo.paint(state);
    chat.element.hidden = !TALKING.includes(passo);
    if (TALKING.includes(passo)) chat.paint(state);
    paintClock(state);
    write(terms, `${T('Prize comes from the players, not from the house. Fee ')}${modo.taxaPct ?? 5}%. ${T('Quitting mid-race forfeits your $MUZZO.')}`);
    terms.hidden = running;
    frame.footer.hidden = running && erro === '';
    write(leave.firstElementChild as HTMLElement, T(running ? 'CLOSE' : passo === 'esperar' ? 'LEAVE' : 'CANCEL'));
    count.hidden = !running || erro !== '';
    write(number, T(countdown));
    write(ready, T('GET READY'));

    // A control that is gone would leave the keyboard to the page behind. The main button gets it back when it can be pressed.
    const { activeElement: held } = document;
    const free = !held || held === document.body || held === frame.box;
    if (frame.isOpen && free) (pay.hidden || main.disabled ? frame.box : main).focus({ preventScroll: true });
  }

  function tell(reason: string | null): boolean {
    if (stage.open || !frame.isOpen) return false;
    if (reason === null) frame.close();
    else paint(Object.assign(stage.state!, { erro: reason }));
    return true;
  }

  return { open: frame.open, close: frame.close, paint, tell };
}

function gridLine({ mesa }: TableDialogState): string {
  const missing = mesa?.faltam ?? 0;
  if (missing === 1) return 'ONE ZINKO TO GO';
  if (missing > 1) return `${missing} ${T('ZINKOS TO GO')}`;
  return mesa?.status === 'negociando' ? 'GRID FULL — AGREE ON THE AMOUNT' : 'GRID FULL — GET READY';
}

function mainWords({ passo, ocupado }: TableDialogState, stake: string): string {
  if (passo === 'entrar') return T(ocupado ? 'SIGNING…' : 'SIGN IN');
  if (passo === 'sentar') return T(ocupado ? 'GETTING IN…' : 'GET IN THE RACE');
  if (passo !== 'pagar') return T('WAITING…');
  return ocupado ? T('WAITING FOR THE WALLET…') : `${T('PAY')} ${stake} $MUZZO`;
}
