// The light of a hit, along the edge of the screen that faces the attacker: the road stays clear.
import { iso } from '../../render/projection.ts';

/** Seconds that it takes to fade, and how strong it is at first. */
const FADE = 0.9;
const STRENGTH = 0.6;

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

/** The middle of what stays clear: away from the attacker. */
const CLEAR: Record<Side, string> = { top: '50% 64%', right: '36% 50%', bottom: '50% 36%', left: '64% 50%' };

/** The light as it is painted once, and its opacity while it fades: `left` is the time in seconds that the hit is still felt. */
export const hurtLight = (bearing: number): string =>
  `radial-gradient(72% 74% at ${CLEAR[hurtSide(bearing)]}, transparent 58%, rgba(255, 59, 78, ${STRENGTH / 4}) 80%, rgba(255, 59, 78, ${STRENGTH}))`;
export const hurtOpacity = (left: number): string => Math.min(1, left / FADE).toFixed(2);
