// The finished icons of items and crowns, by their keys.

import { assetUrl } from './images.ts';

const KEYS = ['ammo', 'drop', 'crown', 'crown2', 'crown3', 'shield', 'nitro', 'muzzo', 'armor', 'repair'];

export const iconesArte: Readonly<Record<string, string | undefined>> = Object.fromEntries(
  KEYS.map((key) => [key, assetUrl(`icones/${key}.webp`)]),
);
