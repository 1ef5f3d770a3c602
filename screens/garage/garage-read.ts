// Asks the server which upgrades the player's wallet owns.
import { followPaid, upgEscolha } from '../../race/upgrades.ts';
import { state } from '../../race/state.ts';
import { onWalletChange, playerAddress } from '../../wallet/connection.ts';
import { sessao } from '../../wallet/sessao.ts';
import { solana } from '../../wallet/solana-config.ts';
import { buildShop } from './workshop.ts';

/** Without an answer the last one stays. */
export async function pedirGaragem(): Promise<void> {
  const address = playerAddress() ?? sessao.carteira();
  if (!solana.SERVER || !address) return;
  const [known, driver, chosen] = [globalThis.ZNK_GARAGEM, state.driver, { ...upgEscolha() }];
  const { readGarage } = await import('../../wallet/economy/garage.ts');
  const garage = await readGarage(address).catch(() => null);
  if (!garage) return;
  // Meanwhile something was bought: this answer knows nothing of it.
  if (globalThis.ZNK_GARAGEM !== known) return pedirGaragem();
  globalThis.ZNK_GARAGEM = garage;
  if (state.driver === driver) followPaid(chosen);
  if (state.screen === 's-shop') buildShop();
}

/** Levels belong to a wallet: another one has its own. */
export function setUpGarage(): void {
  let owner = playerAddress();
  globalThis.ZNK_PEDIR_GARAGEM = pedirGaragem;
  onWalletChange(() => {
    if (playerAddress() === owner) return;
    owner = playerAddress();
    globalThis.ZNK_GARAGEM = undefined;
    void pedirGaragem();
  });
}
