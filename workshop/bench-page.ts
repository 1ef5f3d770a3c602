// Measures the picture of a race in the browser. Load it into a page of the site that shows nothing else.

import '../shell/modules.ts';
import { fetchAllDrawn } from '../content/circuits/drawn.ts';
import { DENS } from '../scenery/dressing/density.ts';
import type { EnvPerson } from '../scenery/dressing/place-people.ts';
import { pronto } from '../scenery/dressing/sprites.ts';
import { fetchLayer, paintAhead } from '../scenery/warm-up.ts';
import { sim } from '../sim/sim.ts';
import { imutavel, type Picture } from '../render/baked.ts';
import { SPRITES } from '../render/cars/art.ts';
import { atOnce } from '../render/idle.ts';
import { aquecerCarros } from '../render/cars/warm-up.ts';
import { demoRace } from './demo-race.ts';
import { giveUp, TileWork } from '../render/views/classic/ground/paint-tile.ts';
import { Renderer } from '../render/renderer.ts';
import { isComing, visao } from '../render/views/views.ts';

/** All in milliseconds. */
export interface PictureCost {
  track: string;
  /** A drawn frame. */
  median: number;
  p95: number;
  worst: number;
  /** One full-screen copy and a hundred copies of car size: what no renderer can beat. */
  floor: number;
  /** Medians of the same frames with only the ground of the scenery, and with cars of flat shapes. */
  bare: number;
  mesh: number;
  /** And as the other views show them: above the car, from the seat, over the hood. */
  views: number[];
  /** And without live sprites, with those of a phone, and with those of a slow machine. */
  life: number[];
  /** Building the circuit for its first race, and painting a tile of its ground. */
  build: number;
  tile: number;
}

const W = 1920;
const H = 1080;
const TRACKS = ['sao-paulo', 'new-york', 'hong-kong'];
/** How a race is measured as players see it, and as it is compared with that: frames before, frames measured, and how often. Each frame counts with its best time: other work on the machine only ever adds. */
const WHOLE = { warm: 30, frames: 200, runs: 2 };
const COMPARED = { warm: WHOLE.warm, frames: 30, runs: 2 };
const SPRITES_DRAWN = 100;

export async function benchPicture(tracks: readonly string[] = TRACKS): Promise<PictureCost[]> {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = `position:fixed;inset:0;width:${W}px;height:${H}px`;
  document.body.append(canvas);
  localStorage.setItem('znk2_qual', 'fhd');
  localStorage.setItem('znk2_desemp', 'alto');
  const renderer = new Renderer(canvas);
  renderer.carregarArte();
  // As in the game's menu.
  paintAhead();
  const { race } = demoRace({});
  // Cars cost most with their pictures. A site without any has none to wait for.
  for (let tries = 0; tries < 500 && !aquecerCarros(race); tries++) await new Promise((done) => setTimeout(done, 20));
  await fetchAllDrawn();
  visao.escolher('teto');
  while (isComing()) await new Promise((done) => setTimeout(done, 20));
  const costs: PictureCost[] = [];
  for (const track of tracks) costs.push({ track, ...(await raceCost(renderer, track)), floor: floorCost(renderer) });
  canvas.remove();
  return costs;
}

/** The first is the race itself; the others are compared with the same frames of it. */
const LOOKS = ['full', 'bare', 'mesh', 'cima', 'dentro', 'teto', 'lifeless', 'mobile', 'medium'];
/** Milliseconds in which live sprites are there: for the first time, and again. */
const SETTLE = { first: 1500, again: 300 };

async function raceCost(renderer: Renderer, id: string): Promise<Omit<PictureCost, 'track' | 'floor'>> {
  const { atlas } = SPRITES;
  await fetchLayer();
  const life = globalThis.ZNK_AMBIENTE;
  const builds: number[] = [];
  const best = LOOKS.map((_, l) => Array.from({ length: (l === 0 ? WHOLE : COMPARED).frames }, () => Infinity));
  for (let run = 0; run < WHOLE.runs; run++) {
    for (const [l, look] of LOOKS.entries()) {
      const { warm, frames, runs } = l === 0 ? WHOLE : COMPARED;
      if (run >= runs) continue;
      globalThis.ZNK_AMBIENTE = look === 'lifeless' ? undefined : life;
      localStorage.setItem('znk2_amb_densidade', Object.hasOwn(DENS, look) ? look : 'ultra');
      const { race, hero, track, def } = demoRace({ track: id, ahead: 6 });
      builds.push(timed(renderer, () => renderer.setTrack(track, def.palette)));
      renderer.camInit = false;
      renderer.particles = [];
      if (look === 'bare' && renderer.cena) Object.assign(renderer.cena, { coletar() {}, depois() {} });
      SPRITES.atlas = look === 'mesh' ? null : atlas;
      visao.escolher(look);
      atOnce(renderer.firstViews(race, hero));
      renderer.draw(race, hero, 0);
      await new Promise((done) => setTimeout(done, run + l === 0 ? SETTLE.first : SETTLE.again));
      // Another density may bring sheets of another size.
      const names = life && look !== 'lifeless' ? ['prop_00', ...(renderer.cena?._amb?.gente ?? []).flatMap((one) => (one as EnvPerson).anim[0])] : [];
      for (let tries = 0; tries < 500 && !names.every(pronto); tries++) await new Promise((done) => setTimeout(done, 20));
      for (let i = -warm; i < frames; i++) {
        race.tick();
        const cost = timed(renderer, () => renderer.draw(race, hero, sim.DT));
        if (i >= 0) best[l]![i] = Math.min(best[l]![i]!, cost);
      }
      SPRITES.atlas = atlas;
    }
  }
  globalThis.ZNK_AMBIENTE = life;
  visao.escolher('classica');
  const sorted = (costs: number[]): number[] => costs.toSorted((a, b) => a - b);
  const full = sorted(best[0]!);
  const median = full[full.length >> 1]!;
  const middle = (costs: number[]): number => sorted(costs.slice(0, COMPARED.frames))[COMPARED.frames >> 1]!;
  // As much more or less than the same frames of the race itself.
  const [bare, mesh, ...others] = best.slice(1).map((costs) => (median * middle(costs)) / middle(best[0]!)) as [number, number, ...number[]];
  return {
    median,
    p95: full[Math.floor(0.95 * full.length)]!,
    worst: full.at(-1)!,
    bare,
    mesh,
    views: others.slice(0, 3),
    life: others.slice(3),
    build: builds[0]!,
    tile: tileCost(renderer),
  };
}

/** The median of the tiles that the last race has left. */
function tileCost(renderer: Renderer): number {
  const cache = renderer._chao!;
  const costs = [...cache.t.keys()].map((place) => {
    const [i, j] = place.split(',').map(Number) as [number, number];
    return timed(renderer, () => {
      const tile = new TileWork(cache, i, j);
      while (!tile.step(renderer));
      giveUp(tile.finish(renderer));
    });
  });
  return costs.sort((a, b) => a - b)[costs.length >> 1]!;
}

function floorCost({ ctx }: Renderer): number {
  const fill = (color: string, w: number, h: number): Picture =>
    imutavel(w, h, (g) => {
      g.fillStyle = color;
      g.beginPath();
      g.ellipse(w / 2, h / 2, w / 2, h / 2, 0, 0, 2 * Math.PI);
      g.fill();
    });
  const screen = fill('#456', W, H);
  const sprite = fill('#A43', 180, 100);
  const times = Array.from({ length: 120 }, () =>
    timed({ ctx }, () => {
      ctx.drawImage(screen, 0, 0);
      for (let i = 0; i < SPRITES_DRAWN; i++) ctx.drawImage(sprite, (i % 10) * 190 + 0.5, Math.floor(i / 10) * 105 + 0.5);
    }),
  );
  return Math.min(...times);
}

/** Reading one pixel back makes the browser finish what it has only noted down. */
function timed({ ctx }: Pick<Renderer, 'ctx'>, draw: () => void): number {
  const began = performance.now();
  draw();
  ctx.getImageData(0, 0, 1, 1);
  return performance.now() - began;
}
