// The unit that builds races, records them and runs them again.
import { assertServerAuthoritative } from './authority.ts';
import { buildRace } from './builder.ts';
import { normaliseHeader, RULES_VERSION } from './header.ts';
import { BIT, byteToSteer, decodeBytes, encodeBytes, packInput, quantSteer, STEER_Q, steerToByte, unpackInto } from './input.ts';
import { MAX_TICKS, Recorder } from './recorder.ts';
import { replay as replayOne, replayMulti } from './resimulate.ts';

export const replay = {
  replayMulti,
  RULES_VERSION,
  MAX_TICKS,
  BIT,
  packInput,
  unpackInto,
  normaliseHeader,
  buildRace,
  Recorder,
  encodeBytes,
  decodeBytes,
  replay: replayOne,
  assertServerAuthoritative,
  quantSteer,
  steerToByte,
  byteToSteer,
  STEER_Q,
};
export type Replay = typeof replay;
