// The first question of a game: for practice, for the ranking or for the token. Its screen comes while the title is on.
import { inTurn } from '../../ui/load-order.ts';
import { canConnect } from '../../wallet/connection.ts';
import type { Chosen } from './mode-table.ts';
import type * as Picker from './picker.ts';
import { travas } from './status.ts';

let picker: typeof Picker | null = null;
/** Counts the calls: an answer that comes late is for the last one alone. */
let calls = 0;

const fetchPicker = async (): Promise<typeof Picker> => (picker = await import('./picker.ts'));

export const modo = {
  /** Answers once, and not at all when the player goes back. */
  abrir(chosen?: Chosen): void {
    if (globalThis.ZNK_SEM_APOSTA) return chosen?.('treino');
    const call = ++calls;
    if (picker) return picker.open(chosen);
    fetchPicker().then(
      ({ open }) => void (call === calls && open(chosen)),
      // Without its screen there is still a race to be had.
      () => void (call === calls && chosen?.('treino')),
    );
  },
  fechar(): void {
    calls += 1;
    picker?.close();
  },
  travas,
};
export type ModePicker = typeof modo;

const nothing = (): void => {};
export const modoHooks = {
  onModeHover: nothing as Chosen,
  onModeSelect: nothing as Chosen,
  onWalletConnect: nothing,
  onModeStart: nothing as Chosen,
};
export type ModePickerHooks = typeof modoHooks;

/** Where no wallet can be had, practice is all there is, and nobody is asked. */
export const offersModes = (): boolean => Boolean(globalThis.ZNK_MODO) && canConnect();

export function setUpModes(): void {
  if (offersModes()) void inTurn('s-title', () => fetchPicker().then(({ prepare }) => prepare())).catch(nothing);
}
