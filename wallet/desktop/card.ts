// The panel of the desktop app's wallet as the player sees it. It shows what the app tells, and asks the app.
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { curto } from '../../ui/format.ts';
import { isFocusLost } from '../../ui/focus.ts';
import { fill, h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { settings } from '../solana-config.ts';
import { fmtAmount, isConnected, type DesktopAction, type DesktopWalletStatus } from './bridge.ts';
import styles from './card.css' with { type: 'text' };

// Once, when the module loads, and not in `buildCard`: the panel builds another card when the
// language has changed, and all of them share these styles.
wear(styles).id = 'dw-css';

/**
 * The panel holds one card and paints it with each status that it accepts, even while the dialog
 * is closed.
 */
export interface Card {
  frame: Dialog;
  paint(status: DesktopWalletStatus | null): void;
}

/**
 * How one state looks. The words are kept untranslated, and `paint` puts them through `T`.
 */
interface Look {
  pill: string;
  /** Of the pill. */
  look?: 'go' | 'harm';
  /** Of the lights. */
  gaze?: 'asking' | 'confirming' | 'done' | 'refused';
  says?: string;
  actions: readonly Action[];
}
/**
 * The card's buttons, which are not quite the app's actions: `reopen` has its own words but asks
 * for `connect` again.
 */
type Action = 'connect' | 'reopen' | 'cancel' | 'refresh' | 'disconnect';

/**
 * The order counts: the buttons are made in it, and `paint` takes the first one for `connect` when
 * it moves the focus.
 */
const BUTTONS: Record<Action, { words: string; asks: DesktopAction }> = {
  connect: { words: 'CONNECT WALLET', asks: 'connect' },
  reopen: { words: 'OPEN BROWSER AGAIN', asks: 'connect' },
  cancel: { words: 'CANCEL', asks: 'cancel' },
  refresh: { words: 'REFRESH', asks: 'refresh' },
  disconnect: { words: 'DISCONNECT', asks: 'disconnect' },
};

/**
 * By the app's state. The type admits undefined because a newer app may send a state that is not
 * listed; `paint` then makes up a look.
 */
const LOOKS: Record<string, Look | undefined> = {
  DISCONNECTED: {
    pill: 'NOT CONNECTED',
    says: 'Connect your Solana wallet (Phantom, MetaMask, Solflare, Backpack…) to see your $MUZZO balance.',
    actions: ['connect'],
  },
  CONNECTING: { pill: 'CONNECTING…', gaze: 'confirming', says: 'Contacting the Zinko wallet service…', actions: [] },
  WAITING_FOR_PHANTOM: {
    pill: 'WAITING FOR WALLET',
    gaze: 'asking',
    says: 'Finish in your browser: choose your wallet and approve the sign-in message. The game will come back on its own.',
    actions: ['reopen', 'cancel'],
  },
  WAITING_FOR_SIGNATURE: { pill: 'WAITING FOR SIGNATURE', gaze: 'asking', actions: [] },
  VERIFYING: { pill: 'VERIFYING', gaze: 'confirming', says: 'Signature received. Confirming with the Zinko server…', actions: [] },
  CONNECTED: { pill: 'WALLET CONNECTED', look: 'go', gaze: 'done', actions: ['refresh', 'disconnect'] },
  RPC_LOADING: { pill: 'UPDATING BALANCE', look: 'go', gaze: 'done', actions: ['refresh', 'disconnect'] },
  ERROR: { pill: 'ERROR', look: 'harm', actions: ['connect'] },
  SESSION_EXPIRED: { pill: 'SESSION EXPIRED', look: 'harm', actions: ['connect'] },
};
/**
 * These set the pill's `busy` class. RPC_LOADING is here although it also counts as connected.
 */
const BUSY = ['CONNECTING', 'WAITING_FOR_PHANTOM', 'WAITING_FOR_SIGNATURE', 'VERIFYING', 'RPC_LOADING'];

/**
 * Builds all elements once; later only `paint` changes them. The fixed texts are translated here,
 * so another language needs a new card. `ask` returns nothing: what comes of a press arrives as a
 * new status through `paint`.
 */
export function buildCard(ask: (action: DesktopAction) => void, onClose: () => void): Card {
  const lights = h('i');
  const dev = h('p', { class: 'dev', hidden: true }, T('DEVELOPMENT MODE — NOT MAINNET PRODUCTION'));
  const pill = h('span', null);
  const address = h('p', { class: 'address', 'data-no-i18n': true });
  const label = h('p', { class: 'ui-label' }, T('$MUZZO BALANCE'));
  const balance = h('p', { class: 'ui-sum', 'data-no-i18n': true });
  const meta = h('p', { class: 'meta', 'data-no-i18n': true });
  const message = h('p', { class: 'says', role: 'status' });
  const host = h('b', { 'data-no-i18n': true });
  // `data-action` holds the card's own name and not `asks`, or `paint` could not tell `reopen`
  // from `connect`.
  const buttons = Object.entries(BUTTONS).map(([action, { words, asks }]) =>
    h('button', { class: `ui-btn ${action === 'connect' ? 'main' : ''}`, 'data-action': action, on: { click: () => ask(asks) } }, T(words)),
  );
  // `frame` is declared further down; that works because it is read only at the click.
  const close = h('button', { class: 'x', 'data-action': 'close', 'aria-label': T('CLOSE'), on: { click: () => frame.close() } }, '×');

  const frame = dialog({ id: 'dw', title: [close, dev, lights, h('h1', { id: 'dw-ttl' }, T('WALLET')), pill], onClose });
  frame.box.setAttribute('aria-labelledby', 'dw-ttl');
  frame.body.append(
    address, label, balance, meta, message,
    h('div', { class: 'actions' }, buttons),
    h(
      'p',
      { class: 'note' },
      T('CONNECT WALLET opens your browser at'), ' ', host, '. ',
      T('Your wallet signs a message that proves the wallet is yours —'), ' ', h('b', null, T('it moves no tokens')), '. ',
      T('The game never asks for your seed phrase or private key; anyone who does is a scammer.'),
    ),
  );

  const paint = (status: DesktopWalletStatus | null): void => {
    // Null, before the app has told anything, is painted as DISCONNECTED.
    const { state, wallet, devMode = false, authDomain, balance: read } = status ?? { state: 'DISCONNECTED' };
    const connected = isConnected(status);
    // An unlisted state such as "PAUSED" shows its own name in the pill, with the `refused` lights
    // and the connect button.
    const { pill: words, look, gaze = 'refused', actions }: Look = LOOKS[state] ?? { pill: state, actions: ['connect'] };
    dev.hidden = !devMode;
    // An empty `authDomain` falls through as well. `settings.game` has to be empty or a full
    // address, since `new URL` throws on a relative one.
    host.textContent = authDomain || new URL(settings.game || location.href).host;
    lights.className = `ui-gaze ${gaze}`;
    pill.className = `ui-chip ${look ?? ''} ${BUSY.includes(state) ? 'busy' : ''}`;
    fill(pill, h('i'), T(words));

    // The address depends on `wallet` alone and can show in any state, while the balance needs a
    // connected one. The full address is in the tooltip.
    address.hidden = !wallet;
    address.textContent = curto(wallet ?? '');
    address.title = wallet ?? '';
    label.hidden = balance.hidden = !connected;
    // Used only while no balance has been read. During an update, one that is already there stays
    // in view.
    const none = state === 'RPC_LOADING' ? '…' : '—';
    fill(balance, h('b', { class: 'ui-num' }, read ? fmtAmount(read.uiAmountString) : none), read && [' ', h('small', null, '$MUZZO')]);
    // The exact text, with what `fmtAmount` cuts off: "5.009" reads 5 on the card and 5.009 here.
    balance.title = read ? `${read.uiAmountString} $MUZZO` : '';
    // `whenRead` relies on this check for its `updatedAt!`.
    meta.textContent = connected && read?.updatedAt ? whenRead(read) : '';

    const [says, wrong] = wordsFor(status);
    message.hidden = !says;
    message.textContent = says;
    message.classList.toggle('wrong', wrong);

    // An error with a known address offers connect, refresh and disconnect; without an address,
    // only connect. The list is copied, so the shared entry in `LOOKS` stays unchanged.
    const shown = state === 'ERROR' && wallet ? [...actions, 'refresh', 'disconnect'] : actions;
    for (const button of buttons) {
      const action = button.dataset['action'] as Action;
      button.hidden = !shown.includes(action);
      // During an update the button stays in its place but can't be pressed again.
      button.disabled = action === 'refresh' && state === 'RPC_LOADING';
    }
    // The button that was pressed may be gone, and the keyboard with it. It goes on to one that connects, never to one that lets go.
    const [connect] = buttons;
    // Statuses also arrive while the card is closed; without `isOpen` they would pull the focus
    // out of the game. When connected, the connect button is hidden and the dialog's box takes the
    // focus.
    if (frame.isOpen && isFocusLost()) (connect!.hidden ? frame.box : connect!).focus();
  };
  return { frame, paint };
}

/**
 * Slot 250 reads "Solana mainnet · slot 250 · updated" and then the time in the player's own
 * format. A numeric `updatedAt` is taken as milliseconds since the epoch.
 */
const whenRead = ({ slot, updatedAt }: NonNullable<DesktopWalletStatus['balance']>): string =>
  [T('Solana mainnet'), `${T('slot')} ${slot}`, `${T('updated')} ${new Date(updatedAt!).toLocaleTimeString()}`].join(' · ');

/** What the player reads, and whether it tells of a failure. */
function wordsFor(status: DesktopWalletStatus | null): [says: string, wrong: boolean] {
  const { state, error, balanceError } = status ?? { state: 'DISCONNECTED' };
  // An `error` that comes with another state, such as CONNECTING, is passed over, and that state's
  // own words are shown. In these three it goes before them.
  if (error && ['ERROR', 'SESSION_EXPIRED', 'DISCONNECTED'].includes(state)) return [error.message, true];
  // The balance line may still show an older amount, so this says that it was not updated.
  if (balanceError && isConnected(status)) return [`${T('Balance not updated:')} ${balanceError.message}`, true];
  return [T(LOOKS[state]?.says ?? ''), false];
}
