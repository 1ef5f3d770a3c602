// Asks the server which tables are open, and whether they can be played for the token. Without an answer none is offered.
import { state } from '../../race/state.ts';
import { inTurn } from '../../ui/load-order.ts';
import { request, RequestError, TOO_MANY, type Reply } from '../../ui/request.ts';
import { element } from '../../ui/page.ts';
import { followWithLights } from '../../wallet/payments/progress.ts';
import { sessao } from '../../wallet/sessao.ts';
import { solana } from '../../wallet/solana-config.ts';
import { buildModes } from './stake.ts';

/** Milliseconds until an answer is given up, and between two asks while the player looks at the tables. */
const PATIENCE = 8000;
const FRESH = 5000;

/** The room of the tables comes ahead of the player. */
export async function fetchTables(): Promise<void> {
  const { bid, mesaTela, offerWayBack } = await import('../tables/tables.ts');
  if (!globalThis.ZNK_MESA_TELA) {
    globalThis.ZNK_MESA_TELA = mesaTela;
    offerWayBack();
  }
  globalThis.ZNK_BID ??= bid;
}

let asking = false;

export function setUpStake(): void {
  followWithLights(element('s-stake').querySelector('.ui-gaze')!);
  globalThis.pedirModosDeMesa = pedirModosDeMesa;
  void pedirModosDeMesa();
  // Who has signed in before may have a seat already.
  if (!globalThis.ZNK_SEM_APOSTA) void inTurn(sessao.tem() ? 's-title' : 's-stake', fetchTables).catch(console.warn);
  setInterval(() => {
    if (state.screen === 's-stake' && state.apostaReal) void pedirModosDeMesa(true);
  }, FRESH);
}

/** Asks only while nobody has answered, or else `again`. */
async function pedirModosDeMesa(again = false): Promise<void> {
  if (!solana.SERVER || asking || (globalThis.ZNK_MESA_MODOS && !again)) return;
  asking = true;
  try {
    const { modos, apostaLigada, pagamentoAoVivo } = await request(`${solana.SERVER}/api/mesa/modos`, { timeout: PATIENCE }).catch(refused);
    const open = Array.isArray(modos) ? modos.filter((mode) => typeof Object(mode).modo === 'string') : [];
    globalThis.ZNK_MESA_MODOS = open.map(({ modo }) => modo);
    globalThis.ZNK_MESA_INFO = open;
    globalThis.ZNK_MESA_ESTADO = { apostaLigada: Boolean(apostaLigada), pagamentoAoVivo: Boolean(pagamentoAoVivo) };
    if (state.screen === 's-stake') buildModes();
  } catch {
    // The last answer stays.
  } finally {
    asking = false;
  }
}

/** A server that refuses has no open table; one that cannot be heard has said nothing. */
function refused(error: unknown): Reply {
  if (error instanceof RequestError && error.status > 0 && error.status !== TOO_MANY && error.code !== 'NO_JSON') return {};
  throw error;
}
