// The light of a hit, at the edge of the screen that faces the attacker.
import { iso } from '../../render/projection.ts';

/** Seconds that it takes to fade, and how strong it is at first. */
const FADE = 0.9;
const STRENGTH = 0.42;

type Side = 'top' | 'right' | 'bottom' | 'left';

/** Where on the screen a direction on the ground leads, seen from above: radians from its upper edge, clockwise. */
export function onScreen(yaw: number): number {
  const { x, y } = iso(Math.sin(yaw), 0, Math.cos(yaw));
  return Math.atan2(x, -y);
}

/** `bearing` is the attacker's direction in radians from straight ahead or from the screen's upper edge, clockwise. */
export function hurtSide(bearing: number): Side {
  const around = Math.atan2(Math.sin(bearing), Math.cos(bearing));
  if (Math.abs(around) > 2.2) return 'bottom';
  if (around > 0.7) return 'right';
  if (around < -0.7) return 'left';
  return 'top';
}

/** The light as it is painted once, and its opacity while it fades: `left` is the time in seconds that the hit is still felt. */
export const hurtLight = (bearing: number): string =>
  `radial-gradient(ellipse at ${hurtSide(bearing)}, rgba(255, 59, 78, ${STRENGTH}), transparent 62%)`;
export const hurtOpacity = (left: number): string => Math.min(1, left / FADE).toFixed(2);
