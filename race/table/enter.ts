// The way to a table's race for the screens. All that only such a race needs comes once a player is near the tables.
import type { Alone } from '../../protocol/table-race.ts';
import type { TableState } from '../../protocol/tables.ts';
import { inTurn } from '../../ui/load-order.ts';
import { toast } from '../../ui/toast.ts';

const bridge = () => import('./bridge.ts');

export function setUpTableRaces(): void {
  if (!globalThis.ZNK_SEM_APOSTA) void inTurn('s-stake', bridge).catch(() => {});
}

/** Has a table's race built and painted before the player joins it. */
export function getTableReady({ id, corrida }: TableState): void {
  if (corrida) bridge().then((race) => race.prepare(id, corrida), () => {});
}

export function entrarNaMesaAoVivo(mesaId: string, token: string | null, sozinha?: Alone): void {
  bridge().then(
    (race) => race.entrarNaMesaAoVivo(mesaId, token, sozinha),
    () => toast('multiplayer indisponivel'),
  );
}
