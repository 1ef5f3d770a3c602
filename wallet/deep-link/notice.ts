// What the player sees while Phantom has the word: what happens there, and the way to it and back.
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import type { PendingDeepLinkRequest } from './connection.ts';
import styles from './notice.css' with { type: 'text' };

const STEPS = ['Phantom opens on this phone.', 'Check and approve there.', 'Come back to this browser: the game continues right here.'];

interface Showing {
  tipo: PendingDeepLinkRequest['tipo'];
  /** What the player is asked for. */
  oque: string;
  /** Phantom opens by itself. */
  opened: boolean;
  onOpen(): void;
  /** `nth` counts the presses from 0. */
  onOtherWay(nth: number): void;
  onCancel(): void;
}

interface Notice {
  frame: Dialog;
  show(showing: Showing): void;
}

let built: Notice | null = null;
let note = '';

/** Why the next request asks for the same again; empty when it doesn't. */
export function setNote(reason: string): void {
  note = reason;
}

export function mostrarAviso(showing: Showing): void {
  built ??= build();
  built.show(showing);
  built.frame.open();
}

export function hideNotice(): void {
  built?.frame.close();
}

function build(): Notice {
  wear(styles);
  let now: Showing;
  let others = 0;
  const title = h('h1');
  const what = h('p', { class: 'what' });
  const steps = STEPS.map(() => h('li'));
  const button = (look: string, click: () => void) => h('button', { class: `ui-btn ${look}`, on: { click } });
  const open = button('main', () => {
    now.onOpen();
    paint(true);
  });
  const other = button('bare small', () => {
    now.onOtherWay(others++);
    paint(true);
  });
  const cancel = button('', () => now.onCancel());
  const status = h('p', { class: 'status', role: 'status' });

  const paint = (opened: boolean): void => {
    const signsIn = now.tipo === 'signMessage';
    title.textContent = T(signsIn ? 'ALREADY CONNECTED · SIGN IN' : 'APPROVE IN PHANTOM');
    what.textContent = T(now.oque);
    steps.forEach((step, index) => (step.textContent = T(STEPS[index]!)));
    open.textContent = T(opened ? 'OPEN PHANTOM AGAIN' : 'OPEN PHANTOM');
    other.textContent = T('REQUEST NOT SHOWING? TRY ANOTHER WAY');
    other.hidden = !opened;
    cancel.textContent = T('CANCEL');
    status.textContent = opened ? T('Waiting for Phantom…') : note;
    status.classList.toggle('ui-wait', opened);
  };

  // A thumb beside it must not throw an approval away.
  const frame = dialog({ id: 'pdl', title: [h('i', { class: 'ui-gaze asking' }), title], label: 'Phantom', dismissable: false });
  frame.box.dataset['noI18n'] = '';
  frame.body.append(what, h('ol', null, steps), open, other, cancel, status);
  return {
    frame,
    show(showing) {
      now = showing;
      others = 0;
      paint(showing.opened);
    },
  };
}
