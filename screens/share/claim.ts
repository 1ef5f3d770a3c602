// The claim of a bonus: the player pastes the link of the post, the server reads the post and pays.
import { bonusLimpar, type ShareBonus } from '../../race/share-bonus.ts';
import { state } from '../../race/state.ts';
import { messageOf, semErro } from '../../ui/attempt.ts';
import { whileOff } from '../../ui/focus.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { playerAddress, pressConnect } from '../../wallet/connection.ts';
import type { Account } from '../account/perfil.ts';

const FAILED = 'Could not confirm this link. Try again.';

/** `paid` is called once the server has accepted the post. */
export function claimForm(bonus: ShareBonus, paid: () => void): HTMLElement {
  const { raceId, shareCode, qtdMuzzo } = bonus;
  const field = h('input', {
    class: 'ui-field', inputmode: 'url', autocomplete: 'off', autocapitalize: 'off', spellcheck: 'false',
    placeholder: T('Paste your post link (X or Telegram)'), 'aria-label': T('Paste your post link (X or Telegram)'),
  });
  const verify = h('button', { class: 'ui-btn go' }, T('VERIFY & CLAIM'));
  const message = h('p', { role: 'status' });
  const say = (text: string, kind = ''): void => {
    message.textContent = T(text);
    message.className = kind;
  };

  const submit = async (event: Event): Promise<void> => {
    event.preventDefault();
    const link = field.value.trim();
    say('');
    if (!link) return say('Paste the link to your post first.', 'wrong');
    const account = globalThis.ZNK_PERFIL;
    if (!account || verify.disabled) return;
    await whileOff([verify], () => check(account, link));
  };

  /** The card lies over everything else that could connect a wallet. */
  const check = async (account: Account, link: string): Promise<void> => {
    if (!playerAddress()) await pressConnect({ signs: true });
    if (!playerAddress()) return;
    say('Checking your post…');
    try {
      const { ok, ja, motivo } = await account.confirmarCompartilhamento(raceId, link);
      if (ok) return confirmed(ja);
      if (motivo.includes('ja foi usado')) say('This link was already used on another race. Post this race again and paste the new link.', 'wrong');
      // The server's words may name the code.
      else message.textContent = T(motivo.replace(shareCode, '{code}') || FAILED).replace('{code}', shareCode);
      message.className = 'wrong';
    } catch (error) {
      say(messageOf(error) || FAILED, 'wrong');
    }
  };

  const confirmed = (before: boolean): void => {
    say(before ? 'Already confirmed — your $MUZZO is on its way.' : 'Confirmed! Your $MUZZO is on its way.', 'ok');
    message.after(h('p', { class: 'hint' }, T('If your wallet holds no $MUZZO yet, this can take hours. It comes sooner once it does.')));
    field.disabled = true;
    verify.remove();
    bonusLimpar(raceId);
    paid();
    // By now another race may be on the results.
    if (state.bonusPendente?.raceId === raceId) semErro(() => globalThis.ZNK_RES_BONUS_OK?.());
  };

  const paste = async (): Promise<void> => {
    const text = (await navigator.clipboard.readText().catch(() => '')).trim();
    if (text) field.value = text;
    else field.focus();
  };
  const canRead = typeof navigator.clipboard?.readText === 'function';
  return h(
    'form',
    { class: 'claim', on: { submit } },
    h('p', null, T('Share your race below, then paste your post link here to claim'), ' ', h('b', null, `+${qtdMuzzo} $MUZZO`), '.'),
    h('div', null, field, canRead && h('button', { type: 'button', class: 'ui-btn', on: { click: () => void paste() } }, T('PASTE'))),
    verify,
    message,
  );
}
