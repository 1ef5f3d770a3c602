/*
 * Spa's recording and its synthesised loop, which carry different titles.
 */
import type { Music } from '../music.ts';

/**
 * A `trim` of 1.132 adds about 1.08 dB, so it holds for this recording only; another needs its
 * own.
 */
export const music: Music = {
  recorded: { file: 'NEW YORK — WALL STREET RUN.ogg', title: 'ARDENNES RUSH', trim: 1.132 },
  song: {
    name: 'MARGIN CALL', bpm: 142, root: 12,
    riff: [0, null, 0, 0, 8, null, 7, null, 0, null, 0, 0, 10, null, 8, null],
    bass: [0, null, 0, 0, null, null, 7, null, 0, null, 0, 0, null, null, 8, null],
    lead: [24, 24, 27, 26, 24, 24, 22, 20],
    drums: 'k h k k s h h h k h k k s h o h',
  },
};
