// Street furniture of a city: twenty kinds of things beside the road.

import { rgba } from '../../../colors.ts';
import { lerpP, neonLine } from '../../../shapes.ts';
import type { Context, Point, View } from '../../../view.ts';
import type { CityLandmark } from './plan.ts';
import { Site } from './site.ts';

const { abs, cos, floor, PI, sin } = Math;
const TAU = 2 * PI;

/**
 * Draws nothing when the kind has no painter. The own-property test keeps a kind such as
 * "toString" from reaching a function that KINDS inherits from Object.prototype.
 */
export function drawLandmark(view: View, g: Context, landmark: CityLandmark): void {
  if (Object.hasOwn(KINDS, landmark.kind)) KINDS[landmark.kind]!(new Site(view, g, landmark));
}

/**
 * A painter works from back to front, as later strokes cover earlier ones. Heights are metres
 * above the ground, mostly times `sc`, and light goes to `view.gg` through the glow methods.
 * Movement is worked out from `time` and `seed` alone, so no state is carried between frames and
 * two things of one kind fall out of step.
 */
const KINDS: Record<string, (s: Site) => void> = {
  palm(s) {
    const { g, P, sc } = s;
    const root = s.at(0);
    const crown = s.at(11 * sc);
    const bend = lerpP(root, crown, 0.5);
    // A quadratic curve goes only half way towards its control point, so the half metre given here
    // bows the trunk by a quarter of a metre.
    curve(g, root, { x: bend.x + s.side * 0.5 * P, y: bend.y }, crown, '#2A2430', Math.max(2, 0.16 * P));
    for (let f = 0; f < 7; f++) {
      const a = (TAU * f) / 7 + 3 * s.seed;
      // The tips lie on a circle in the ground plane, 3.4 * sc metres from the trunk, and hang 1.4
      // to 2.6 metres below the crown.
      const tip = s.at(11 * sc - 1.4 - 1.2 * abs(sin(a)), 3.4 * sc * cos(a), 3.4 * sc * sin(a));
      // Screen y grows downwards: the control point is half a metre above the crown, so a frond
      // first rises and then droops.
      const over = { x: (crown.x + tip.x) / 2, y: crown.y - 0.5 * P };
      curve(g, crown, over, tip, f % 2 === 0 ? '#264A36' : '#1E3A2C', Math.max(2, 0.13 * P));
    }
  },

  pylon(s) {
    const { g, P, sc } = s;
    const color = s.either(s.neon, s.neon2);
    const top = s.pole(13 * sc, '#23202C', 0.16, 2);
    const w = 0.9 * sc * P;
    const h = 1.5 * sc * P;
    // The top of the pole is the middle of the lower edge. Fill, outline, tint and glow share this
    // one box and so stay aligned.
    const box = [top.x - w / 2, top.y - h, w, h] as const;
    g.fillStyle = 'rgba(7,6,13,0.92)';
    g.fillRect(...box);
    g.strokeStyle = rgba(color, 0.95);
    g.lineWidth = Math.max(1.4, 0.08 * P);
    g.strokeRect(...box);
    g.fillStyle = rgba(color, 0.22);
    g.fillRect(...box);
    s.view.gg.strokeStyle = rgba(color, 0.6);
    s.view.gg.lineWidth = Math.max(2, 0.22 * P);
    s.view.gg.strokeRect(...box);
  },

  trafficlight(s) {
    const { g, P, sc, side } = s;
    const top = s.pole(8 * sc, '#1E1C26', 0.14, 2);
    s.line(top, s.at(8 * sc, -side * 3.2 * sc), '#1E1C26', 0.14, 2);
    const head = s.at(8 * sc - 1.1, -side * 3 * sc);
    g.fillStyle = '#0C0B12';
    g.fillRect(head.x - 0.16 * P, head.y - 0.62 * P, 0.32 * P, 1.24 * P);
    // One lamp stays lit for 2.5 units of time, in the order red, amber, green. With seed 0.5 the
    // sum starts at 1.5, which is amber, and passes 2 at time 1.25, which is green.
    const lit = floor(0.4 * s.time + 3 * s.seed) % 3;
    ['#FF3B4E', '#FFC53D', '#39FF88'].forEach((color, i) => {
      const lamp = { x: head.x, y: head.y + (i - 1) * 0.38 * P };
      s.dot(lamp, i === lit ? color : rgba(color, 0.16), 0.11);
      if (i === lit) s.glowDot(lamp, color, 0.6, 0.5);
    });
  },

  steam(s) {
    const { sc, seed } = s;
    for (let i = 0; i < 4; i++) {
      // The four puffs are a quarter of a cycle apart. At time 1 with seed 0.5 the first has p =
      // 0.7: it is 4.9 * sc metres up with an opacity of 0.06. Opacity reaches zero as p nears 1,
      // which hides the jump back to the ground.
      const p = (0.7 * s.time + 4 * seed + 0.25 * i) % 1;
      const puff = s.at(7 * sc * p, 0.8 * sin(4 * p + 6 * seed));
      s.oval(puff, (0.35 + 1.1 * p) * sc, (0.25 + 0.8 * p) * sc, `rgba(210,214,230,${0.2 * (1 - p)})`);
    }
    s.oval(s.at(0), 0.4, 0.18, 'rgba(90,94,110,0.5)');
  },

  kiosk(s) {
    const h = 3.4 * s.sc;
    const half = 2.3 * s.sc;
    const color = s.either('#FFC53D', s.neon);
    face(s, half, h, '#171422');
    const strip = across(s, 0.62 * h, 0.7 * half);
    s.line(...strip, rgba(color, 0.9), 0.2, 2);
    s.line(...across(s, h + 0.5, 1.3 * half), '#3A2030', 0.16, 2);
    s.glowLine(...strip, rgba(color, 0.55), 0.4, 3);
  },

  scaffold(s) {
    const half = 3 * s.sc;
    const h = 10 * s.sc;
    for (const x of [-half, 0, half]) s.line(s.at(0, x), s.at(h, x), '#5C4F3A', 0.15, 2.4);
    for (const part of [0.25, 0.5, 0.75, 1]) s.line(...across(s, part * h, half), '#5C4F3A', 0.15, 2.4);
    s.line(s.at(0, -half), s.at(h, half), 'rgba(120,104,76,0.8)', 0.11, 2);
    // The netting comes last so that it tints the poles and boards behind it.
    face(s, half, h, 'rgba(40,92,66,0.16)');
  },

  parasol(s) {
    const top = s.pole(4.2 * s.sc, '#C8B79A', 0.09, 1.6);
    const r = 1.5 * s.sc * s.P;
    const rim = (k: number): Point => ({
      x: top.x + r * cos((TAU * k) / 6),
      y: top.y + 0.42 * r * sin((TAU * k) / 6) + 0.3 * s.P,
    });
    // Rim point 6 falls on point 0 after a full turn, so the sixth wedge closes the canopy.
    for (let k = 0; k < 6; k++) s.shape([top, rim(k), rim(k + 1)], k % 2 === 0 ? s.either('#FF7A8A', '#4FD3E8') : '#F2E4CE');
  },

  laser(s) {
    const color = s.either('#FF2BD1', '#28E9FF');
    const emitter = s.at(9 * s.sc);
    const swing = sin(0.8 * s.time + 6 * s.seed);
    for (let b = -2; b <= 2; b++) {
      // The five beams fan out from 0 to 12 * sc metres on the landmark's side, before a common
      // swing of up to 7 metres either way.
      const end = s.at(0, s.side * (6 + 3 * b) * s.sc + 7 * swing, 2.5 * b);
      s.line(emitter, end, rgba(color, 0.16), 0.09, 1.4);
      s.glowLine(emitter, end, rgba(color, 0.3), 0.18, 2);
    }
    s.dot(emitter, rgba(color, 0.9), 0.16);
  },

  banner(s) {
    const { sc, seed, side } = s;
    const color = seed < 0.33 ? '#FF3B4E' : seed < 0.66 ? s.neon : s.neon2;
    s.pole(10 * sc, '#1C1924', 0.1, 1.6);
    const cloth = [s.at(10 * sc - 0.6, side * 0.4), s.at(4.6 * sc, side * 0.4)] as const;
    s.line(...cloth, rgba(color, 0.85), 0.42 * sc, 3);
    s.line(...cloth, 'rgba(255,255,255,0.35)', 0.05, 1);
    s.glowLine(...cloth, rgba(color, 0.5), 0.7 * sc, 4);
  },

  barrier(s) {
    const half = 2.6 * s.sc;
    face(s, half, 1.3 * s.sc, '#2A2733');
    s.line(...across(s, 0.62 * 1.3 * s.sc, 0.86 * half), s.either('#E8E8F2', '#FF3B4E'), 0.16, 2);
  },

  flag(s) {
    const { g, sc, side } = s;
    s.pole(9 * sc, '#33303C', 0.08, 1.4);
    // Moves the control point between 1.9 and 3.3 times `sc` metres out. The cloth itself reaches
    // only about half as far.
    const wave = 0.7 * sin(2.2 * s.time + 6 * s.seed);
    const from = s.at(9 * sc - 0.3, side * 0.3);
    const over = s.at(9 * sc - 1, side * (2.6 + wave) * sc);
    const to = s.at(9 * sc - 2.4, side * 0.4);
    g.fillStyle = rgba(s.either(s.neon, s.neon2), 0.85);
    g.beginPath();
    g.moveTo(from.x, from.y);
    g.quadraticCurveTo(over.x, over.y, to.x, to.y);
    g.closePath();
    g.fill();
  },

  lantern(s) {
    const color = s.either('#FF3B4E', '#FFC53D');
    s.pole(5.5 * s.sc, '#1A141C', 0.1, 1.6);
    for (let q = 0; q < 3; q++) {
      const r = 0.24 * s.sc * (1 - 0.12 * q);
      const at = s.at(5.5 * s.sc - 0.5 - 1.35 * q, s.side * (0.5 + 0.35 * q));
      s.oval(at, r, 1.35 * r, rgba(color, 0.95));
      // A width of 0 metres leaves the least width in force, so the band is one pixel at any zoom.
      s.line({ x: at.x - r * s.P, y: at.y }, { x: at.x + r * s.P, y: at.y }, 'rgba(20,14,20,0.8)', 0, 1);
      s.glowDot(at, color, 0.55, 2.4 * r);
    }
  },

  torii(s) {
    const half = 4.2 * s.sc;
    const h = 9 * s.sc;
    for (const x of [-half, half]) s.line(s.at(0, x), s.at(h, x), '#C1272D', 0.26, 3);
    const beam = across(s, h + 1.5, 1.35 * half);
    s.line(...beam, '#C1272D', 0.3, 3);
    s.line(...across(s, h - 1.6, 1.1 * half), '#C1272D', 0.18, 2);
    s.glowLine(...beam, 'rgba(255,60,70,0.45)', 0.5, 3);
  },

  lamp(s) {
    s.pole(8.5 * s.sc, '#20242E', 0.12, 2);
    const head = s.at(8.5 * s.sc + 0.6);
    s.oval(head, 0.2, 0.28, 'rgba(255,214,140,0.95)');
    s.halo(head, '#FFCE78', 0.55, 2.2);
  },

  watertank(s) {
    const half = 2.4 * s.sc;
    // The tank is 3 metres tall at any scale, and only the legs vary: at scale 0.82 they are 2.74
    // metres.
    const floorHeight = 7 * s.sc - 3;
    for (const x of [-0.7 * half, 0.7 * half]) s.line(s.at(0, x), s.at(floorHeight, x), '#3A3340', 0.09, 1.6);
    const top = s.at(7 * s.sc);
    s.trapezoid(s.at(floorHeight), 0.5 * half, top, 0.42 * half, '#4A4150');
    s.oval(top, 0.42 * half, 0.2 * half, '#5C5265');
  },

  antenna(s) {
    const h = 13 * s.sc;
    const top = s.pole(h, '#2C2836', 0.08, 1.4);
    for (const part of [0.2, 0.4, 0.6, 0.8]) s.line(...across(s, part * h, 1.1), '#2C2836', 0.08, 1.4);
    const on = (1.1 * s.time + 4 * s.seed) % 1 < 0.5;
    s.dot(top, on ? '#FF3B4E' : 'rgba(255,59,78,0.2)', 0.1, 1.5);
    if (on) s.glowDot(top, '#FF3B4E', 0.5, 0.8);
  },

  crane(s) {
    const { sc, side } = s;
    const h = 16 * sc;
    const top = s.pole(h, '#4A4030', 0.11, 2);
    const tip = s.at(h - 0.6, side * 9 * sc);
    s.line(top, tip, '#4A4030', 0.11, 2);
    // The jib is 9 * sc metres long, so 6.5 / 9 of the way along it lies straight above the
    // cable's lower end. Change both figures together or the cable slants.
    s.line(lerpP(top, tip, 6.5 / 9), s.at(h - 5.5, side * 6.5 * sc), '#4A4030', 0, 1);
    s.dot(top, '#FFC53D', 0.08, 1.4);
  },

  speaker(s) {
    // Stays between 0.6 and 1 and drives both the radius and the brightness of the cone.
    const pump = 0.6 + 0.4 * abs(sin(6 * s.time + 6 * s.seed));
    const foot = s.at(0);
    const top = s.at(4.6 * s.sc);
    s.trapezoid(foot, 0.55, top, 0.5, '#14121A');
    const cone = lerpP(foot, top, 0.5);
    s.dot(cone, rgba(s.neon, pump), 0.3 * pump);
    s.glowDot(cone, s.neon, 0.5 * pump, 1.1);
  },

  clock(s) {
    const { P, sc } = s;
    const half = 2.6 * sc;
    const top = s.at(22 * sc);
    s.trapezoid(s.at(0), half, top, 0.8 * half, '#2A2D38');
    const dial = s.at(22 * sc - 2.5);
    s.dot(dial, '#F2E4B8', 0.85 * sc);
    // The hands are fixed at three o'clock: the long one points up, the short one to the right.
    s.line(dial, { x: dial.x, y: dial.y - 0.6 * sc * P }, '#20232C', 0.07, 1.4);
    s.line(dial, { x: dial.x + 0.42 * sc * P, y: dial.y }, '#20232C', 0.07, 1.4);
    // A half-width of 0 at the upper end turns the trapezoid into a pointed roof.
    s.trapezoid(top, 0.8 * half, s.at(22 * sc + 4), 0, '#2A2D38');
    s.halo(dial, '#FFE8AA', 0.5, 3);
  },

  sign(s) {
    const { seed } = s;
    const color = seed < 0.34 ? s.neon : seed < 0.67 ? s.neon2 : '#FF3B4E';
    const foot = s.at(2.2);
    const top = s.at(9 * s.sc);
    s.line(foot, top, '#15131C', 0.3, 3);
    for (let i = 0; i < 4; i++) {
      // A tube dims for the first 12% of its cycle, and the offset of 0.3 keeps the four from
      // dimming together. A dim tube is drawn thinner, not left out.
      const on = (2 * s.time + 0.3 * i + 5 * seed) % 1 > 0.12;
      // A tube fills 72% of its quarter and leaves a gap above: the second runs from 0.25 to 0.43
      // of the height.
      neonLine(s.view, s.g, lerpP(foot, top, i / 4), lerpP(foot, top, (i + 0.72) / 4), color, (on ? 0.16 : 0.07) * s.P);
    }
  },
};

function curve(g: Context, from: Point, over: Point, to: Point, color: string, width: number): void {
  g.strokeStyle = color;
  g.lineWidth = width;
  g.beginPath();
  g.moveTo(from.x, from.y);
  g.quadraticCurveTo(over.x, over.y, to.x, to.y);
  g.stroke();
}

/** The two ends of a level line, `half` metres to either side. */
function across(s: Site, height: number, half: number): [Point, Point] {
  // The line follows the world's x axis, whatever way the road runs here.
  return [s.at(height, -half), s.at(height, half)];
}

function face(s: Site, half: number, height: number, color: string): void {
  const [a, b] = across(s, 0, half);
  // The upper corners are taken in reverse so that the outline runs round the face and does not
  // cross itself.
  const [d, c] = across(s, height, half);
  s.shape([a, b, c, d], color);
}
