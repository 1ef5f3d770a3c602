// The light of a hit, at the edge of the screen that faces the attacker.

/** Seconds that it takes to fade, and its opacity at first. */
const FADE = 0.9;
const STRENGTH = 0.42;

type Side = 'top' | 'right' | 'bottom' | 'left';

/** `bearing` is the direction of the attacker from the car's nose, in radians, to the right when positive. */
export function hurtSide(bearing: number): Side {
  const around = Math.atan2(Math.sin(bearing), Math.cos(bearing));
  if (Math.abs(around) > 2.2) return 'bottom';
  if (around > 0.7) return 'right';
  if (around < -0.7) return 'left';
  return 'top';
}

/** `left` is the time in seconds that the hit is still felt. */
export function hurtLight(bearing: number, left: number): string {
  const opacity = (STRENGTH * Math.min(1, left / FADE)).toFixed(2);
  return `radial-gradient(ellipse at ${hurtSide(bearing)}, rgba(255, 59, 78, ${opacity}), transparent 62%)`;
}
