// A table's race on this page.
import type { Vehicle } from '../../sim/vehicle.ts';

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
  /** Ticks that real time has earned. */
  accT: number;
}
