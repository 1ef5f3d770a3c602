/*
 * Pairs a recorded track with a song written as note patterns.
 */
import type { Music } from '../music.ts';

/**
 * Riff, bass and drums have sixteen steps each, the lead eight.
 */
export const music: Music = {
  recorded: { file: 'LOS ANGELES — SUNSET STRIP.ogg', title: 'BIG SKY RUN', trim: 1.153 },
  song: {
    name: 'SUNSET RUNNER', bpm: 148, root: 16,
    riff: [0, 0, 12, 0, 0, 10, 0, 7, 0, 0, 12, 0, 15, 14, 12, 10],
    bass: [0, null, 0, 0, null, 0, null, 7, 0, null, 0, 0, 3, null, 5, null],
    lead: [24, 22, 19, 22, 24, 27, 26, 24],
    drums: 'k h s h k k s h k h s h k s o h',
  },
};
