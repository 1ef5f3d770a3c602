// Runs in the page: draws races without a display loop.
import { demoRace } from '../../render/demo-race.ts';
import { Renderer } from '../../render/renderer.ts';
import type { Cenario } from '../../scenery/scenery.ts';
import { sim } from '../../sim/sim.ts';

/** A renderer that shows a race; `scenery` replaces parts of a scenery that paints nothing. */
function stage(track: string, width: number, height: number, scenery?: Partial<Cenario>) {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = `position:fixed;inset:0;width:${width}px;height:${height}px`;
  document.body.append(canvas);
  const nothing = (): void => {};
  const bare = {
    relevo: null, molhado: false, montar: nothing, destruir: nothing, chao: nothing, pista: nothing, barreiras: nothing,
    coletar: nothing, depois: nothing, voo: () => null,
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

/** Share of the frame that looks different after each kind of trouble. */
export function troubles(): Record<string, number> {
  let fails = false;
  const { race, hero, renderer, canvas } = stage('london', 640, 360, {
    chao: (g) => {
      g.fillStyle = '#284';
      g.fillRect(0, 0, 300, 600);
    },
    depois: (g) => {
      if (!fails) return;
      g.save();
      g.globalAlpha = 0.3;
      g.translate(200, 50);
      g.rect(0, 0, 50, 50);
      g.clip();
      throw new Error('a painter failed');
    },
  });
  const frame = (): Uint8ClampedArray => {
    renderer.particles = [];
    renderer.draw(race, hero, 0);
    return renderer.ctx.getImageData(0, 0, 640, 360).data;
  };
  frame();
  const before = frame();
  const changed = (): number => frame().reduce((sum, value, i) => sum + Number(Math.abs(value - before[i]) > 12), 0) / before.length;
  const troubles: Record<string, () => void> = {
    nothing: () => {},
    'a painter failed': () => {
      fails = true;
      try {
        frame();
      } finally {
        fails = false;
      }
    },
    'the surface was lost': () => {
      canvas.dispatchEvent(new Event('contextlost', { cancelable: true }));
      canvas.dispatchEvent(new Event('contextrestored'));
    },
    'the window changed and changed back': () => {
      canvas.style.width = '300px';
      renderer.resize();
      frame();
      canvas.style.width = '640px';
      renderer.resize();
    },
  };
  return Object.fromEntries(
    Object.entries(troubles).map(([name, trouble]) => {
      let seen = '';
      try {
        trouble();
      } catch (error) {
        seen = ` (${(error as Error).message})`;
      }
      return [name + seen, changed()];
    }),
  );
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
