// What this browser remembers of its player, and which cities are open.
import { content } from '../content/content.ts';
import type { TrackDef } from '../content/tracks.ts';
import type { UpgradeLevels } from '../sim/header.ts';
import { local } from '../ui/store.ts';
import { wholeLevels } from '../wallet/economy/economy.ts';

const KEY = 'znk2_profile';

export interface PlayerProfile {
  /** Last chosen driver. */
  driver: string;
  /** Account to the cities that are open to it. */
  progresso: Record<string, string[]>;
  /** Two older records, kept but shown nowhere. */
  upgrades: Record<string, UpgradeLevels>;
  cash: number;
  /** Championship points by driver. */
  champ: Record<string, number>;
  wins: number;
  races: number;
  takedowns: number;
  earned: number;
  rankPts: number;
  /** Store build: coins, and the levels bought with them for good. */
  coins: number;
  lojaUpg: Record<string, UpgradeLevels>;
}

export const profile = load();

/** The stored profile; whatever is missing or unreadable starts fresh. */
function load(): PlayerProfile {
  const stored = record(local.getJson(KEY));
  const count = (key: string): number => whole(stored[key]);
  return {
    driver: content.DRIVERS.find(({ id }) => id === stored['driver'])?.id ?? 'muzzo',
    progresso: record(stored['progresso']) as PlayerProfile['progresso'],
    upgrades: record(stored['upgrades']) as PlayerProfile['upgrades'],
    cash: typeof stored['cash'] === 'number' ? stored['cash'] : 900,
    champ: each(stored['champ'], whole),
    wins: count('wins'),
    races: count('races'),
    takedowns: count('takedowns'),
    earned: count('earned'),
    rankPts: count('rankPts'),
    coins: count('coins'),
    lojaUpg: each(stored['lojaUpg'], (levels) => wholeLevels(record(levels))),
  };
}

function whole(value: unknown): number {
  const number = Math.trunc(Number(value));
  return Number.isFinite(number) ? number : 0;
}

function each<T>(value: unknown, read: (value: unknown) => T): Record<string, T> {
  return Object.fromEntries(Object.entries(record(value)).map(([key, inner]) => [key, read(inner)]));
}

function record(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Record<string, unknown>) : {};
}

/** Writes the profile back. A store that refuses costs a line on the console, never what the caller was doing. */
export function save(): void {
  if (!local.setJson(KEY, profile)) console.warn('the profile could not be saved');
}

/** Whose cities count: the signed-in wallet's, else the guest's. */
export function contaProgresso(): string {
  const wallet = globalThis.ZNK_SESSAO?.carteira();
  return wallet ? `w:${wallet}` : 'convidado';
}

/** The live list of open cities, with unknown ones removed and the first one always in it. */
export function liberadas(): string[] {
  const account = contaProgresso();
  let open = profile.progresso[account];
  if (!Array.isArray(open)) profile.progresso[account] = open = [];
  for (let i = open.length - 1; i >= 0; i--) {
    if (!content.SEASON.includes(open[i]!)) open.splice(i, 1);
  }
  const first = content.SEASON[0]!;
  if (!open.includes(first)) open.unshift(first);
  return open;
}

export const liberada = (id: string): boolean => liberadas().includes(id);

/** The furthest open city of the season. */
export function furthestCity(): string {
  return content.SEASON.findLast(liberada)!;
}

export function unlockSeason(): void {
  profile.progresso[contaProgresso()] = [...content.SEASON];
  save();
}

/** The track of that id; the first one for an unknown id. */
export function trackDef(id: string): TrackDef {
  return content.TRACKS.find((track) => track.id === id) ?? content.TRACKS[0]!;
}
