/*
 * Silverstone's recording and its synthesised loop.
 */
import type { Music } from '../music.ts';

/**
 * Root 10 is 55 * 2^(10/12), about 98 Hz; a 0 in the riff plays that note, a null rests.
 */
export const music: Music = {
  recorded: { file: 'LONDON — CROWN COURT.ogg', title: 'FLAT OUT', trim: 1.128 },
  song: {
    name: 'FLAT OUT', bpm: 134, root: 10,
    riff: [0, 0, 0, 3, 3, 3, 5, 5, 0, 0, 0, 3, 3, 3, 8, 10],
    bass: [0, null, 0, null, 3, null, 5, null, 0, null, 0, null, 3, null, 8, 10],
    lead: [27, 27, 27, 24, 29, 29, 27, 24],
    drums: 'k h h h s h h k k h k h s h h o',
  },
};
