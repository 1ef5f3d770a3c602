// Plays the synthesised songs, step by step, a little ahead of the audio clock.
import { openGraph, type Graph } from './graph.ts';
import { bass, guitar, hat, kick, lead, snare } from './instruments.ts';
import { stopRecorded } from './recorded.ts';
import { SETLIST, type SetlistTrack } from './songs.ts';
import { state } from './state.ts';

/** How far ahead notes are scheduled, in seconds: the longest stall of the page that nobody hears. */
const LOOKAHEAD = 0.4;
/** How often the scheduler runs, in milliseconds. */
const TICK = 40;

/** Starts a city's song and answers its title; nothing when it plays already or can't be heard. */
export function playTrack(cityId: string): string | undefined {
  const graph = openGraph();
  if (!graph) return undefined;
  const track = SETLIST[cityId] ?? SETLIST['sao-paulo'];
  if (!track || (track === state.track && state.timer !== null)) return undefined;
  stopMusic();
  state.track = track;
  state.step = 0;
  state.bar = 0;
  state.nextTime = graph.ctx.currentTime + 0.08;
  state.stepDur = 60 / track.bpm / 4;
  state.drumMap = track.drums.split(' ');
  state.timer = setInterval(() => schedule(graph, track), TICK);
  return track.name;
}

export function stopMusic(): void {
  if (state.timer !== null) clearInterval(state.timer);
  state.timer = null;
  state.track = null;
  stopRecorded();
}

export const trackName = (cityId: string): string => SETLIST[cityId]?.name ?? '';

/** `semitones` above A at 55 Hz. */
const hz = (semitones: number): number => 55 * 2 ** (semitones / 12);

function schedule(graph: Graph, track: SetlistTrack): void {
  while (state.nextTime < graph.ctx.currentTime + LOOKAHEAD) {
    playStep(graph, track, state.nextTime);
    state.nextTime += state.stepDur;
    state.step++;
    if (state.step % 16 === 0) state.bar++;
  }
}

function playStep(graph: Graph, { root, riff, bass: line, lead: phrase }: SetlistTrack, at: number): void {
  const { bar, stepDur } = state;
  const step = state.step % 16;

  const drum = state.drumMap[step] ?? 'h';
  if (drum.includes('k')) kick(graph, at);
  if (drum.includes('s')) snare(graph, at);
  if (/[oh]/.test(drum)) hat(graph, at, drum.includes('o'));

  const chord = riff[step];
  if (chord != null) {
    guitar(graph, at, hz(root + 12 + chord), 1.5 * stepDur, 0.2);
    guitar(graph, at, hz(root + 19 + chord), 1.5 * stepDur, 0.1);
  }
  const low = line[step];
  if (low != null) bass(graph, at, hz(root + low - 12), 1.8 * stepDur);

  const answer = bar % 4 === 3 && step % 2 === 0 ? phrase[step / 2] : undefined;
  if (answer !== undefined) lead(graph, at, hz(root + answer), 1.6 * stepDur);
}
