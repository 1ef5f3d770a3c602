// Runs in the page: draws races without a display loop.
import { surface } from '../../render/baked.ts';
import { artSettled, SPRITES } from '../../render/cars/art.ts';
import { bayTable } from '../../render/cars/bay-painter.ts';
import { leaveBetween } from '../../render/cars/between-poses.ts';
import { aquecerCarros, loadCars } from '../../render/cars/warm-up.ts';
import { wheelImages } from '../../render/cars/wheel-data.ts';
import { fxImg } from '../../render/effects/fx-images.ts';
import { GlowLayer } from '../../render/glow.ts';
import { Renderer } from '../../render/renderer.ts';
import { ShownGround, type Origin } from '../../render/views/classic/ground/shown.ts';
import { isComing, visao } from '../../render/views/views.ts';
import type { Cenario } from '../../scenery/scenery.ts';
import { sim } from '../../sim/sim.ts';
import { lookAt } from '../../ui/load-order.ts';
import { demoRace } from '../../workshop/demo-race.ts';

/** A renderer that shows a race; `scenery` replaces parts of a scenery that paints nothing. */
function stage(track: string, width: number, height: number, scenery?: Partial<Cenario>) {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = `position:fixed;inset:0;width:${width}px;height:${height}px`;
  document.body.append(canvas);
  const nothing = (): void => {};
  const bare = {
    relevo: null, molhado: false, montar: () => [], begin: nothing, destruir: nothing, chao: nothing, pista: nothing, barreiras: nothing,
    coletar: nothing, depois: nothing, voo: () => null, arqs: [],
  };
  Object.assign(globalThis, { ZNK_CENARIO: scenery && { criar: () => ({ ...bare, ...scenery }) } });
  const renderer = new Renderer(canvas);
  renderer.governar = () => {};
  const built = demoRace({ track, laps: 1 });
  renderer.setTrack(built.track, built.def.palette);
  return { ...built, renderer, canvas };
}

/** Races a lap, drawn and undrawn, and compares the two at the end and every pose around each frame. */
export function drawnRace(track: string): { drawn: string; undrawn: string; moved: number; frames: number } {
  const { race, hero, renderer } = stage(track, 640, 360);
  const undrawn = demoRace({ track, laps: 1 }).race;
  let moved = 0;
  let frames = 0;
  while (race.state !== 'finished') {
    race.tick();
    undrawn.tick();
    // Four frames in a row, then four seconds on: each new place has its ground to paint.
    if (race.ticks % 240 > 3) continue;
    const before = sim.fingerprint(race);
    Object.assign(race, { alfa: (race.ticks % 7) / 7 });
    renderer.draw(race, hero, 0.05);
    if (sim.fingerprint(race) !== before) moved++;
    frames++;
  }
  return { drawn: sim.fingerprint(race), undrawn: sim.fingerprint(undrawn), moved, frames };
}

/** Leaves a context as a painter does that stopped halfway. */
function breakOff(g: CanvasRenderingContext2D): never {
  g.save();
  g.save();
  g.globalAlpha = 0.3;
  g.translate(200, 50);
  g.rect(0, 0, 50, 50);
  g.clip();
  throw new Error('a painter failed');
}

/** Share of the frame that looks different with each kind of trouble, and what the console said. */
export async function troubles(): Promise<{ changed: Record<string, number>; errors: string[]; view: string }> {
  let fails: 'thing' | 'overlay' | 'view' | null = null;
  const errors: string[] = [];
  console.error = (...parts: unknown[]) => errors.push(parts.join(' '));
  const { race, hero, renderer, canvas } = stage('london', 640, 360, {
    chao: (g) => {
      g.fillStyle = '#284';
      g.fillRect(0, 0, 300, 600);
    },
    coletar: (list) => {
      if (fails === 'thing') list.push({ d: -1e9, k: 8, o: null, f: breakOff });
      if (fails !== 'view') return;
      fails = null;
      breakOff(renderer.ctx);
    },
    depois: (g) => {
      if (fails === 'overlay') breakOff(g);
    },
  });
  const frame = (): Uint8ClampedArray => {
    renderer.particles = [];
    renderer.draw(race, hero, 0);
    return renderer.ctx.getImageData(0, 0, 640, 360).data;
  };
  renderer.carregarArte();
  visao.escolher('teto');
  while (isComing() || !aquecerCarros(race)) await new Promise((done) => setTimeout(done, 20));
  visao.escolher('classica');
  frame();
  const before = frame();
  const troubles: Record<string, () => void> = {
    nothing: () => {},
    'a thing of the scenery fails': () => {
      fails = 'thing';
    },
    'a layer over the frame fails, again and again': () => {
      fails = 'overlay';
      frame();
      frame();
    },
    'another view fails': () => {
      fails = 'view';
      visao.escolher('cima');
    },
    'the surface was lost': () => {
      // As browsers do it.
      const restores = canvas.dispatchEvent(new Event('contextlost', { cancelable: true }));
      canvas.width = 0;
      if (restores) canvas.dispatchEvent(new Event('contextrestored'));
    },
    'the window changed and changed back': () => {
      canvas.style.width = '300px';
      renderer.resize();
      frame();
      canvas.style.width = '640px';
      renderer.resize();
    },
  };
  const changed = Object.entries(troubles).map(([name, trouble]) => {
    trouble();
    const differ = frame().reduce((sum, value, i) => sum + Number(Math.abs(value - before[i]!) > 12), 0);
    return [name, differ / before.length];
  });
  return { changed: Object.fromEntries(changed), errors, view: localStorage.getItem('znk2_visao')! };
}

/** Ground tiles painted in each frame of a 4K picture with a camera that stands still. */
export function tilesPainted(frames: number): number[] {
  localStorage.setItem('znk2_qual', '4k');
  let painted = 0;
  const { race, hero, renderer } = stage('london', 3840, 2160, {
    chao: () => {
      painted++;
    },
    voo: () => ({ x: 0, z: 0, zoom: 0.7, e: 0 }),
  });
  return Array.from({ length: frames }, () => {
    painted = 0;
    renderer.draw(race, hero, 0);
    return painted;
  });
}

/** What stands in when a scenery cannot be built. */
export function brokenScenery(): { errors: string; houses: number; scenery: unknown } {
  let errors = '';
  console.error = (...parts: unknown[]) => {
    errors += parts.join(' ');
  };
  const { renderer } = stage('tokyo', 640, 360, {
    relevo: () => 5,
    montar: () => {
      throw new Error('no data');
    },
  });
  return { errors, houses: renderer.buildings.length, scenery: renderer.cena ?? renderer.relevo };
}

const frame = (): CanvasRenderingContext2D => surface(320, 200).getContext('2d', { alpha: false })!;

/** Share of the values by which two pictures differ. */
function difference(a: CanvasRenderingContext2D, b: CanvasRenderingContext2D): number {
  const [one, other] = [a, b].map((g) => g.getImageData(0, 0, 320, 200).data) as [Uint8ClampedArray, Uint8ClampedArray];
  return one.reduce((sum, value, i) => sum + Number(Math.abs(value - other[i]!) > 3), 0) / one.length;
}

/** A camera on its way: how much each of its frames differs from the same ground painted afresh. */
export function movedGround(): number[] {
  const paint = (at: Origin) => (g: CanvasRenderingContext2D, x: number, y: number, w: number, h: number): void => {
    g.save();
    g.beginPath();
    g.rect(x, y, w, h);
    g.clip();
    for (let i = 0; i < 1600; i++) {
      g.fillStyle = `hsl(${(i * 47) % 360} 60% 50%)`;
      g.fillRect(at.x + (i % 40) * at.ppm, at.y + Math.floor(i / 40) * at.ppm, at.ppm + 1, at.ppm + 1);
    }
    g.restore();
  };
  const shown = new ShownGround();
  const moves = [[-50.3, -60.7, 20], [-57.3, -57.7, 20], [-57.3, -57.7, 20], [-40.3, -70.7, 20], [-40.8, -71, 20], [-40.8, -90, 21], [-400.8, -300, 21]];
  return moves.map(([x, y, ppm]) => {
    const at = { x: x!, y: y!, ppm: ppm! };
    const [moved, fresh] = [frame(), frame()];
    shown.draw(moved, at, paint(at));
    paint(at)(fresh, 0, 0, 320, 200);
    return difference(moved, fresh);
  });
}

/** How much a frame differs when its glow is added only where it shines, for each way to paint some. */
export function partlyLit(): Record<string, number> {
  const lights: Record<string, (g: CanvasRenderingContext2D) => void> = {
    disc: (g) => g.arc(60, 50, 20, 0, 7),
    line: (g) => {
      g.moveTo(200, 20);
      g.lineTo(300, 190);
    },
    curve: (g) => {
      g.moveTo(10, 190);
      g.quadraticCurveTo(150, 60, 290, 190);
    },
    picture: (g) => g.drawImage(surface(9, 9), 0, 0),
    square: (g) => g.fillRect(250, 30, 40, 30),
    text: (g) => g.fillText('MEOW', 100, 100),
  };
  return Object.fromEntries(
    Object.entries(lights).map(([name, paint]) => {
      const [part, whole] = [false, true].map((all) => {
        const layer = new GlowLayer();
        layer.resize(320, 200);
        layer.begin(320, 200);
        // A transform hides where things lie, so that the whole frame counts as lit.
        if (all) layer.g.translate(0, 0);
        Object.assign(layer.g, { fillStyle: '#F80', strokeStyle: '#08F', lineWidth: 9 });
        layer.g.beginPath();
        paint(layer.g);
        layer.g.fill();
        layer.g.stroke();
        const g = frame();
        layer.compositarBrilho(g, 320, 200);
        return g;
      }) as [CanvasRenderingContext2D, CanvasRenderingContext2D];
      return [name, difference(part, whole)];
    }),
  );
}

/** Starts a race and lists what arrives for it: after a second, and later while it is less than expected. */
export async function arrivals(expected: number): Promise<string[]> {
  const { renderer, race } = stage('london', 640, 360);
  renderer.carregarArte();
  loadCars(race);
  const things: Record<string, () => unknown> = {
    'car pictures': () => artSettled('whale'),
    wheels: () => wheelImages('whale'),
    rocket: () => fxImg('missil'),
    'missile bays': bayTable,
  };
  const arrived = (): string[] => Object.keys(things).filter((name) => things[name]!());
  for (let tries = 0; tries < 20 || (tries < 2400 && arrived().length < expected); tries++) {
    renderer.draw(race, race.cars[0]!, 0.02);
    await new Promise((done) => setTimeout(done, 50));
  }
  return arrived();
}

/** How many poses a car has at the green light, a while later on the road, once another view has been chosen, and back from above. */
export async function posesOnTheWay(expected: number): Promise<number[]> {
  const { renderer, race, hero } = stage('london', 640, 360);
  const poses = (): number => SPRITES.img['muzzo']?.filter((image) => image?._ok).length ?? 0;
  const draw = async (enough: () => boolean): Promise<number> => {
    for (let tries = 0; tries < 20 || (tries < 2400 && !enough()); tries++) {
      renderer.draw(race, hero, 0.02);
      await new Promise((done) => setTimeout(done, 25));
    }
    return poses();
  };
  lookAt('race');
  await Promise.all(loadCars(race));
  const atGreen = await draw(() => true);
  while (race.time < 3) race.tick();
  lookAt('road');
  const later = await draw(() => poses() >= expected);
  leaveBetween();
  const elsewhere = poses();
  return [atGreen, later, elsewhere, await draw(() => poses() >= expected)];
}
