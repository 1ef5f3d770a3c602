// A wallet for the test chain inside the game server. It announces itself as any other does, holds a real key, and asks
// before it signs. Its key lies open in the browser's store: it is worth nothing anywhere else.
import {
  createKeyPairSignerFromPrivateKeyBytes,
  createSignableMessage,
  getBase58Codec,
  getBase64EncodedWireTransaction,
  getCompiledTransactionMessageDecoder,
  getInstructionsFromCompiledTransactionMessage,
  getTransactionDecoder,
  signTransaction,
  type KeyPairSigner,
  type Transaction,
} from '@solana/kit';
import { dialog } from '../../ui/dialog.ts';
import { h } from '../../ui/h.ts';
import { local, session } from '../../ui/store.ts';
import { wear } from '../../ui/wear.ts';
import { tokensOf } from '../amounts.ts';
import { rpc } from '../rpc.ts';
import { solana } from '../solana-config.ts';
import { CHAIN, type StandardWallet } from './standard.ts';
import styles from './test-wallet.css' with { type: 'text' };

wear(styles);

const NAME = 'Test Wallet';
const SECRET = 'test-wallet.secret';
const TRUSTED = 'test-wallet.trusted';
/** How a test answers for the player: "approve", "refuse", or "silent" for one who went for coffee. Without it a dialog asks. */
const ANSWER = 'test-wallet.answer';
const ICON = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32"><path fill="#12141D" d="M0 0h32v32H0z"/>' +
    '<path fill="#39FF88" d="M4 12l4-2 7 5-2 2-5-1zM28 12l-4-2-7 5 2 2 5-1z"/></svg>',
)}`;

/**
 * Page and wallet may load in either order. A page already listening takes `register` from the
 * event sent here; one that starts later sends app-ready with its own api, which the listener
 * answers. The key is loaded first, because the wallet's address comes from it.
 */
export async function announceTestWallet(): Promise<void> {
  const wallet = testWallet(await loadKey());
  const register = (api: { register(wallet: StandardWallet): void }): void => api.register(wallet);
  addEventListener('wallet-standard:app-ready', (event) => register((event as CustomEvent).detail));
  dispatchEvent(new CustomEvent('wallet-standard:register-wallet', { detail: register }));
}

function testWallet(signer: KeyPairSigner): StandardWallet {
  const account = { address: signer.address, chains: [CHAIN] };
  const listeners = new Set<(change: { accounts: (typeof account)[] }) => void>();
  let accounts: (typeof account)[] = [];
  // The list is replaced before the listeners run, so one that reads wallet.accounts already sees
  // the new state.
  const change = (now: typeof accounts): void => {
    accounts = now;
    for (const listener of listeners) listener({ accounts });
  };
  return {
    name: NAME,
    icon: ICON,
    // A getter, because `change` puts a new array in place; a plain property would stay at the
    // first, empty one.
    get accounts() {
      return accounts;
    },
    features: {
      'standard:connect': {
        async connect(options) {
          const trusted = local.get(TRUSTED) === 'yes';
          // A silent request must not open a dialog. It gets the list as it stands, empty after a
          // page load or a disconnect, and standardAdapter turns that into an error.
          if (options?.silent && !trusted) return { accounts };
          // Refusing throws, so neither the trust nor the account is set. Once trusted, later
          // connections skip the question, also after a reload.
          if (!trusted) await approve('CONNECT', ['The game will see your address.', signer.address]);
          local.set(TRUSTED, 'yes');
          const { value } = await rpc<{ value: number }>('getBalance', [signer.address]);
          // The faucet gives SOL for the fees and a purse of tokens.
          if (!value) await rpc('requestAirdrop', [signer.address, 0]);
          change([account]);
          return { accounts };
        },
      },
      'standard:disconnect': {
        async disconnect() {
          // Only the trust is dropped. The secret stays, so the next connection asks again but
          // brings back the same address.
          local.remove(TRUSTED);
          change([]);
        },
      },
      'standard:events': {
        on(_, listener) {
          listeners.add(listener);
          return () => listeners.delete(listener);
        },
      },
      'solana:signAndSendTransaction': {
        async signAndSendTransaction({ transaction }) {
          // The same decoded transaction is described to the player and then signed, so the text
          // matches what is sent. A refusal throws before the key is used.
          const unsigned = getTransactionDecoder().decode(transaction);
          await approve('SIGN A TRANSACTION', describe(unsigned));
          const signed = getBase64EncodedWireTransaction(await signTransaction([signer.keyPair], unsigned));
          const signature = await rpc<string>('sendTransaction', [signed, { encoding: 'base64' }]);
          // The node answers in base58 text, while the standard's reply carries bytes. In this
          // codec `encode` goes from text to bytes and `decode` back, the reverse of what the
          // names suggest.
          return [{ signature: Uint8Array.from(getBase58Codec().encode(signature)) }];
        },
      },
      'solana:signMessage': {
        async signMessage({ message }) {
          await approve('SIGN A TEXT', [new TextDecoder().decode(message)]);
          // One dictionary comes back for each message, keyed by the signer's address; a single
          // message went in, so the first is taken.
          const [signatures] = await signer.signMessages([createSignableMessage(message)]);
          return [{ signature: Uint8Array.from(signatures![signer.address]!) }];
        },
      },
    },
  };
}

async function loadKey(): Promise<KeyPairSigner> {
  const stored = local.get(SECRET);
  // A stored secret gives the same address on every visit; without one, 32 random bytes become the
  // private key. Writing it back below changes nothing for a stored one.
  const secret = stored ? getBase58Codec().encode(stored) : crypto.getRandomValues(new Uint8Array(32));
  local.set(SECRET, getBase58Codec().decode(secret));
  return createKeyPairSignerFromPrivateKeyBytes(Uint8Array.from(secret));
}

/**
 * Returns only on agreement; callers rely on the throw to stop them. With an answer set, "approve"
 * passes, "silent" never settles, and other words count as a refusal. Only without one is the
 * player asked.
 */
async function approve(title: string, lines: string[]): Promise<void> {
  const answer = session.get(ANSWER);
  if (answer === 'silent') await new Promise(() => {});
  const agreed = answer ? answer === 'approve' : await askPlayer(title, lines);
  if (!agreed) throw Object.assign(new Error('User rejected the request.'), { code: 4001 });
}

/** What a transaction does, in words: token amounts and memos; the rest is named. */
function describe(transaction: Transaction): string[] {
  const message = getCompiledTransactionMessageDecoder().decode(transaction.messageBytes);
  return getInstructionsFromCompiledTransactionMessage(message).map(({ programAddress, accounts, data }) => {
    const bytes = Uint8Array.from(data ?? []);
    if (programAddress.startsWith('Memo')) return `Memo: ${new TextDecoder().decode(bytes)}`;
    if (programAddress.startsWith('AToken')) return 'Open a token account for the receiver, if there is none.';
    // The first data byte of a token instruction is its number. Just these two are put into words;
    // others, and empty data, fall through to the plain "Call" line.
    const move = programAddress.startsWith('Token') && { 8: 'Burn', 12: 'Send' }[bytes[0]!];
    if (!move) return `Call ${programAddress}`;
    // Both instructions name the token's mint as their second account, after the account that the
    // tokens leave.
    const symbol = accounts?.[1]?.address === solana.SPONSOR_USDT_MINT ? 'USDT' : solana.MUZZO_SYMBOL;
    // The amount follows the first byte as eight bytes, lowest first: 12, 20 A1 07 and five zeros
    // is 500,000 units, shown as "Send 0.5" with six decimals. Reading from the buffer's start
    // works because `bytes` is a fresh copy; a view into a larger buffer could begin elsewhere.
    return `${move} ${tokensOf(new DataView(bytes.buffer).getBigUint64(1, true))} ${symbol}`;
  });
}

/** Speaks English alone, as a wallet of its own would speak its own language. */
function askPlayer(title: string, lines: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    // Closing the dialog without a choice counts as a refusal, so the request does not hang.
    const window = dialog({ title: [h('img', { src: ICON, alt: '' }), h('span', null, `${NAME} · ${title}`)], label: `${NAME}: ${title}`, onClose: () => resolve(false) });
    window.box.classList.add('test-wallet');
    window.box.dataset['noI18n'] = '';
    window.body.append(...lines.map((line) => h('p', null, line)), h('small', null, 'Play money: this wallet and its tokens exist on this machine only.'));
    const choose = (agreed: boolean) => (): void => {
      // Must come before the closing: a promise keeps its first result, so a false from onClose
      // can no longer undo an approval.
      resolve(agreed);
      window.close();
    };
    window.footer.append(
      h('button', { class: 'ui-btn', on: { click: choose(false) } }, 'REFUSE'),
      h('button', { class: 'ui-btn main', on: { click: choose(true) } }, 'APPROVE'),
    );
    window.open();
  });
}
