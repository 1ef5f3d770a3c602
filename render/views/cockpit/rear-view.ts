// The road behind: the camera turned round for a moment, in front of the same painters.

import { surface } from '../../baked.ts';
import { withState, type Context } from '../../view.ts';
import { inRealSize } from '../eye/beside-road/real-size.ts';
import { cam, frame, look } from '../eye/camera.ts';
import { desenhaObjetos } from '../eye/objects.ts';
import { blastsOnRoad } from '../eye/on-road/explosion.ts';
import { paintGround } from '../eye/road/ground.ts';
import { pneusChao } from '../eye/road/marks.ts';
import { paintMarkings } from '../eye/road/paint.ts';
import { muroPerimetro } from '../eye/sky/perimeter.ts';
import { desenhaCeu } from '../eye/sky/sky.ts';
import { skyline } from '../eye/sky/skyline.ts';
import type { ViewMode } from '../modes.ts';

export interface MirrorSurface {
  g: Context | null;
  /** Calls since it was first drawn. It is drawn again at every so many of them. */
  n: number;
  cada: number;
  pronto: boolean;
  /** How often it was drawn. */
  drawn: number;
  /** Half the degrees that it shows across, and the share of its height at which the optical centre lies. */
  meio: number;
  cyF: number;
}

export const ESP: MirrorSurface = { g: null, n: 0, cada: 2, pronto: false, drawn: 0, meio: 23, cyF: 0.46 };
export const ESPL: MirrorSurface = { g: null, n: 0, cada: 3, pronto: false, drawn: 0, meio: 44, cyF: 0.5 };

const MODE: ViewMode = { id: 'espelho', nome: '', atras: 0, alt: 0, incl: 0, fov: 0, k: 0 };
/** Metres over the driver's eye, and radians downwards. */
const RAISED = 0.25;
const TILT = 0.04;
/** Share of the distances at which fine things show: in so small a picture nobody misses them. */
const SMALL = 0.45;

/** The rear view of that size, or null while there is none. */
export function renderEspelho(w: number, h: number, mirror: MirrorSurface): HTMLCanvasElement | null {
  const [W, H] = [Math.round(w), Math.round(h)];
  mirror.g ??= surface(W, H).getContext('2d')!;
  const { canvas } = mirror.g;
  if (canvas.width !== W || canvas.height !== H) {
    Object.assign(canvas, { width: W, height: H });
    mirror.pronto = false;
  }
  if (mirror.pronto && mirror.n++ % mirror.cada !== 0) return canvas;
  const before = { ...cam };
  try {
    withState(mirror.g, () => paintBehind(mirror, W, H));
    mirror.pronto = true;
    mirror.drawn += 1;
  } catch (error) {
    console.warn('retrovisor', error);
  } finally {
    // What went off behind the car is felt in front, too.
    const { tremor, clarao } = cam;
    Object.assign(cam, before, { tremor: Math.max(tremor, before.tremor), clarao: Math.max(clarao, before.clarao) });
  }
  return mirror.pronto ? canvas : null;
}

function paintBehind({ g, meio, cyF }: MirrorSurface, W: number, H: number): void {
  const { R, race, heroi } = cam;
  if (!g || !R || !race || !heroi) throw new Error('nothing behind');
  cam.yaw += Math.PI;
  cam.y += RAISED;
  look(cam.yaw, TILT);
  frame(W, H, W / 2 / Math.tan((meio * Math.PI) / 180), cyF);
  Object.assign(cam, { g, W, H, M: g.getTransform(), Mid: true, espelho: true, tremor: 0, fino: cam.fino * SMALL });
  const { cena } = R;
  desenhaCeu(g, W, H, cena);
  paintGround(g);
  paintMarkings(g);
  pneusChao(g, R);
  blastsOnRoad(g, R);
  skyline(g);
  muroPerimetro(g);
  inRealSize(cena, () => desenhaObjetos(g, race, heroi, MODE, R));
  if (cena?.clima.tom) {
    g.fillStyle = `rgba(${cena.clima.tom.join()})`;
    g.fillRect(0, 0, W, H);
  }
}
