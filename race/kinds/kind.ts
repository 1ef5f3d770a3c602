// What differs between one kind of race and another. Loop, pause and keys ask the running race; none of them tests for a kind.
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';

export interface RaceKind {
  /** Nothing is at stake: neither an entry nor points of the ranking. */
  readonly treino: boolean;
  /** False where others drive on meanwhile: there the player can only leave. */
  readonly pausable: boolean;
  /** Moves the race on by the time since the last frame, in seconds. */
  advance(race: Race, dt: number): void;
  /** Shows or sounds the car with the player's own hands on it, where the race learns of them late. */
  withHands?(race: Race, car: Vehicle, show: () => void): void;
  /** The song that now plays. */
  song?(title: string): void;
  /** The player's car has its flag, or everybody has: once, before the player watches it roll on. */
  flag?(): void;
  /** The player has watched it. */
  end(): void;
  /** The player gives up. */
  leave(): void;
}
