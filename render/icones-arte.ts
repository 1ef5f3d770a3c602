// The finished icons, part of the script so that the first screen has them without a request.

import ammo from './items/art/ammo.webp';
import armor from './items/art/armor.webp';
import crown from './items/art/crown.webp';
import crown2 from './items/art/crown2.webp';
import crown3 from './items/art/crown3.webp';
import drop from './items/art/drop.webp';
import muzzo from './items/art/muzzo.webp';
import nitro from './items/art/nitro.webp';
import repair from './items/art/repair.webp';
import shield from './items/art/shield.webp';

export const iconesArte: Readonly<Record<string, string | undefined>> = {
  ammo, drop, crown, crown2, crown3, shield, nitro, muzzo, armor, repair,
};
