// The page's window onto the desktop app's wallet: address and balance for the game, and a dialog for the player. What it
// shows is for the eye; no token, code or signature comes here.
import { semErro } from '../../ui/attempt.ts';
import { fmtAmount, isConnected, type DesktopAction, type DesktopWallet, type DesktopWalletStatus } from './bridge.ts';
import type { Card } from './card.ts';

export interface WalletPanel {
  open(): Promise<void>;
  close(): void;
  isOpen(): boolean;
  status(): DesktopWalletStatus | null;
  address(): string | null;
  balanceText(): string;
  refresh(): void;
  onChange(listener: (status: DesktopWalletStatus) => void): void;
  fmtAmount(amount: unknown): string;
}

/** Null outside the desktop app. */
export function desktopPanel(shell: DesktopWallet | undefined): WalletPanel | null {
  if (!shell) return null;
  const listeners: ((status: DesktopWalletStatus) => void)[] = [];
  let status: DesktopWalletStatus | null = null;
  let card: (Card & { language: string }) | null = null;

  const accept = (now: DesktopWalletStatus | null | undefined): void => {
    if (typeof now?.state !== 'string') return;
    status = now;
    card?.paint(now);
    for (const listener of listeners) semErro(() => listener(now));
  };
  /** A failure changes nothing: the app tells of it in its next status. */
  const ask = (action: DesktopAction): void => {
    void (async () => accept(await shell[action]?.()))().catch(() => {});
  };
  const isOpen = (): boolean => card?.frame.isOpen ?? false;
  const loadCard = () => import('./card.ts');

  shell.onStatus?.(accept);
  ask('getStatus');
  // It stands by: a press shows it at once.
  loadCard().catch(() => {});

  return {
    async open() {
      const { buildCard } = await loadCard();
      const language = globalThis.ZNK_I18N?.idioma() ?? 'en';
      if (!isOpen() && card?.language !== language) {
        card = { language, ...buildCard(ask, () => shell.setPanelVisible?.(false)) };
      }
      card!.frame.open();
      card!.paint(status);
      shell.setPanelVisible?.(true);
    },
    close: () => card?.frame.close(),
    isOpen,
    status: () => status,
    address: () => (isConnected(status) && status!.wallet) || null,
    balanceText() {
      if (status?.balance) return fmtAmount(status.balance.uiAmountString);
      return status?.balanceError ? 'RPC ERR' : '—';
    },
    refresh() {
      if (status?.state === 'CONNECTED') ask('refresh');
    },
    onChange(listener) {
      if (typeof listener === 'function') listeners.push(listener);
    },
    fmtAmount,
  };
}
