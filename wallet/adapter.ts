// The one shape in which the game uses every wallet, and what stands beside wallets in the list.

/** An account; its text is the base58 address. */
export interface PublicKey {
  toString(): string;
}

/** What a wallet is asked to sign. Old wallets serialise it themselves. */
export interface UnsignedTransaction {
  /** The whole transaction with room for signatures, and the message alone. */
  serialize(): Uint8Array;
  serializeMessage(): Uint8Array;
}

export interface ConnectOptions {
  /** Fail rather than open a window or an app. */
  silent?: boolean;
}

export interface WalletAdapter {
  id?: string;
  /** As the wallet registered: any text at all. */
  name: string;
  icon?: string | null;
  source: 'standard' | 'injected' | 'deeplink' | 'desktop';
  installed: true;
  deeplink?: boolean;
  readonly publicKey: PublicKey | null;
  connect(options?: ConnectOptions): Promise<{ publicKey: PublicKey }>;
  disconnect(): Promise<unknown>;
  on?(event: 'disconnect', gone: () => void): void;
  on?(event: 'accountChanged', changed: (key: PublicKey | null) => void): void;
  /**
   * `leaves` is for wallets that only sign, so that the game sends: nothing is paid before it is called, with the
   * signature. Any other wallet may send as soon as it is asked.
   */
  signAndSendTransaction(
    transaction: UnsignedTransaction | Uint8Array,
    leaves?: (signature: string) => void,
  ): Promise<{ signature: string } | string>;
  /** The signature of a text, in base58. It moves nothing. */
  signMessage?(text: string): Promise<string>;
}

/** A wallet that is not here yet, and the way to it. */
export interface Suggestion {
  id: string;
  name: string;
  icon: null;
  installed: false;
  /** The page to open. */
  installUrl?: string;
  /** Opens this game inside the wallet's app. */
  abrirNoApp?: boolean;
  /** Hands this game to Chrome. */
  continuarChrome?: true;
}

export type WalletEntry = WalletAdapter | Suggestion;

/** Whatever went wrong, no money has moved and none will. */
export class NothingSent extends Error {}

export const bytesOf = (transaction: UnsignedTransaction | Uint8Array): Uint8Array =>
  transaction instanceof Uint8Array ? transaction : transaction.serialize();
