// Whoever wants to leave a table's race is asked first. The race goes on behind the question, and thumbs go on driving.
import type { Dialog } from '../../ui/dialog.ts';
import { ask } from '../../ui/question.ts';
import { T } from '../../ui/translate.ts';

let question: Dialog | null = null;

export function askToLeave(leave: () => void): void {
  // Asked twice, it only takes the keyboard back.
  if (question?.isOpen) return question.open();
  question = ask({
    id: 'mesa-leave',
    title: T('Leave the race? Your $MUZZO stays in the pot and goes to whoever finishes.'),
    no: T('RESUME'),
    yes: T('QUIT'),
    agreed: leave,
    // A button that kept the focus would be pressed by the handbrake.
    onClose: () => document.activeElement instanceof HTMLElement && document.activeElement.blur(),
  });
}

/** The race is over, one way or another. */
export const forgetQuestion = (): void => question?.close();
