// What the desktop app gives to the page in its window. The app itself signs the player in, in the system's browser, and
// keeps the session.

export interface DesktopWalletStatus {
  /** "DISCONNECTED", "CONNECTING", "WAITING_FOR_PHANTOM", "WAITING_FOR_SIGNATURE", "VERIFYING", "CONNECTED", "RPC_LOADING", "ERROR", "SESSION_EXPIRED"; newer apps may know more. */
  state: string;
  /** The verified address; it may come with any state. */
  wallet?: string;
  balance?: {
    /** Exact, as decimal text. */
    uiAmountString: string;
    /** Of the chain, when it was read. */
    slot: number;
    updatedAt?: number | string;
  };
  /** The last look at the balance failed. */
  balanceError?: { message: string };
  /** The last sign-in or action failed. */
  error?: { message: string };
  /** Not the real chain. */
  devMode?: boolean;
  /** Where the browser is sent to sign in. */
  authDomain?: string;
}

export const isConnected = (status: DesktopWalletStatus | null): boolean => ['CONNECTED', 'RPC_LOADING'].includes(status?.state ?? '');

/** 12450382.73 reads 12,450,382.73, and 5.009 reads 5. It works on the text: no digit of a huge balance is lost. */
export function fmtAmount(amount: unknown): string {
  const [, whole, cents = ''] = (typeof amount === 'string' && /^(\d+)(?:\.(\d+))?$/.exec(amount)) || [];
  if (whole === undefined) return '—';
  const shown = cents.slice(0, 2);
  return whole.replace(/\B(?=(\d{3})+$)/g, ',') + (/[1-9]/.test(shown) ? `.${shown}` : '');
}

type Action = () => Promise<DesktopWalletStatus>;
export type DesktopAction = 'getStatus' | 'connect' | 'cancel' | 'refresh' | 'disconnect';

/** Older apps know less of it. */
export interface DesktopWallet {
  onStatus?(listener: (status: DesktopWalletStatus) => void): void;
  getStatus?: Action;
  /** Opens the sign-in in the system's browser. */
  connect?: Action;
  /** Gives up waiting for it. */
  cancel?: Action;
  /** Reads the balance again. */
  refresh?: Action;
  disconnect?: Action;
  setPanelVisible?(visible: boolean): void;
  getSession?(): Promise<{ token?: string; wallet: string; expiresAt?: string | number | null } | null>;
  /** Takes an unsigned transaction in base64; it comes back sent. */
  signTransaction?(transaction: string): Promise<{ signature: string }>;
}
