/*
 * Pairs a recorded track with a song written as note patterns.
 */
import type { Music } from '../music.ts';

/**
 * This recording carries no title of its own, only file and trim.
 */
export const music: Music = {
  recorded: { file: 'sao paulo.ogg', trim: 1.103 },
  song: {
    name: 'AVENIDA REKT', bpm: 156, root: 14,
    riff: [0, 0, 0, 7, 0, 0, 10, 0, 0, 12, 0, 0, 15, 0, 14, 12],
    bass: [0, null, null, 0, 7, null, null, 7, 0, null, null, 0, 7, null, 10, null],
    lead: [19, 24, 27, 26, 24, 22, 24, 19],
    drums: 'k h h s k h s k k h s h k s h o',
  },
};
