// Why a paid entry is closed right now.
import { CONFIG } from '../../wallet/config.ts';
import { wallet } from '../../wallet/connection.ts';

/** The reasons in English, the first to mend first; none when the real wallet may pay. */
export function paidEntryLocks(): string[] {
  // Until the server has told, its switches are taken as this build has them.
  const { apostaLigada, pagamentoAoVivo } = globalThis.ZNK_MESA_ESTADO ?? {
    apostaLigada: CONFIG.ENABLE_MAINNET_WAGERS,
    pagamentoAoVivo: CONFIG.PAYOUTS_LIVE,
  };
  const reasons: [closed: boolean, reason: string][] = [
    [!wallet.address, 'wallet not connected'],
    [!CONFIG.TREASURY, 'no treasury address configured'],
    [!apostaLigada, 'betting is not switched on yet on the server'],
    [!pagamentoAoVivo, 'the prize-paying server is not live yet'],
  ];
  return reasons.filter(([closed]) => closed).map(([, reason]) => reason);
}
