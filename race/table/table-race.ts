// A table's race on this page.
import type { Vehicle } from '../../sim/vehicle.ts';
import type { Controls } from './controls.ts';

/** A player as shown on car and results; what is missing is an empty text. */
export interface SeatProfile {
  nick: string;
  pais: string;
  /** A full address. */
  foto: string;
}

export interface TableRace {
  id: string;
  /** The player's own seat: an index into `humans` and `heroes`. */
  slot: number;
  /** Drivers and cars by seat. Two seats may have the same driver. */
  humans: string[];
  heroes: Vehicle[];
  /** By seat. */
  perfis: Record<number, SeatProfile>;
  /** The player is home and waits for the server's result. */
  esperando: boolean;
  controls: Controls;
  /** Ticks that real time has earned. */
  accT: number;
  /** Page clock in ms at the last tick, and whether the player was told that none comes. */
  tickAt: number;
  silent: boolean;
  /** Page clock in ms from which on the player may be told that all ticks come late. */
  judgedFrom: number;
}
