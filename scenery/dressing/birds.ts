// Pigeons and magpies: flocks on the ground, and how they look there and in the air. Until their pictures have come, or where
// they never do, `birds/draw.ts` draws the birds.

import type { Rng } from '../../maths/numbers.ts';
import { oval } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import type { SceneBird } from '../birds/birds.ts';
import { SOMBRA, type Surface } from '../plane.ts';
import type { Air } from '../weather/weather.ts';
import type { EnvManifest } from './manifest.ts';
import type { Places } from './places.ts';
import { spriteScales } from './scales.ts';
import { sheets } from './sheets.ts';
import { spr } from './sprites.ts';

export type Species = EnvManifest['aves'][number];

export interface LiveBird extends SceneBird {
  esp: Species;
  /** How it stands, 0 to 3. */
  pose: number;
}

/** First frames in flight and on the ground, and metres: the span, and the height of one that stands. */
const LOOKS = {
  pombo: { fly: 0, stand: 16, span: 0.95, high: 0.5 },
  pega: { fly: 8, stand: 20, span: 1.15, high: 0.62 },
} as const;
const WINGBEAT = 8;
/** Metres from the camera within which birds in flight are drawn. */
const REACH = 160;

const nameOf = (frame: number): string => `ave_${String(frame).padStart(2, '0')}`;

/** Flocks that feed beside the road. */
export function placeBirds(places: Places, dice: Rng, density: number, species: readonly Species[]): LiveBird[] {
  const { tr, ground } = places;
  const birds: LiveBird[] = [];
  const flocks = Math.max(2, Math.round(7 * density));
  for (let i = 0; i < flocks; i++) {
    const s = ((i + 0.6 * dice.next()) / flocks) * tr.length;
    const side = dice.next() < 0.5 ? -1 : 1;
    const home = places.at(s, side, dice.range(3, 9));
    if (!ground.isFree(home, { wall: 2 })) continue;
    const esp = species[i % species.length]!;
    const count = esp === 'pega' ? 2 : 5 + Math.floor(4 * dice.next());
    for (let k = 0; k < count; k++) {
      birds.push({
        tipo: 'pombo',
        esp,
        x: home.x + dice.range(-2.5, 2.5),
        z: home.z + dice.range(-2.5, 2.5),
        y: 0,
        voo: false,
        casa: home,
        t: dice.next() * 5,
        ang: dice.next() * 2 * Math.PI,
        ritmo: dice.range(0.9, 1.2),
        pose: Math.floor(4 * dice.next()),
      });
    }
  }
  return birds.filter((bird) => ground.isOpen(bird));
}

export const isLive = (bird: SceneBird): bird is LiveBird => 'esp' in bird;

export function desenhaAveChaoAmb({ R }: Surface, g: Context, bird: LiveBird): void {
  const { x, y } = R.toScreen(bird.x, 0, bird.z);
  if (x < -30 || x > R.W + 30 || y < -30 || y > R.H + 30) return;
  const { stand, high } = LOOKS[bird.esp];
  oval(g, x, y, 0.22 * R.ppm, 0.09 * R.ppm, 'rgba(0,0,0,0.22)');
  const pose = (bird.pose + Math.floor(0.8 * bird.t * bird.ritmo)) % 4;
  spr(g, nameOf(stand + pose), x, y, high * R.ppm * 1.1 * spriteScales.aves, Math.cos(bird.ang) < 0);
}

export function desenhaAvesVooAmb(scene: Surface & Air & { aves: readonly SceneBird[] }, g: Context): void {
  const { cam } = scene.R;
  scene.aves.forEach((bird, i) => {
    if (!bird.voo || !isLive(bird) || (bird.x - cam.x) ** 2 + (bird.z - cam.z) ** 2 > REACH ** 2) return;
    const left = Math.sin(bird.ang) < Math.cos(bird.ang);
    drawWings(scene, g, bird.esp, bird, Math.floor(13 * bird.t + 3 * i), left);
  });
}

interface Airborne {
  x: number;
  y: number;
  z: number;
}

/** A bird in the air with its shadow, `larger` than others of its kind. */
export function drawWings({ R, clima }: Surface & Air, g: Context, esp: Species, { x, y, z }: Airborne, beat: number, left: boolean, larger = 1): void {
  const at = R.toScreen(x, y, z);
  if (at.x < -80 || at.x > R.W + 80 || at.y < -80 || at.y > R.H + 80) return;
  const { fly, span } = LOOKS[esp];
  const wide = span * R.ppm * spriteScales.aves * larger;
  if (clima.sombra > 0.05) {
    const under = R.toScreen(x + SOMBRA.x * y, 0, z + SOMBRA.z * y);
    oval(g, under.x, under.y, 0.42 * wide, 0.15 * wide, `rgba(0,0,0,${(0.35 * clima.sombra).toFixed(3)})`);
  }
  drawWide(g, nameOf(fly + (beat % WINGBEAT)), at.x, at.y + 0.4 * wide, wide, left);
}

/** Draws a sprite `wide` pixels across. */
export function drawWide(g: Context, name: string, x: number, y: number, wide: number, flip: boolean): void {
  const sprite = sheets.info(name);
  if (sprite) spr(g, name, x, y, (wide * sprite[5]) / sprite[2], flip);
}
