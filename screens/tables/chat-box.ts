// What the players of a table say to each other until the race.
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { enviarFala, stage } from './actions.ts';
import type { Box } from './deal.ts';
import { write } from './write.ts';

/**
 * Builds the chat panel once and repaints it from the dialog state. A submitted line goes through
 * enviarFala, and whatever has been heard of the chat arrives as `falas`, which paint turns into
 * list items. The record is taken from stage at each submit, because every opening of the dialog
 * makes a new one.
 */
export function buildChat(): Box {
  const list = h('ol', { class: 'ui-talk', 'aria-live': 'polite' });
  const field = h('input', { class: 'ui-field', maxlength: 200, spellcheck: 'false', autocomplete: 'off', enterkeyhint: 'send' });
  const send = h('button', { class: 'ui-btn' });
  const submit = async (event: Event): Promise<void> => {
    event.preventDefault();
    const state = stage.state!;
    const text = field.value.trim();
    if (!text || !state.mesaId) return;
    // Emptied before the await: a second submit in the meantime finds no text and returns, so the
    // line isn't sent twice.
    field.value = '';
    // Nothing that was typed is lost, nor what has been typed since.
    await enviarFala(state, text).catch(() => void (field.value = `${text} ${field.value}`.trim()));
  };
  let shown: unknown = null;

  return {
    element: h('section', { class: 'ui-panel wing chat' }, list, h('form', { on: { submit } }, field, send)),
    paint({ falas, slot, piloto }) {
      field.placeholder = T('talk to the other zinko…');
      field.setAttribute('aria-label', field.placeholder);
      write(send, T('SEND'));
      if (falas.length === 0) write(list, T('Say something while the grid fills.'));
      // Hearing lines makes a new array, so the same reference means nothing new. Rebuilding at
      // every repaint would also jump the list back to its end while someone reads further up.
      if (shown === falas) return;
      shown = falas;
      if (falas.length === 0) return;
      list.replaceChildren(
        ...falas.map((line) => {
          // Two players may drive the same car, so the slot decides wherever both the line and the
          // player have one; only otherwise does the driver.
          const own = line.slot === undefined || slot === null ? line.piloto === piloto : line.slot === slot;
          return h('li', { class: own ? 'me' : '', 'data-id': line.piloto }, h('b', { class: 'ui-tint' }, `${line.piloto.toUpperCase()}:`), ` ${line.texto}`);
        }),
      );
      list.scrollTop = list.scrollHeight;
    },
  };
}
