/*
 * Pairs a recorded track with a song written as note patterns.
 */
import type { Music } from '../music.ts';

/**
 * A null keeps its place in the sixteen steps; dropping one would shift the rest.
 */
export const music: Music = {
  recorded: { file: 'IBIZA — SUNSET CLUB.ogg', title: 'TWILIGHT LAP', trim: 1.144 },
  song: {
    name: 'ZINKO ISLAND', bpm: 128, root: 15,
    riff: [0, null, null, 0, null, null, 3, null, 0, null, null, 10, null, null, 8, null],
    bass: [0, null, 0, null, null, null, 0, 3, null, null, 10, null, null, null, 8, null],
    lead: [27, 26, 24, 24, 22, 24, 20, 20],
    drums: 'k h h s k h s h k h h s k h s o',
  },
};
