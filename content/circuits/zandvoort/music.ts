/*
 * Zandvoort's recording and its synthesised loop.
 */
import type { Music } from '../music.ts';

/**
 * The eight `lead` notes are eighths, two steps each, so they span the same 16 steps as the riff.
 */
export const music: Music = {
  recorded: { file: 'TOKYO — THE CROWN GATE.ogg', title: 'DUNE RUNNER', trim: 1.162 },
  song: {
    name: 'DUNE RUNNER', bpm: 168, root: 18,
    riff: [0, 0, 0, 5, 0, 0, 0, 7, 0, 0, 0, 10, 12, 10, 7, 5],
    bass: [0, null, 0, 0, 0, null, 0, null, 0, null, 0, 0, 0, null, 7, null],
    lead: [24, 27, 29, 27, 24, 22, 19, 22],
    drums: 'k h k h s h k k k h h k s h o h',
  },
};
