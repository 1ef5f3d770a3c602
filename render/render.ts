// The picture of a race.

import { SPRITE_KEY, SPRITES } from './cars/art.ts';
import { bocaisDe } from './cars/outlets.ts';
import { FRAME0_YAW, spriteFor } from './cars/pose.ts';
import { drawShowroom } from './cars/showroom.ts';
import { Renderer } from './renderer.ts';

export const render = { Renderer, drawShowroom, SPRITES, SPRITE_KEY, spriteFor, bocaisDe, FRAME0_YAW };
export type Render = typeof render;

export { resolucaoPadrao } from './resolution.ts';
