// The player's bests on each track, kept on this device alone.
import { local } from '../../ui/store.ts';

export interface TrackRun {
  place: number;
  /** Seconds; 0 when no lap was timed. */
  lap: number;
  /** Rank points. */
  pts: number;
}

/** A best that is missing has not been set yet. */
export interface TrackRecord extends Partial<TrackRun> {
  /** Races finished. */
  corridas: number;
}

const keyOf = (track: string): string => `znk2_rec_${track}`;

export function recorde(track: string): TrackRecord | null {
  const stored = local.getJson(keyOf(track));
  return typeof stored === 'object' && !Array.isArray(stored) ? (stored as TrackRecord | null) : null;
}

/** The record with this race in it, or null when it could not be kept or nothing is known of the race. */
export function registrar(track: string, run?: TrackRun | null): TrackRecord | null {
  if (!run) return null;
  const record: TrackRecord = recorde(track) ?? { corridas: 0 };
  const lowest = (best: number | undefined, now: number): boolean => now > 0 && Number.isFinite(now) && !(best && best <= now);
  record.corridas = (record.corridas || 0) + 1;
  if (lowest(record.place, run.place)) record.place = run.place;
  if (lowest(record.lap, run.lap)) record.lap = run.lap;
  if (run.pts > (record.pts ?? 0)) record.pts = run.pts;
  return local.setJson(keyOf(track), record) ? record : null;
}
