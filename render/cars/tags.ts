// What floats over a car: whose it is, how it fares, and its place on the leaderboard.

import { baked } from '../baked.ts';
import { rgba } from '../colors.ts';
import { lightOf, stamp } from '../effects/light.ts';
import { arteImg } from '../items/icons.ts';
import { textSize } from '../effects/texts.ts';
import { disc, poly, roundRect, strokeLine } from '../shapes.ts';
import { withState, type Context, type Point, type View } from '../view.ts';
import type { DrawnCar } from './car-view.ts';
import { nameLabel } from './name.ts';

/** Crown and glow of the first three. */
const CROWNS: Record<number, { art: string; color: string; width: number } | undefined> = {
  1: { art: 'crown', color: '#FFD25A', width: 2.7 },
  2: { art: 'crown2', color: '#DCE6F4', width: 2.35 },
  3: { art: 'crown3', color: '#E8955A', width: 2.35 },
};
/** Half the side of the picture of a crown's rays. */
const RAYS = 96;
/** Pixels of the page from which a frame has names: on a phone they would hide the cars beside them. */
const NAMED = 500;

export function drawCarTags(view: View, g: Context, car: DrawnCar, isHero: boolean): void {
  // The height is a constant and `car.y` doesn't enter, so a jump doesn't lift the tags. The hero
  // has a chevron in place of bars; a wiped car loses its bars but keeps its crown.
  const head = view.toScreen(car.x, 3.4, car.z);
  if (car.coroa) drawCoroa(view, g, car, head);
  if (isHero) drawChevron(view, g, car, head);
  else if (!(car.wiped > 0)) drawTag(view, g, car, head);
}

function drawChevron(view: View, g: Context, car: DrawnCar, head: Point): void {
  const { ppm } = view;
  const { x } = head;
  const y = head.y - 1.5 * ppm + 0.1 * ppm * Math.sin(5 * view.time);
  const color = car.look?.neon ?? car.color;
  g.fillStyle = rgba(color, 0.9);
  const top = y - 0.06 * ppm;
  poly(g, [{ x, y: y + 0.34 * ppm }, { x: x - 0.24 * ppm, y: top }, { x: x + 0.24 * ppm, y: top }]);
  g.strokeStyle = 'rgba(0,0,0,0.5)';
  g.lineWidth = 1;
  g.stroke();
  disc(view.gg, x, y, 0.3 * ppm, rgba(color, 0.22));
}

function drawTag(view: View, g: Context, car: DrawnCar, head: Point): void {
  const { ppm } = view;
  const health = car.hp / car.hpMax;
  // A car without armour has a maximum of 0: it gets an empty bar instead of a division by zero.
  const armor = car.armorMax ? car.armor / car.armorMax : 0;
  const w = 2.4 * ppm;
  const h = Math.max(2.5, 0.19 * ppm);
  const x = head.x - w / 2;
  const y = head.y - 0.8 * ppm;
  const bar = (left: number, top: number, width: number, height: number, color: string): void => {
    // The radius is capped at half of either side, so that a nearly empty bar still has valid
    // corners: 3 pixels wide, it gets at most 1.5.
    roundRect(g, left, top, width, height, Math.min(h, width / 2, height / 2));
    g.fillStyle = color;
    g.fill();
  };
  // The backing runs from y - h - 2 to y + h + 2. Armour ends at y - 1 and health begins at y,
  // which leaves a dark line of one pixel between them.
  bar(x - 1, y - h - 2, w + 2, 2 * h + 4, 'rgba(6,6,12,0.72)');
  bar(x, y - h - 1, Math.max(0, w * armor), h, '#28E9FF');
  // A car starts with more health than it can be healed to.
  bar(x, y, Math.max(0, w * Math.min(1, health)), h, health > 0.5 ? '#39FF88' : health > 0.22 ? '#FFC53D' : '#FF3B4E');
  // `NAMED` counts page pixels, hence the factor: with a `dot` of 2 the view must be more than
  // 1000 high.
  if (view.H > NAMED * view.dot) {
    const name = nameLabel(g, car, textSize(view));
    g.drawImage(name.label, head.x - name.w / 2, y - h - 2 - name.h, name.w, name.h);
  }
  const photo = car.fotoImg;
  // `complete` is also true of a picture that failed to load; only a natural width above 0 shows
  // that there is something to draw.
  if (photo?.complete && photo.naturalWidth > 0) drawPhoto(view, g, car, photo, x, y - h / 2);
}

function drawPhoto(view: View, g: Context, car: DrawnCar, photo: HTMLImageElement, left: number, y: number): void {
  const { ppm } = view;
  const r = Math.max(7, 0.42 * ppm);
  const x = left - r - 0.15 * ppm;
  disc(g, x, y, r, 'rgba(6,6,12,0.8)');
  withState(g, () => {
    // Clips to the circle that `disc` has just left as the current path, so it must follow
    // directly. The clip ends with `withState`, and the rim below is stroked at its full width.
    g.clip();
    g.drawImage(photo, x - r, y - r, 2 * r, 2 * r);
  });
  g.beginPath();
  g.arc(x, y, r, 0, 2 * Math.PI);
  g.strokeStyle = car.look?.neon ?? '#fff';
  g.lineWidth = Math.max(1, 0.06 * ppm);
  g.stroke();
}

function drawCoroa(view: View, g: Context, car: DrawnCar, head: Point): void {
  // Fractions are cut off, so 2.7 counts as 2. A place without an entry, or a crown whose picture
  // isn't there, draws nothing.
  const place = CROWNS[Math.trunc(car.coroa ?? 0)];
  const crown = place && arteImg(place.art);
  if (!crown) return;
  const { ppm, time } = view;
  // Drawn once, between 1 and 10, and kept on the car. Bobbing, pulse, spin and glint all use it,
  // so that crowns don't move in unison, and a new number in each frame would make them jump.
  const phase = (car._coroaSem ??= 1 + 9 * Math.random());
  const w = Math.max(34, place.width * ppm);
  const h = (w * crown.naturalHeight) / crown.naturalWidth;
  const { x } = head;
  const y = head.y - 2 * ppm - h / 2 + 0.1 * ppm * Math.sin(2.4 * time + phase);
  const pulse = 0.8 + 0.2 * Math.sin(3.3 * time + phase);
  const r = 0.95 * w;
  withState(g, () => {
    g.globalCompositeOperation = 'lighter';
    // The halo takes screen coordinates and must come before the origin moves to the crown's
    // middle; the rays turn about that new origin.
    stamp(g, halo(place.color), x - r, y - r, 2 * r, 2 * r, pulse);
    g.translate(x, y);
    g.rotate(0.35 * time + phase);
    stamp(g, rays(place.color), -r, -r, 2 * r, 2 * r, 0.1 * pulse);
  });
  g.drawImage(crown, x - w / 2, y - h / 2, w, h);
  // Position within a cycle, from 0 to 1. The glint shows in the first fifth only: its strength
  // climbs from 0 to 1 at 0.1 and is back near 0 at 0.2, so it neither pops in nor out.
  const glint = (0.38 * time + 0.17 * phase) % 1;
  if (glint < 0.2) drawGlint(g, x + 0.2 * w, y - 0.36 * h, w, Math.sin((glint / 0.2) * Math.PI), ppm);
}

function halo(color: string): CanvasImageSource {
  return lightOf(`crown ${color}`, [
    [0, rgba(color, 0.42)],
    [0.45, rgba(color, 0.16)],
    [1, rgba(color, 0)],
  ]);
}

/** Eight thin triangles from the middle outwards; they reach 0.95 crown widths. */
function rays(color: string): CanvasImageSource {
  return baked(`rays ${color}`, 2 * RAYS, 2 * RAYS, (g) => {
    // The picture's 96 pixels from middle to edge are stamped over 0.95 crown widths. Half a ray's
    // outer end is thus about 7.07 pixels here and 0.07 crown widths on the screen.
    const half = (RAYS * 0.07) / 0.95;
    g.globalCompositeOperation = 'lighter';
    g.fillStyle = color;
    g.translate(RAYS, RAYS);
    for (let i = 0; i < 8; i++) {
      // The turns add up: eight of 45 degrees make the full circle.
      g.rotate(Math.PI / 4);
      poly(g, [{ x: 0, y: 0 }, { x: -half, y: -RAYS }, { x: half, y: -RAYS }]);
    }
  });
}

function drawGlint(g: Context, x: number, y: number, w: number, strength: number, ppm: number): void {
  // Strength sets both length and opacity: at 1 each arm reaches 0.3 crown widths, at 0.5 half as
  // far and half as bright.
  const arm = 0.3 * w * strength;
  const style = rgba('#FFFFFF', 0.95 * strength);
  const width = Math.max(1.2, 0.07 * ppm);
  withState(g, () => {
    g.globalCompositeOperation = 'lighter';
    g.lineCap = 'round';
    strokeLine(g, { x: x - arm, y }, { x: x + arm, y }, style, width);
    strokeLine(g, { x, y: y - arm }, { x, y: y + arm }, style, width);
  });
}
