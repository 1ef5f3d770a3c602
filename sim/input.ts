// One tick of a driver's input as two bytes, and lists of such bytes as text.
import { clamp, roundHalfUp } from '../maths/numbers.ts';
import { textOrNull } from './foreign.ts';
import type { VehicleInput } from './vehicle.ts';

export const BIT = {
  throttle: 1,
  brake: 2,
  left: 4,
  right: 8,
  boost: 16,
  fire: 32,
  drop: 64,
  handbrake: 128,
} as const;

/** Steer steps a unit; 127, so that −1 and +1 are exact. */
export const STEER_Q = 127;

export function packInput(input: Readonly<VehicleInput>): number {
  return (
    (input.throttle > 0.5 ? BIT.throttle : 0) |
    (input.brake > 0.5 ? BIT.brake : 0) |
    (input.steer < -0.5 ? BIT.left : 0) |
    (input.steer > 0.5 ? BIT.right : 0) |
    (input.boost ? BIT.boost : 0) |
    (input.fire ? BIT.fire : 0) |
    (input.drop ? BIT.drop : 0) |
    (input.handbrake ? BIT.handbrake : 0)
  );
}

export function unpackInto(input: VehicleInput, b: number): VehicleInput {
  input.throttle = b & BIT.throttle ? 1 : 0;
  input.brake = b & BIT.brake ? 1 : 0;
  input.steer = (b & BIT.right ? 1 : 0) - (b & BIT.left ? 1 : 0);
  input.boost = (b & BIT.boost) !== 0;
  input.fire = (b & BIT.fire) !== 0;
  input.drop = (b & BIT.drop) !== 0;
  input.handbrake = (b & BIT.handbrake) !== 0;
  return input;
}

/** The steer that the simulation may see: what is driven is then exactly what a log can hold. */
export function quantSteer(v: unknown): number {
  return steerSteps(v) / STEER_Q;
}

export function steerToByte(v: unknown): number {
  return steerSteps(v) & 255;
}

export function byteToSteer(b: number): number {
  return ((b << 24) >> 24) / STEER_Q;
}

function steerSteps(v: unknown): number {
  return roundHalfUp(clamp(Number(v) || 0, -1, 1) * STEER_Q);
}

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const SIX_BITS = new Int8Array(128).fill(-1);
for (let i = 0; i < 64; i++) SIX_BITS[ALPHABET.charCodeAt(i)] = i;

export function encodeBytes(bytes: ArrayLike<number>): string {
  let text = '';
  for (let i = 0; i < bytes.length; i += 3) {
    const left = bytes.length - i;
    const a = bytes[i]! & 255;
    const b = left > 1 ? bytes[i + 1]! & 255 : 0;
    const c = left > 2 ? bytes[i + 2]! & 255 : 0;
    text += ALPHABET[a >> 2]! + ALPHABET[((a & 3) << 4) | (b >> 4)]!;
    text += left > 1 ? ALPHABET[((b & 15) << 2) | (c >> 6)] : '=';
    text += left > 2 ? ALPHABET[c & 63] : '=';
  }
  return text;
}

/** Reads what `encodeBytes` wrote, skipping foreign characters; stops at the expected count. */
export function decodeBytes(text: unknown, expected?: number | null): number[] {
  const source = textOrNull(text);
  if (source === null) throw new Error('input log is not text');
  const bytes: number[] = [];
  const end = expected ?? Infinity;
  let pending = 0;
  let bits = 0;
  for (let i = 0; i < source.length && bytes.length < end; i++) {
    const six = SIX_BITS[source.charCodeAt(i)] ?? -1;
    if (six < 0) continue;
    pending = ((pending << 6) | six) & 0xffff;
    bits += 6;
    if (bits < 8) continue;
    bits -= 8;
    bytes.push((pending >> bits) & 255);
  }
  if (expected != null && bytes.length < expected) throw new Error('input log shorter than declared');
  return bytes;
}
