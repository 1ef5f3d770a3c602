// Asks the server which upgrades the player's wallet owns.
import { request } from '../../ui/request.ts';
import { solana } from '../../wallet/solana-config.ts';
import { buildShop } from './workshop.ts';
import { state } from '../../race/state.ts';
import type { GarageRecord } from '../../race/upgrades.ts';
import { wallet } from '../../wallet/connection.ts';

/** Without an answer the last one stays. */
export async function pedirGaragem(): Promise<void> {
  if (globalThis.ZNK_LOJA || !solana.SERVER) return;
  const session = globalThis.ZNK_SESSAO;
  const token = session?.tem() ? session.token() : null;
  const address = wallet.address ?? session?.carteira();
  if (!token && !address) return;
  const query = token ? '' : `?wallet=${encodeURIComponent(address!)}`;
  const reply = await request(`${solana.SERVER}/api/queima/garagem${query}`, { token }).catch(() => null);
  if (!reply) return;

  const garage = (reply['garagem'] ?? {}) as Record<string, GarageRecord>;
  for (const record of Object.values(garage)) record.lidoEm = Date.now();
  globalThis.ZNK_GARAGEM = garage;
  state.upgEscolha = null;
  if (state.screen === 's-shop') buildShop();
}
