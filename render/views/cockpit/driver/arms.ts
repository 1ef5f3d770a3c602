// The driver's arms: forearms that follow the wheel, and the right hand on its way to the gear knob.

import { lerp, smoothstep } from '../../../../maths/numbers.ts';
import { baked } from '../../../baked.ts';
import { withState, type Context } from '../../../view.ts';
import { cam } from '../../eye/camera.ts';
import { lit, type InsidePicture } from '../../interior/light.ts';
import { passoMao, suave, type HandsFrame } from './hands.ts';
import { imMao, imPil, PIL, type Piece } from './sprites.ts';

type Pair = readonly [x: number, y: number];

/** Where the wheel is: its hub on the screen, its size, how far it is turned. */
export interface WheelPlace {
  cx: number;
  cy: number;
  vw: number;
  vh: number;
  /**
   * In radians; a positive turn is clockwise on the screen, because y grows downwards.
   */
  giro: number;
}

const RADIAN = Math.PI / 180;

/** A place of the wheel's picture on the screen, turned with it or not. */
function onWheel({ cx, cy, vw, vh, giro }: WheelPlace, [x, y]: Pair, turn = giro): Pair {
  // Measured from the hub, so 0.5, 0.5 stays put under any turn. With a wheel 200 wide, the place
  // 1, 0.5 lies 100 to the right of the hub, and after a quarter turn 100 below it.
  const [dx, dy] = [(x - 0.5) * vw, (y - 0.5) * vh];
  const [sin, cos] = [Math.sin(turn), Math.cos(turn)];
  return [cx + dx * cos - dy * sin, cy + dx * sin + dy * cos];
}

const away = (from: Pair, to: Pair): number => Math.hypot(to[0] - from[0], to[1] - from[1]);
/** Turns an upright limb towards a point. */
const towards = (from: Pair, to: Pair): number => -Math.atan2(to[0] - from[0], to[1] - from[1]);

/** Both forearms, under the wheel. `HT` is the height of the screen. */
export function antebracos(g: Context, key: string, wheel: WheelPlace, { D, foraD }: HandsFrame, HT: number): void {
  const { cx, vw, vh } = wheel;
  // The left arm stays opaque. The right one fades by `foraD`, the share by which its hand has let
  // go of the wheel.
  for (const [side, way, alpha] of [['ante-e', -1, 1], ['ante-d', 1, 1 - foraD]] as const) {
    const arm = D[side];
    const image = imMao(key, side);
    if (alpha <= 0.01 || !image) continue;
    const rest = onWheel(wheel, arm.pulso, 0);
    const wrist = onWheel(wheel, arm.pulso);
    const elbowRest = onWheel(wheel, arm.cotovelo, 0);
    // The elbow follows the wrist only in part: a wrist that moves 50 right and 20 down takes it
    // 30 right and 11 down.
    const elbow: Pair = [elbowRest[0] + 0.6 * (wrist[0] - rest[0]), elbowRest[1] + 0.55 * (wrist[1] - rest[1])];
    // The picture already shows the arm with its lean at rest, so only the difference is turned. A
    // straight wheel gives 0.
    const turn = towards(wrist, elbow) - towards(rest, elbowRest);
    // Stretches the forearm to the new distance, within limits that keep it from looking
    // distorted. The inner `Math.max` prevents a division by zero.
    const long = Math.min(1.3, Math.max(0.85, away(wrist, elbow) / Math.max(1, away(rest, elbowRest))));
    // Share of the way from wrist to elbow at which 0.9 of the stretched picture ends. The upper
    // arm starts there, under the part that `anteFundido` fades.
    const reach = ((arm.y + arm.h - arm.pulso[1]) * vh * long * 0.9) / (away(wrist, elbow) || 1);
    const end: Pair = [wrist[0] + (elbow[0] - wrist[0]) * reach, wrist[1] + (elbow[1] - wrist[1]) * reach];
    // Below the lower edge of the screen, so the arm's end stays out of sight.
    const shoulder: Pair = [cx + way * 0.62 * vw, HT + 0.9 * vh];
    const upper = away(end, shoulder);
    const picture = lit(image, arm.w * vw);
    const { width: w, height: h } = picture;
    withState(g, () => {
      g.globalAlpha *= alpha;
      if (upper > 4) {
        withState(g, () => {
          g.translate(...end);
          g.rotate(towards(end, shoulder));
          // The upper arm is the lower 45% of the same picture, stretched. It begins 0.25 `vh`
          // before the joint and ends 0.15 `vh` past the shoulder, and is drawn first so that the
          // forearm covers the joint.
          g.drawImage(picture, 0, 0.55 * h, w, 0.45 * h, (arm.x - arm.cotovelo[0]) * vw, -0.25 * vh, arm.w * vw, upper + 0.4 * vh);
        });
      }
      // With the wrist as origin, turning and stretching leave it on the wheel.
      g.translate(...wrist);
      g.rotate(turn);
      g.scale(1, long);
      g.drawImage(anteFundido(key, side, picture, w, h), (arm.x - arm.pulso[0]) * vw, (arm.y - arm.pulso[1]) * vh, arm.w * vw, arm.h * vh);
    });
  }
}

/** A forearm whose lower end fades, so that it melts into the sleeve. */
function anteFundido(key: string, side: string, picture: CanvasImageSource, w: number, h: number): CanvasImageSource {
  return baked(`${key} ${side}`, w, h, (g) => {
    g.drawImage(picture, 0, 0);
    // Erases by the opacity of the gradient. This needs a surface of its own: on the screen it
    // would also erase what lies behind the arm.
    g.globalCompositeOperation = 'destination-out';
    const fade = g.createLinearGradient(0, 0.86 * h, 0, h);
    fade.addColorStop(0, 'rgba(0,0,0,0)');
    fade.addColorStop(1, '#000');
    g.fillStyle = fade;
    g.fillRect(0, 0.86 * h, w, 0.14 * h);
  }, picture);
}

/** One arm: the hand `fw` pixels wide with its grip on G, turned by `rotMao`, the forearm from the wrist towards E. */
export function braco(g: Context, im: InsidePicture, J: Piece, G: Pair, rotMao: number, E: Pair, fw: number, sx: 1 | -1, alfa: number): void {
  if (alfa <= 0.01) return;
  // `fw` measures the hand alone: 80 pixels at an `lp` of 0.5 make a picture 160 wide.
  const sw = fw / J.lp;
  const picture = lit(im, sw);
  const { width: w, height: h } = picture;
  const sh = (sw * h) / w;
  const [mx, my] = [J.m![0] * sw, J.m![1] * sh];
  // The row, as a share of the height, that parts hand from forearm: 0.3 below the grip, but no
  // lower than 0.62. Both parts can then turn on their own.
  const cut = Math.min(0.62, J.m![1] + 0.3);
  const down = (cut - J.m![1]) * sh;
  const wrist: Pair = [G[0] - Math.sin(rotMao) * down, G[1] + Math.cos(rotMao) * down];
  // The forearm begins 6% of the picture above the cut, so that it reaches under the hand and no
  // gap opens when the wrist bends.
  const first = Math.floor(cut * h) - Math.round(0.06 * h);
  const rows = h - first;
  const overlap = ((cut * h - first) / h) * sh;
  const plain = (rows / h) * sh;
  const needed = away(wrist, E) + 0.15 * sw + overlap;
  // Never shortened, and stretched to 1.7 at most. If 200 pixels must reach 400, the forearm takes
  // 340 and the sleeve below fills the other 60.
  const long = Math.min(1.7, Math.max(1, needed / plain));
  const draw = (row: number, high: number, y: number, tall: number): void => g.drawImage(picture, 0, row, w, high, -mx, y, sw, tall);
  withState(g, () => {
    g.globalAlpha *= alfa;
    withState(g, () => {
      g.translate(...wrist);
      g.rotate(towards(wrist, E));
      g.scale(sx, 1);
      draw(first, rows, -overlap, plain * long);
      const end = plain * long - overlap;
      const sleeve = Math.max(3, Math.round(0.02 * h));
      // Repeats the last rows of the picture as far as needed, starting 2 pixels early to hide the
      // seam.
      if (needed > plain * long) draw(h - sleeve, sleeve, end - 2, needed - plain * long + 2);
    });
    g.translate(...G);
    g.rotate(rotMao);
    g.scale(sx, 1);
    // The hand comes last, over the forearm's overlap.
    draw(0, Math.floor(cut * h), -my, (Math.floor(cut * h) / h) * sh);
  });
}

/** The right hand between wheel and knob. */
export function maoNaManopla(g: Context, key: string, wheel: WheelPlace, { f }: HandsFrame): void {
  const knob = cam.bola;
  const pieces = PIL()?.[key];
  const image = imPil(key, 'cambio');
  if (f <= 0.02 || !knob || !pieces || !image) return;
  const { cx, cy, vw, giro } = wheel;
  const grip = onWheel(wheel, [0.93, 0.55]);
  // A straight way from wheel to knob, raised in an arc that is highest, 0.06 `vw`, halfway.
  const G: Pair = [lerp(grip[0], knob.x, f), lerp(grip[1], knob.y, f) - Math.sin(Math.PI * f) * 0.06 * vw];
  const elbow: Pair = [cx + 0.7 * vw + 0.5 * (G[0] - grip[0]), cy + vw];
  const onKnob = -pieces.cambio.a! * RADIAN;
  const held = giro + pieces.braco.a! * RADIAN;
  const fw = 0.2 * vw;
  const wide = lerp(fw, Math.max(0.8 * fw, 2.6 * knob.r), f);
  // Opaque from 0.12 of the way on, the same share in which `maosPrep` lets the glove on the wheel
  // go.
  braco(g, image, pieces.cambio, G, onKnob + (held - onKnob) * (1 - f) * 0.5, elbow, wide, 1, suave(0, 0.12, f));
}

/** Both arms from their own pictures, while those of the gloves on the wheel are missing. */
export function bracos(g: Context, key: string, wheel: WheelPlace): void {
  const pieces = PIL()?.[key];
  const hand = imPil(key, 'braco');
  const shifting = imPil(key, 'cambio');
  if (!pieces || !hand || !shifting) return;
  // `maosPrep` returns before this step when its pictures are missing, so the hand is moved on
  // here. It also creates the `cam.mao` that is read below.
  passoMao(key);
  const { cx, cy, vw, giro } = wheel;
  const fw = 0.16 * vw;
  const lean = pieces.braco.a! * RADIAN;
  // The subtracted terms are the grip's place on a straight wheel (0.921 - 0.5 and 0.44 - 0.5), so
  // there the elbow rests at 0.78 and 1.05 `vw` from the hub.
  const elbow = (way: 1 | -1, grip: Pair): Pair => [
    cx + way * 0.78 * vw + 0.6 * (grip[0] - cx - way * 0.421 * vw),
    cy + 1.05 * vw + 0.45 * (grip[1] - cy + 0.06 * wheel.vh),
  ];
  const left = onWheel(wheel, [0.079, 0.44]);
  braco(g, hand, pieces.braco, left, giro - lean, elbow(-1, left), fw, 1, 1);

  const right = onWheel(wheel, [0.921, 0.44]);
  const knob = cam.bola;
  const f = knob ? smoothstep(cam.mao!.f) : 0;
  const to = knob ?? { x: right[0], y: right[1], r: 0 };
  const G: Pair = [lerp(right[0], to.x, f), lerp(right[1], to.y, f) - Math.sin(Math.PI * f) * 0.06 * vw];
  const turn = lerp(giro + lean, -pieces.cambio.a! * RADIAN, f);
  const wide = lerp(fw, Math.max(0.8 * fw, 2.4 * to.r), f);
  // Both pictures share place, turn and width, and between 0.35 and 0.7 of the way the gripping
  // hand gives way to the shifting one.
  const there = suave(0.35, 0.7, f);
  braco(g, hand, pieces.braco, G, turn, elbow(1, right), wide, -1, 1 - there);
  braco(g, shifting, pieces.cambio, G, turn, elbow(1, right), wide, 1, there);
}
