/*
 * Yas Marina's recording and its synthesised loop.
 */
import type { Music } from '../music.ts';

/**
 * At 160 bpm a step is 0.09375 s, so the 16 steps of riff, bass and drums fill 1.5 s.
 */
export const music: Music = {
  recorded: { file: 'HONG KONG — HARBOUR NEON.ogg', title: 'LIGHTS OUT', trim: 1.141 },
  song: {
    name: 'LIGHTS OUT', bpm: 160, root: 13,
    riff: [0, 0, 1, 0, 0, 4, 5, 4, 0, 0, 1, 0, 7, 5, 4, 1],
    bass: [0, null, null, 0, null, 0, null, null, 0, null, 1, null, 0, null, null, 1],
    lead: [24, 25, 28, 29, 28, 25, 24, 19],
    drums: 'k h s h h h s k k h h h s h s o',
  },
};
