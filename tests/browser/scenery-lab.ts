// Runs in the page: races in the scenery of their circuits, without a display loop.
import '../../shell/modules.ts';
import { fetchAllDrawn } from '../../content/circuits/drawn.ts';
import { surface } from '../../render/baked.ts';
import type { Particle } from '../../render/effects/particles.ts';
import { ISO_Y } from '../../render/projection.ts';
import { Renderer } from '../../render/renderer.ts';
import { withView, type Context } from '../../render/view.ts';
import { ESP, ESPL, renderEspelho } from '../../render/views/cockpit/rear-view.ts';
import { cam, frame, horizonRow, look, paraCamera, tela } from '../../render/views/eye/camera.ts';
import { Kind } from '../../render/views/eye/items.ts';
import { collect, desenhaObjetos } from '../../render/views/eye/objects.ts';
import { luzesCarros } from '../../render/views/eye/road/headlights.ts';
import { layTexels } from '../../render/views/eye/texels.ts';
import { isComing, loadInside, visao } from '../../render/views/views.ts';
import type { LiveLayer } from '../../scenery/dressing/live-layer.ts';
import { Sheets } from '../../scenery/dressing/sheets.ts';
import { pronto } from '../../scenery/dressing/sprites.ts';
import { uv } from '../../scenery/plane.ts';
import { Cenario } from '../../scenery/scenery.ts';
import { fetchLayer } from '../../scenery/warm-up.ts';
import { sim } from '../../sim/sim.ts';
import { demoRace } from '../../workshop/demo-race.ts';

export const ready = fetchAllDrawn();

const errors: string[] = [];
console.error = console.warn = (...parts: unknown[]) => errors.push(parts.join(' '));

function stage(track: string, field: number, width = 960, height = 540) {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = `position:fixed;inset:0;width:${width}px;height:${height}px`;
  document.body.append(canvas);
  const renderer = new Renderer(canvas);
  renderer.governar = () => {};
  const built = demoRace({ track, field, laps: 1 });
  renderer.setTrack(built.track, built.def.palette);
  return { ...built, renderer, scenery: renderer.cena as Cenario | null };
}

interface DrawnLap {
  drawn: string;
  undrawn: string;
  errors: string[];
  scenery: boolean;
  /** The view that is left at the end. */
  view: string;
}

/** Races a lap on a circuit and compares its end with that of the same race without a picture. */
export async function raceInScenery(track: string, view = 'classica'): Promise<DrawnLap> {
  errors.length = 0;
  const { race, hero, renderer } = stage(track, 6);
  visao.escolher(view);
  while (isComing()) await new Promise((done) => setTimeout(done, 20));
  const undrawn = demoRace({ track, field: 6, laps: 1 }).race;
  while (race.state !== 'finished') {
    race.tick();
    undrawn.tick();
    if (race.ticks % 240 < 4) renderer.draw(race, hero, 0.05);
  }
  const [drawn, scenery] = [sim.fingerprint(race), renderer.cena !== null];
  return { drawn, undrawn: sim.fingerprint(undrawn), errors: [...errors], scenery, view: visao.atual().id };
}

/** Looks into a cockpit's mirrors: how often each was drawn in so many frames, and what they changed of the camera. */
export async function mirrors(frames: number): Promise<{ drawn: number[]; moved: string[] }> {
  const { race, hero, renderer } = stage('sao-paulo', 6, 1280, 720);
  visao.escolher('dentro');
  while (isComing()) await new Promise((done) => setTimeout(done, 20));
  await loadInside(hero);
  for (let i = 0; i < frames; i++) renderer.draw(race, hero, sim.DT);
  const drawn = [ESP.drawn, ESPL.drawn];
  const before = { ...cam };
  ESP.pronto = false;
  renderEspelho(200, 50, ESP);
  return { drawn, moved: Object.keys(before).filter((key) => before[key as keyof typeof cam] !== cam[key as keyof typeof cam]) };
}

/** Whether a view is there once a race may begin. */
export async function isThere(view: string): Promise<boolean> {
  const { hero } = stage('sao-paulo', 4);
  visao.escolher(view);
  await loadInside(hero);
  return !isComing();
}

async function seen(view: string, track = 'sao-paulo') {
  const all = stage(track, 6, 1280, 720);
  visao.escolher(view);
  while (isComing()) await new Promise((done) => setTimeout(done, 20));
  await loadInside(all.hero);
  all.renderer.draw(all.race, all.hero, sim.DT);
  return all;
}

/** Pixels from all over a frame as the screen shows it: red, green and blue of each. */
export async function samples(view: string): Promise<number[]> {
  const { race, hero, renderer } = await seen(view);
  for (let i = 0; i < 3; i++) renderer.draw(race, hero, sim.DT);
  const small = surface(64, 36).getContext('2d')!;
  small.imageSmoothingEnabled = false;
  small.drawImage(renderer.canvas, 0, 0, 64, 36);
  const read = (globalThis as { readTruly?: Context['getImageData'] }).readTruly ?? small.getImageData;
  return [...read.call(small, 0, 0, 64, 36).data].filter((_, i) => i % 4 < 3);
}

/** What two explosions throw about, one of them ahead and one in the mirrors, in several frames. */
export async function blasts(): Promise<Record<string, number>> {
  const { race, hero, renderer } = await seen('dentro');
  const thrown = { embers: 0, debris: 0, smoke: 0 };
  renderer.spawn = (_x, _z, _y, { dens, color, size } = {}) => {
    if (dens === 1.7) thrown.smoke++;
    else if (color === '#2A221C') thrown.debris++;
    else if (size === 1.1) thrown.embers++;
  };
  for (const ahead of [30, -30]) {
    renderer.explosoes.push({ x: hero.x + ahead * Math.sin(hero.yaw), z: hero.z + ahead * Math.cos(hero.yaw), t0: renderer.time });
  }
  for (let i = 0; i < 8; i++) renderer.draw(race, hero, sim.DT);
  return thrown;
}

/** Of 141 puffs of smoke those that are drawn, and of trees before the camera above the car the distances of those that are. */
export async function leftOut(): Promise<{ puffs: number; trees: number[] }> {
  const { race, hero, renderer, scenery } = await seen('cima');
  const at = (ahead: number) => ({ x: cam.x + ahead * cam.fx, z: cam.z + ahead * cam.fz });
  renderer.particles = Array.from({ length: 141 }, () => ({ ...at(50), y: 1 }) as Particle);
  const puffs = collect(race, hero, visao.atual(), renderer).filter(({ k }) => k === Kind.particle).length;
  renderer.particles = [];
  const trees: number[] = [];
  Object.assign(scenery!, { arvores: [20, 28, 33, 60].map((d) => ({ ...at(d), d })) });
  Object.assign(scenery!._fns!, { arvore: (_g: Context, { d }: { d: number }) => trees.push(d) });
  desenhaObjetos(renderer.ctx, race, hero, visao.atual(), renderer);
  return { puffs, trees };
}

/** The opacities of a car's headlights, in the order in which they are first filled. */
export async function headlights(): Promise<string[]> {
  const { race, hero } = await seen('cima');
  const lights: string[] = [];
  const g = { set fillStyle(color: string) { lights.push(color.match(/[\d.]+(?=\)$)/)![0]); }, fill() {} } as unknown as Context;
  luzesCarros(g, { ...race, cars: [hero] } as unknown as typeof race, 1);
  return lights;
}

/** Columns of a slanting wall at which its picture begins, turns from red to blue and ends, each beside where it should; and what two parts of it, one over the other, leave clear between them. */
export function laid(): { columns: [seen: number, meant: number][]; clear: number } {
  Object.assign(cam, { x: 0, y: 2, z: 0, W: 640, H: 360, espelho: false });
  look(0, 0.1);
  frame(640, 360, 300, 0.5);
  const half = surface(64, 64);
  const paint = half.getContext('2d')!;
  for (const [color, x] of [['#f00', 0], ['#00f', 32]] as const) Object.assign(paint, { fillStyle: color }).fillRect(x, 0, 32, 64);
  const g = surface(640, 360).getContext('2d')!;
  const place = (share: number, y: number) => paraCamera(-4 + 10 * share, y, 6 + 20 * share);
  const part = (y: number, top: number) => ({
    picture: half, foot: place(0, y), side: place(1, y), head: place(0, y + 2), top, bottom: top + 32, times: 1,
  });
  layTexels(g, [part(2, 0), part(0, 32)], 1);
  const { data } = g.getImageData(0, 0, 640, 360);
  // The horizon of this camera, where a wall's columns are upright.
  const row = Math.round(horizonRow());
  const seen = Array.from({ length: 640 }, (_, x) => data.subarray(4 * (row * 640 + x), 4 * (row * 640 + x + 1)));
  const first = (channel: number): number => seen.findIndex((pixel) => pixel[channel]! > 128);
  const columns = [first(0), first(2), seen.findLastIndex((pixel) => pixel[3] === 255) + 1];
  let clear = 0;
  for (let x = columns[0]! + 1; x < columns[2]! - 1; x++) {
    const filled = Array.from({ length: 360 }, (_, y) => data[4 * (y * 640 + x) + 3] === 255);
    clear += filled.slice(filled.indexOf(true), filled.lastIndexOf(true)).filter((one) => !one).length;
  }
  return { columns: columns.map((x, i) => [x, Math.round(tela(place(i / 2, 2))[0])]), clear };
}

/** km/h of a car that goes through its gears in the garage, so many seconds on. */
export async function garageSpeeds(...seconds: number[]): Promise<number[]> {
  const { renderer } = await seen('dentro');
  return seconds.map((s) => {
    visao.cabineGaragem(renderer.ctx, 640, 360, 'muzzo', s);
    return Math.round(cam.garagem!.speed * 3.6);
  });
}

/** Breaks a method of the scenery, races on, and tells what was said and what is left on the screen. */
export function failing(method: 'montar' | 'pista' | 'desenhaPortico' | 'reagir'): { errors: string[]; scenery: boolean; houses: number; ticks: number } {
  errors.length = 0;
  const whole = Cenario.prototype[method];
  Cenario.prototype[method] = () => {
    throw new Error('broken');
  };
  try {
    const { race, hero, renderer } = stage('london', 4);
    for (let i = 0; i < 130; i++) {
      race.tick();
      renderer.draw(race, hero, sim.DT);
    }
    return { errors: [...errors], scenery: renderer.cena !== null, houses: renderer.buildings.length, ticks: race.ticks };
  } finally {
    Object.assign(Cenario.prototype, { [method]: whole });
  }
}

/** Paints ground in one piece and in four, at places all around the lap: the share of pixels that differ, at its worst. */
export function seams(track: string): number {
  const { renderer, scenery, track: road } = stage(track, 6);
  if (!scenery) return 1;
  const SIDE = 256;
  const ppm = 27;
  const paint = (u: number, v: number, side: number): ImageData => {
    const g = new OffscreenCanvas(side, side).getContext('2d')! as unknown as Context;
    const across = u + side / (2 * ppm);
    const down = (v + (0.56 * side) / ppm) / ISO_Y;
    const cam = { x: (down - across) / 2, z: (down + across) / 2, shake: 0 };
    withView(renderer, { W: side, H: side, ppm, cam, camH: 0, _jx: 0, _jy: 0, _assando: true }, () => {
      scenery.chao(g);
      scenery.pista(g);
      scenery.barreiras(g);
    });
    return g.getImageData(0, 0, side, side);
  };
  const shares = Array.from({ length: 12 }, (_, k) => {
    // On the road, and where the crowds stand on both sides of it.
    const at = road.pointAt((k * road.length) / 12, (road.halfWidth + 6) * ((k % 3) - 1));
    const { u, v } = uv(scenery, at.x, at.z);
    // Whole pixels from the plane's origin, as tiles are.
    const corner = (metres: number): number => Math.floor(metres * ppm) / ppm - SIDE / ppm;
    const [u0, v0] = [corner(u), corner(v)];
    const whole = paint(u0, v0, 2 * SIDE).data;
    const differs = new Uint8Array(whole.length / 4);
    for (const [column, row] of [[0, 0], [1, 0], [0, 1], [1, 1]] as const) {
      const part = paint(u0 + (column * SIDE) / ppm, v0 + (row * SIDE) / ppm, SIDE).data;
      for (let i = 0; i < part.length; i += 4) {
        const x = ((i / 4) % SIDE) + column * SIDE;
        const y = Math.floor(i / 4 / SIDE) + row * SIDE;
        const at = y * 2 * SIDE + x;
        differs[at] = Number(Math.abs(part[i]! - whole[4 * at]!) + Math.abs(part[i + 1]! - whole[4 * at + 1]!) > 40);
      }
    }
    // The edge of a shape may fall into either of two pixels: only what is two wide and two high counts.
    const below = 2 * SIDE;
    return differs.reduce((sum, d, i) => sum + (d & differs[i + 1]! & differs[i + below]! & differs[i + below + 1]!), 0) / differs.length;
  });
  return Math.max(...shares);
}

/** Fetches the live sprites, so that the next scenery has them from the start. */
export const fetchLife = fetchLayer;

export const hasLife = (track: string): boolean => Boolean(stage(track, 4).scenery?._amb);

/** Breaks the live sprites while they are placed or painted, races on, and tells what was said and what is left. */
export function failingLife(where: 'placing' | 'collect' | 'ground' | 'react'): { errors: string[]; scenery: boolean; life: boolean; ownBirds: boolean; ticks: number } {
  errors.length = 0;
  const broken = (): never => {
    throw new Error('broken');
  };
  const { animacoes } = Sheets.prototype;
  if (where === 'placing') Sheets.prototype.animacoes = broken;
  const { race, hero, renderer, scenery } = stage('london', 4);
  Sheets.prototype.animacoes = animacoes;
  if (where !== 'placing') Object.assign(scenery!._amb!, { [where]: broken });
  for (let i = 0; i < 130; i++) {
    race.tick();
    renderer.draw(race, hero, sim.DT);
  }
  const ownBirds = scenery!.aves.some(({ tipo }) => tipo === 'quero');
  return { errors: [...errors], scenery: renderer.cena !== null, life: Boolean(scenery!._amb), ownBirds, ticks: race.ticks };
}

/**
 * Everybody and everything beside the road, copied from what is kept and drawn afresh as for the views from the car:
 * how many were looked at, whose outlines differ, and who never moves in half a minute.
 */
export async function keptLife(track: string): Promise<{ seen: number; cut: string[]; still: number }> {
  const { race, hero, renderer, scenery } = stage(track, 4);
  const layer = scenery!._amb as LiveLayer;
  renderer.draw(race, hero, 0.05);
  const names = [...layer.gente.map(({ anim }) => anim[0]), ...layer.props.map(({ P }) => P.s)];
  while (!names.every(pronto)) await new Promise((done) => setTimeout(done, 20));
  const SIDE = 600;
  const g = new OffscreenCanvas(SIDE, SIDE).getContext('2d', { willReadFrequently: true })! as unknown as Context;
  const foot = { x: SIDE / 2, y: 0.7 * SIDE };
  const look = (paint: () => void, t: number, fresh: boolean): { size: [number, number]; sum: number } => {
    g.clearRect(0, 0, SIDE, SIDE);
    const view = { W: SIDE, H: SIDE, ppm: 27, heroScreen: null, toScreen: () => ({ ...foot }), persp: fresh ? () => foot : null };
    withView(renderer, view, () => withView(scenery!, { t }, paint));
    const { data } = g.getImageData(0, 0, SIDE, SIDE);
    let [left, top, right, bottom, sum] = [SIDE, SIDE, 0, 0, 0];
    for (let i = 3; i < data.length; i += 4) {
      // Not the shadows.
      if (data[i]! < 200) continue;
      const [x, y] = [((i - 3) / 4) % SIDE, Math.floor(i / 4 / SIDE)];
      [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), Math.max(bottom, y)];
      sum = (sum * 31 + data[i - 1]! + data[i - 2]! * 256) % 1e9;
    }
    return { size: [right - left, bottom - top], sum };
  };
  const painters = [
    ...layer.gente.map((one) => ({ name: one.anim[0], moves: one.anim.length > 1, paint: () => layer._f.pessoa(g, one) })),
    ...layer.props.map((one) => ({ name: one.P.s, moves: false, paint: () => layer._f.prop(g, one) })),
  ].filter((_, i) => i % 4 === 0);
  const cut = painters.filter(({ paint }) => {
    const [kept, fresh] = [look(paint, 5, false).size, look(paint, 5, true).size];
    return kept[0] <= 0 || kept.some((pixels, i) => Math.abs(pixels - fresh[i]!) > 2);
  });
  const still = painters.filter(({ moves, paint }) => moves && new Set(Array.from({ length: 15 }, (_, k) => look(paint, 2 * k, false).sum)).size === 1);
  return { seen: painters.length, cut: cut.map(({ name }) => name), still: still.length };
}

/** A stand seen before and after the page has lost its pictures: the share of the frame that differs. */
export function afterLoss(track: string): number {
  const pictures: ImageBitmap[] = [];
  const { transferToImageBitmap } = OffscreenCanvas.prototype;
  OffscreenCanvas.prototype.transferToImageBitmap = function (): ImageBitmap {
    const picture = transferToImageBitmap.call(this);
    pictures.push(picture);
    return picture;
  };
  const { race, hero, renderer, scenery } = stage(track, 4);
  const stand = scenery!.arqs[0]!;
  renderer.foco = { x: stand.poly[0]!.x, z: stand.poly[0]!.z };
  // Nobody moves, so that frames can be compared.
  renderer.quality = 0;
  const frame = (): Uint8ClampedArray => {
    for (let i = 0; i < 40; i++) renderer.draw(race, hero, 0.001);
    return renderer.ctx.getImageData(0, 0, renderer.W, renderer.H).data;
  };
  const before = frame();
  const { canvas } = renderer;
  canvas.dispatchEvent(new Event('contextlost', { cancelable: true }));
  for (const picture of pictures) picture.close();
  canvas.width = 0;
  canvas.dispatchEvent(new Event('contextrestored'));
  const after = frame();
  OffscreenCanvas.prototype.transferToImageBitmap = transferToImageBitmap;
  return after.reduce((sum, value, i) => sum + Number(Math.abs(value - before[i]!) > 12), 0) / before.length;
}

/** Boards booked with these pictures: the addresses that they keep, and how many lines were said about the others. */
export function booked(pictures: unknown[]): { kept: (string | undefined)[]; lines: number } {
  let lines = 0;
  console.warn = () => {
    lines += 1;
  };
  const entries = pictures.map((arte, i) => [i, { arte }]);
  Object.assign(globalThis, { ZNK_PATRO: { para: () => Object.fromEntries(entries) } });
  const { scenery } = stage('london', 4);
  return { kept: pictures.map((_, i) => scenery!.anuncios[i]!.patro), lines };
}

/** What stands on the road, between the walls. */
export function onTheRoad(track: string, field: number): string[] {
  const { scenery, track: road } = stage(track, field);
  if (!scenery) return ['no scenery'];
  const { yards } = scenery;
  const things = {
    tree: scenery.arvores,
    board: scenery.anuncios.flatMap((board) => [board.a, board.b, { x: board.cx, z: board.cz }]),
    stand: scenery.arqs.flatMap((stand) => stand.poly),
    building: scenery.pecas.flatMap((piece) => piece.p),
    person: scenery.gente,
    spectator: yards.flatMap(({ people }) => people),
    thing: yards.flatMap(({ steps, things }) => [...steps, ...things].flatMap(({ faces }) => faces.flatMap(({ p }) => p))),
  };
  return Object.entries(things).flatMap(([kind, places]) =>
    places
      .map(({ x, z }) => ({ x, z, u: Math.abs(road.project(x, z).u) }))
      .filter(({ u }) => u < road.asfalto + road.zebra)
      .map(({ x, z, u }) => `${kind} at ${x.toFixed(1)}, ${z.toFixed(1)}: ${u.toFixed(1)} m from the middle`),
  );
}

/** A circuit to listen to: the levels of its crowd and its rain, null while it has no sound. */
export function listen(track: string) {
  const { renderer, scenery, race, hero } = stage(track, 4);
  return {
    draw: () => renderer.draw(race, hero, 0.05),
    leave: () => scenery?.destruir(),
    levels: () => scenery?._au && { crowd: scenery._au.povo.g.gain.value, rain: scenery._au.chuva.g.gain.value },
  };
}
