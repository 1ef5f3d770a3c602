// Where stakes are agreed: the dialog that leads players from a table to their race, and the raise round against the computer.
import type { TableModeInfo } from '../../race/neighbours.ts';
import { onWalletChange, playerAddress } from '../../wallet/connection.ts';
import { fechar, hasSession, repaint, retomar, stage } from './actions.ts';
import { zerar, type TableDialogState } from './steps.ts';
import { buildView } from './view.ts';

export { bid } from './bid.ts';
export { offerWayBack } from './way-back.ts';

let view: ReturnType<typeof buildView> | null = null;
/** Whose wallet the dialog was opened for. */
let player: string | null = null;

function build(): ReturnType<typeof buildView> {
  const built = buildView();
  Object.assign(stage, { paint: built.paint, hide: built.close, tell: built.tell });
  globalThis.ZNK_I18N?.aoTrocar(() => stage.state && repaint(stage.state));
  onWalletChange(() => {
    if (!stage.open || playerAddress() === player || stage.state!.passo === 'correndo') return;
    // The seat is the other wallet's, and stays.
    stage.open = false;
    mesaTela.abrir({ ...stage.state!, sozinha: true });
  });
  return built;
}

export const mesaTela = {
  /** `sozinha`: no press of the player has asked for it. */
  abrir({ modo, piloto, sozinha }: { modo: TableModeInfo; piloto: string; sozinha?: boolean }): void {
    view ??= build();
    fechar();
    player = playerAddress();
    const state = zerar(modo, piloto, hasSession() ? 'sentar' : 'entrar', sozinha);
    Object.assign(stage, { state, open: true });
    view.paint(state);
    view.open();
    globalThis.ZNK_PEDIR_GARAGEM?.();
    if (hasSession()) void retomar(state).then(() => repaint(state));
  },
  fechar,
  tell: (reason: string | null): boolean => stage.tell(reason),
  /** The live record of the last opening; null before the first. */
  estado: (): TableDialogState | null => stage.state,
};
export type TableDialog = typeof mesaTela;
