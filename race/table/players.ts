// The people behind a table's cars. No name reaches the race or its result.
import type { AccountProfile } from '../../protocol/profile.ts';
import { semErro } from '../../ui/attempt.ts';
import { aplicarIdentidade, photoUrl, type PlayerCar } from '../identity.ts';
import type { TableRace } from './table-race.ts';

/** Whoever can't be named keeps the driver's name. */
export function namePlayers(mesa: TableRace): void {
  semErro(() => {
    for (const { slot, perfil } of globalThis.ZNK_MESA_TELA?.estado()?.mesa?.jogadores ?? []) name(mesa, slot, perfil);
    if (!mesa.perfis[mesa.slot]?.nick) name(mesa, mesa.slot, globalThis.ZNK_PERFIL?.perfil());
  });
}

function name({ heroes, perfis }: TableRace, slot: number, profile: Partial<AccountProfile> | null | undefined): void {
  const car: PlayerCar | undefined = heroes[slot];
  if (!car || !profile) return;
  const { nick, pais, foto } = profile;
  perfis[slot] = { nick: nick ?? '', pais: pais ?? '', foto: foto ? photoUrl(foto) : '' };
  aplicarIdentidade(car, profile);
}
