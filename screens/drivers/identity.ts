// Who the drivers are on screen: colours, nickname, motto, what drifts through their garages.
import { CAST, type DriverIdentity } from '../../content/drivers.ts';

export const PERFIL: Readonly<Record<string, DriverIdentity | undefined>> = Object.fromEntries(CAST.map(({ id, identity }) => [id, identity]));

/** Somebody without a row is painted like the first. */
export const identityOf = (driver: string): DriverIdentity => PERFIL[driver] ?? CAST[0]!.identity;

/** The driver's colours, for the element that everything of theirs stands in. */
export function colours(driver: string): Record<string, string> {
  const { cp, cs, cg, cd } = identityOf(driver);
  return { '--cp': cp, '--cs': cs, '--cg': cg, '--cd': cd };
}
