// What may stand beside this room and bring a wallet of its own. Each may be missing: look it up at the moment of use.
import type { WalletAdapter } from './adapter.ts';

/** The link to Phantom's app, for browsers on Android that have no wallet in them. */
export interface PhantomLink {
  /** It applies in this browser. */
  ativo(): boolean;
  /** Always the same one. */
  adaptador(): WalletAdapter;
  /** This tab has a connection. */
  conectado(): boolean;
  /** A connection was asked for before the tab was loaded anew. */
  pendente(): boolean;
  /** A request of this tab waits for its answer. */
  esperando(): boolean;
}

/** The panel of the desktop app's wallet. */
export interface WalletPanel {
  open(): void;
  address(): string | null;
  balanceText(): string;
  refresh(): void;
  onChange(listener: () => void): void;
}

/** The desktop app's own wallet. */
export interface DesktopWallet {
  onStatus?(listener: () => void): void;
  /** Has the player sign in, in the system's browser. */
  connect?(): Promise<unknown>;
  getSession?(): Promise<{ token?: string; wallet: string; expiresAt?: string | number | null } | null>;
  /** Takes an unsigned transaction in base64; it comes back sent. */
  signTransaction?(transaction: string): Promise<{ signature: string }>;
}
