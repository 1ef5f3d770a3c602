// Whoever wants to leave a table's race is asked first. The race goes on behind the question, and thumbs go on driving.
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';

let question: Dialog | null = null;

export function askToLeave(leave: () => void): void {
  // Asked twice, it only takes the keyboard back.
  if (question?.isOpen) return question.open();
  const asked = dialog({
    id: 'mesa-sair',
    title: T('Leave the race? Your $MUZZO stays in the pot and goes to whoever finishes.'),
    // A button that kept the focus would be pressed by the handbrake.
    onClose: () => document.activeElement instanceof HTMLElement && document.activeElement.blur(),
  });
  const quit = (): void => {
    asked.close();
    leave();
  };
  // The first one has the focus: a key pressed in haste must not cost the entry.
  asked.footer.append(
    h('button', { class: 'ui-btn main', on: { click: asked.close } }, T('RESUME')),
    h('button', { class: 'ui-btn harm', on: { click: quit } }, T('QUIT')),
  );
  question = asked;
  asked.open();
}

/** The race is over, one way or another. */
export const forgetQuestion = (): void => question?.close();
