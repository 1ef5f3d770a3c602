// The driver select's own sheet, for whoever mounts it.
import { ficha, habilidades } from './figures.ts';
import { PERFIL } from './identity.ts';
import { zinkoHooks } from './sheet/hooks.ts';
import { montar } from './sheet/sheet.ts';

export const zinko = { montar, PERFIL, ficha, habilidades };
export type DriverSheet = typeof zinko;

globalThis.ZNK_ZINKO_HOOKS ??= zinkoHooks;
