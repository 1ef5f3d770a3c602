/*
 * Monza's recording and its synthesised loop.
 */
import type { Music } from '../music.ts';

/**
 * Riff, bass and drums have 16 steps each; at 172 bpm a step lasts 60 / 172 / 4 = 0.087 s.
 */
export const music: Music = {
  recorded: { file: 'SEOUL — KIMCHI PREMIUM.ogg', title: 'SLIPSTREAM', trim: 1.125 },
  song: {
    name: 'SLIPSTREAM', bpm: 172, root: 17,
    riff: [0, 3, 0, 5, 0, 7, 0, 8, 0, 10, 0, 12, 0, 14, 0, 15],
    bass: [0, null, null, 0, null, null, 0, null, 0, null, null, 0, null, null, 10, null],
    lead: [15, 19, 17, 20, 19, 22, 24, 27],
    drums: 'k h s h k h s h k h s h k h s o',
  },
};
