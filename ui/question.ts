// A question before something that nobody can take back.
import { dialog, type Dialog, type DialogOptions } from './dialog.ts';
import { fill, h, type Child } from './h.ts';
import styles from './question.css' with { type: 'text' };
import { wear } from './wear.ts';

wear(styles);

interface Question extends DialogOptions {
  /** What there is to know beside the question itself, which is the title. */
  body?: Child;
  no: Child;
  yes: Child;
  agreed: () => void;
}

export function ask({ body, no, yes, agreed, ...options }: Question): Dialog {
  const asked = dialog(options);
  const agree = (): void => {
    asked.close();
    agreed();
  };
  asked.box.classList.add('ui-question');
  fill(asked.body, body);
  // The first one has the focus: a key pressed in haste must cost nothing.
  asked.footer.append(
    h('button', { class: 'ui-btn main', on: { click: asked.close } }, no),
    h('button', { class: 'ui-btn harm', on: { click: agree } }, yes),
  );
  asked.open();
  return asked;
}
