// The player's account, as the rest of the page sees it. Its pages are loaded when one is opened.
import type { RaceLog } from '../../sim/recorder.ts';
import { inTurn } from '../../ui/load-order.ts';
import { onWalletChange, playerAddress } from '../../wallet/connection.ts';
import { onDelivery } from '../../wallet/payments/progress.ts';
import { sessao } from '../../wallet/sessao.ts';
import { solana } from '../../wallet/solana-config.ts';
import { paintCorner, setUpCorner } from './corner.ts';
import { carregarPerfil, hold, heldProfile, obrigatorio, onProfile } from './held-profile.ts';

const pages = () => import('./pages.ts');
const calls = () => import('../../race/ranked/calls.ts');

export const perfil = {
  /** `tab`: one of the dialog's, or "ranking" for the board of races for tokens. */
  abrir: (tab?: string): void => void pages().then(({ abrir }) => abrir(tab)),
  /** Another player's profile, over that board. */
  ver: (wallet: string): void => void pages().then(({ ver }) => ver(wallet)),
  nick: (): string | null => heldProfile()?.nick || null,
  perfil: heldProfile,
  recarregar: carregarPerfil,
  emitirArcade: async (track: string, driver: string, field: number) => (await calls()).emitirArcade(track, driver, field),
  enviarArcade: async (raceId: string, log: RaceLog) => (await calls()).enviarArcade(raceId, log),
  confirmarCompartilhamento: async (raceId: string, url: string) => (await calls()).confirmarCompartilhamento(raceId, url),
  /** Asked in the background: no wallet opens for it. */
  async bonusDe(raceId: string) {
    if (!sessao.tem()) throw new Error('sem sessao');
    return (await calls()).bonusDe(raceId);
  },
};
export type Account = typeof perfil;

export function setUpAccount(): void {
  let wallet: string | null = null;
  /** The page has opened by itself for this wallet, or would have, had there been no race. */
  let greeted = false;
  setUpCorner(() => perfil.abrir('perfil'));
  onProfile(paintCorner);
  onProfile(() => {
    if (!obrigatorio() || greeted) return;
    greeted = true;
    // A race may begin before the page has come.
    void pages().then(({ abrir }) => void (document.body.classList.contains('racing') || abrir('perfil')));
  });
  onWalletChange(() => {
    if (playerAddress() === wallet) return;
    wallet = playerAddress();
    greeted = false;
    hold(null);
    if (wallet) void carregarPerfil();
    else pages().then(({ fechar }) => fechar(true), () => {});
  });
  // Another nickname was paid for, perhaps before the page was loaded anew.
  onDelivery((goods) => void (goods === 'nick' && carregarPerfil()));
  if (solana.SERVER) void inTurn('rest', pages).catch(() => {});
}
