/*
 * Runs the painters on drawing contexts that record what is painted, and checks which pictures,
 * shapes and colors come out, where, and in what order. For questions of depth, painters fill a
 * list of items, the list is sorted by depth, and the order of painting tells what covers what.
 * The camera is one object shared by the tests and the painters, so it is set anew before each
 * test. Some painters also remember earlier calls, as for flashes, marks on the road and kept
 * pictures, so the order of calls within a test matters.
 */
import { readFileSync } from 'node:fs';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { SPRITES } from '../render/cars/art.ts';
import { baiaEstado } from '../render/cars/bay.ts';
import type { DrawnCar } from '../render/cars/car-view.ts';
import { Kind as DrawKind } from '../render/draw-item.ts';
import { mayFlash } from '../render/effects/flashes.ts';
import { assetUrl, imageSettled } from '../render/images.ts';
import type { Scenery } from '../render/scenery.ts';
import type { GroundPoint, View } from '../render/view.ts';
import { listFrame, type CityView } from '../render/views/classic/frame-list.ts';
import { aparelhoFT } from '../render/views/cockpit/dials/console-unit.ts';
import { displayed } from '../render/views/cockpit/dials/lettering.ts';
import { baiasCabine } from '../render/views/cockpit/missile.ts';
import type { GaugeReadings } from '../render/views/cockpit/state.ts';
import type { WheelScreenData } from '../render/views/cockpit/wheel-data.ts';
import { VOL3, volante } from '../render/views/cockpit/wheel.ts';
import { blocos } from '../render/views/eye/beside-road/blocks.ts';
import { frontFor } from '../render/views/eye/beside-road/facade.ts';
import { porticoLista } from '../render/views/eye/beside-road/gantry.ts';
import { pecas2d } from '../render/views/eye/beside-road/pieces.ts';
import { ordemPredios } from '../render/views/eye/beside-road/reorder.ts';
import { arquibancadas } from '../render/views/eye/beside-road/stands.ts';
import { muros } from '../render/views/eye/beside-road/walls.ts';
import { cam, frame, horizonRow, look, paraCamera, tela, type EyeView } from '../render/views/eye/camera.ts';
import { Kind, type ViewItem } from '../render/views/eye/items.ts';
import { carro } from '../render/views/eye/on-road/car.ts';
import { fireOf } from '../render/views/eye/on-road/fire.ts';
import { drawKept } from '../render/views/eye/on-road/kept.ts';
import { vistasMissil } from '../render/views/eye/on-road/missile.ts';
import { luzesCarros } from '../render/views/eye/road/headlights.ts';
import { marcasChao, scorch } from '../render/views/eye/road/marks.ts';
import { caixaMundo, muroPerimetro } from '../render/views/eye/sky/perimeter.ts';
import { skyline, skylineOf } from '../render/views/eye/sky/skyline.ts';
import { heightOf } from '../render/views/eye/warp.ts';
import { monta, type Area } from '../render/views/eye/world.ts';
import { arte } from '../render/views/interior/art.ts';
import { desenhaPortico } from '../scenery/gantry.ts';
import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { colorAt, colorsOf, drawingContext, fileOf, pageWithoutPixels } from './drawings.ts';
import { carAt, ovalTrack } from './sim-fixture.ts';

beforeAll(pageWithoutPixels);
// Tests move the camera, turn it into the view from above or give it a hero, and the object
// outlives them. Without this reset a later test would start from what the last one left.
beforeEach(() => {
  Object.assign(cam, { x: 0, y: 2, z: 0, W: 1280, H: 720, tempo: 0, above: false, espelho: false, Mid: true, dedos: undefined, R: null, heroi: null });
  look(0, 0);
  frame(1280, 720, 600, 0.5);
});

test('cars are seen from behind by drivers, however near; from above they change between two sets of pictures late, and keep to the one in between', () => {
  const atlas = JSON.parse(readFileSync('public/assets/cars/atlas.json', 'utf8')) as NonNullable<typeof SPRITES.atlas>;
  for (const key of ['muzzo', 'muzzo_b']) {
    // Images with the sizes from the atlas and no pixels. A frame that is empty in the atlas stays
    // empty, so that the numbering of the frames holds.
    SPRITES.img[key] = atlas[key]!.frames.map((one) => one && { key, naturalWidth: one.w, naturalHeight: one.h, _ok: true, _whole: { name: key, width: one.w, height: one.h } as never });
  }
  SPRITES.atlas = atlas;
  const car = carAt(ovalTrack(), 20) as DrawnCar;
  const shown = (height: number): string => {
    const { g, drawn } = drawingContext();
    // The camera stands at x 0, z 0, so its distance over the ground times the tangent gives the
    // height from which the car is seen at this angle. At 20 m and 0.2 rad that would be about
    // 4.05 m.
    cam.y = Math.hypot(car.x, car.z) * Math.tan(height);
    carro(g, car, paraCamera(car.x, 0, car.z), {} as View);
    return drawn.pictures.map(({ source }) => fileOf(source)).find((name) => name.startsWith('muzzo'))!;
  };
  // From behind, even 0.9 rad must not bring the other set, though from above the change comes at
  // 0.21.
  expect([0.01, 0.2, 0.5, 0.9].map(shown)).toEqual(Array(4).fill('muzzo_b'));
  cam.above = true;
  // From 0.12 to 0.279 rad in steps of 0.001, wide enough to hold both places of change.
  const rising = Array.from({ length: 160 }, (_, i) => 0.12 + i / 1000);
  /** Where the pictures change, in thousandths of a radian. */
  const changes = (heights: readonly number[]): [number, string][] => {
    // The heights must be shown in their order, for the set chosen for a car depends on the one it
    // had before.
    const seen = heights.map(shown);
    return heights.flatMap((height, i) => (i > 0 && seen[i] !== seen[i - 1] ? [[Math.round(1000 * height), seen[i]!]] : []));
  };
  expect(changes(rising)).toEqual([[210, 'muzzo']]);
  // On the way up the set changes at 0.210, on the way down at 0.180. Between the two the car
  // keeps what it has, so a camera that sways about one height does not make the pictures flicker.
  expect(changes(rising.toReversed())).toEqual([[180, 'muzzo_b']]);
  // One that comes from outside takes the nearer set, and keeps to it.
  expect([0.1, 0.19, 0.205, 0.3, 0.2, 0.185].map(shown)).toEqual(['muzzo_b', 'muzzo_b', 'muzzo_b', 'muzzo', 'muzzo', 'muzzo']);
});

test('all that is on the road lies before the stand beside it, and a house behind the stand is hidden by it', () => {
  const stand = { F0: { x: 12, z: 10 }, Lv: { x: 0, z: 1 }, Dv: { x: 1, z: 0 }, comp: 100, prof: 14, h: 12 };
  // The house covers x 34 to 44 and z 50 to 60, farther from the road than the stand, which begins
  // at x 12.
  const house = { o: { p: [[34, 50], [44, 50], [44, 60], [34, 60]] }, cx: 39, cz: 55, r: 7, cor: '', turn: -200, paved: false, grown: false } as Area;
  const list: ViewItem[] = [];
  // Painting such an item returns its name, so the sorted list can be read by painting it.
  const add = (name: string, k: Kind, x: number, z: number): void => void list.push({ d: z, k, x, z, paint: () => name });
  const names = new Map<ViewItem['paint'], string>();
  arquibancadas(list, { arqs: [stand] } as unknown as Scenery, {} as View);
  blocos(list, [house], Kind.building);
  // The stand and the house have real painters, which return no name. They are known by their
  // paint function instead, and this relies on the stand being put into the list before the house.
  names.set(list[0]!.paint, 'stand').set(list[1]!.paint, 'house');
  add('gantry', Kind.gantry, 0, 90);
  add('fireball', Kind.explosion, 2, 70);
  add('car', Kind.car, 4, 40);
  // A stretch of wall behind the fire whose middle is nearer than it.
  const wall: ViewItem = { d: 60, k: Kind.wall, pts: [[-14, 30], [10, 90]], paint: () => {} };
  // By its own depth of 60 the wall would be painted after the fireball at 70, and so over it. The
  // order expected below has it before the fireball.
  list.push(wall);
  names.set(wall.paint, 'wall');
  // One beside the camera that ends before the fire.
  const beside: ViewItem = { d: 12, k: Kind.wall, pts: [[-9, -4], [-9, 60]], paint: () => {} };
  list.push(beside);
  names.set(beside.paint, 'wall beside the camera');
  add('tree behind the stand', Kind.piece, 30, 40);
  // The result is not a new list: what it settles is read from the items themselves, by sorting
  // them once more.
  ordemPredios(list);
  // Greater depth is painted first, so whatever comes later in this order covers what came
  // earlier.
  const order = list.toSorted((a, b) => b.d - a.d).map(({ paint }) => names.get(paint) ?? paint({} as never));
  expect(order.indexOf('house')).toBeLessThan(order.indexOf('stand'));
  // The tree is missing here on purpose: it must be painted before the stand, as the house is.
  expect(order.slice(order.indexOf('stand') + 1)).toEqual(['gantry', 'wall', 'fireball', 'car', 'wall beside the camera']);
});

test('above the car, a new hit bursts out of those before it, and none of them covers the car of the player, who has driven through', () => {
  Object.assign(cam, { above: true, heroi: { x: 0, z: 42 } });
  const order: string[] = [];
  // A fire can be painted a second time in part, with a share. More than 0.2 counts as covering
  // the car, less is noted as a tint and allowed.
  const item = (name: string, k: Kind, z: number): ViewItem => ({ d: z, k, x: 0, z, paint: () => order.push(name), part: (_, share) => order.push(share > 0.2 ? `much of ${name}` : 'a tint') });
  // By depth alone the car at 42 would come first, then the hit at 38, then the one at 34: the
  // reverse of what is expected.
  const list = [item('first hit', Kind.explosion, 34), item('second hit', Kind.explosion, 38), item('car', Kind.car, 42)];
  ordemPredios(list);
  for (const { paint } of list.toSorted((a, b) => b.d - a.d)) paint({} as never);
  expect(order.filter((name) => name !== 'a tint')).toEqual(['first hit', 'second hit', 'car']);
});

test('of two fires side by side, a car is behind the near one and before the far one, whichever burns first', () => {
  Object.assign(cam, { above: true, heroi: null });
  const over = (hits: readonly (readonly [name: string, z: number])[]): string[] => {
    const order: string[] = [];
    // Here the share is written down as it is, because a fire that covers the car must come back
    // whole.
    const item = (name: string, k: Kind, z: number): ViewItem => ({ d: z, k, x: 0, z, paint: () => order.push(name), part: (_, share) => order.push(`${name} again: ${share}`) });
    const list = [...hits.map(([name, z]) => item(name, Kind.explosion, z)), item('car', Kind.car, 42)];
    ordemPredios(list);
    for (const { paint } of list.toSorted((a, b) => b.d - a.d)) paint({} as never);
    // What is painted after the car is what covers it.
    return order.slice(order.indexOf('car') + 1);
  };
  const hits = [['near', 36], ['far', 46]] as const;
  // The far fire is the later hit, so both fires are painted before the car. The near one must
  // then be painted again over the car, with its full share of 1.
  expect(over(hits)).toEqual(['near again: 1']);
  // Now the near fire is the later hit. It can simply be painted after the car, and needs no
  // second time.
  expect(over(hits.toReversed())).toEqual(['near']);
});

test('in the classic view fire covers cars behind it, but never the car of the player', () => {
  const at = (x: number): GroundPoint => ({ x, z: 0 });
  const [behind, hero, before] = [at(-6), at(-1), at(5)];
  // The cars are listed in the reverse of the order expected, so a right order cannot come from
  // the list itself.
  const race = { pickups: [], ordnance: [], projectiles: [], cars: [before, hero, behind] } as unknown as Race;
  const order = (player: GroundPoint): unknown[] => {
    const view = { buildings: [], billboards: [], landmarks: [], particles: [], explosoes: [at(0)], cam: at(0), hero: player, heroDepth: player.x };
    // In this view the smaller depth is painted first, unlike in the views through the eye camera
    // above.
    const painted = listFrame(view as unknown as CityView, race).sort((a, b) => a.d - b.d).map(({ k, o }) => (k === DrawKind.explosion ? 'fire' : o));
    // A car's shade comes before the car.
    return painted.filter((thing, i) => painted.lastIndexOf(thing) === i);
  };
  // At x -1 the hero lies behind the fire at x 0 and would be covered by it, yet he is painted
  // after it.
  expect(order(hero)).toEqual([behind, 'fire', hero, before]);
  // With the player at x 90 the same car is like any other, and the fire at x 0 goes over it.
  expect(order(at(90))).toEqual([behind, hero, 'fire', before]);
});

test('however near and however many hits are, the road is seen and the frame flashes three times a second at most', () => {
  // The square of the fire, weighted by how clear it is, as a share of the screen. No fire to
  // paint counts as zero.
  const area = (metres: number): number => {
    const { side, clear } = fireOf({ x: 0, z: metres, t0: 0 }, 0.3) ?? { side: 0, clear: 0 };
    return (clear * side ** 2) / (cam.W * cam.H);
  };
  expect(Math.max(...[0.5, 1, 2, 3, 5, 8, 13, 21].map(area))).toBeLessThan(0.35);
  // Five seconds of frames at 60 a second, each asking once. Granted flashes are remembered, so
  // the moments must rise.
  const flashes = Array.from({ length: 300 }, (_, i) => 100 + i / 60).filter((now) => mayFlash(now));
  // A limit that refused everything would pass the check below, so some flashes have to be
  // granted.
  expect(flashes.length).toBeGreaterThan(10);
  // Compares each flash with the third one before it, flash 3 with flash 0 and so on. If those are
  // more than a second apart, no second holds four.
  for (const [i, at] of flashes.slice(3).entries()) expect(at - flashes[i]!).toBeGreaterThan(1);
});

test('a tree that cannot be painted is left out, and the view has its own camera back', () => {
  const R = { ppm: 1 } as View;
  const list: ViewItem[] = [];
  const arvore = (): never => {
    throw new Error('no leaves');
  };
  // The tree stands 60 m before the camera and its painter throws. The error must stay inside
  // paint, or the next line would end the test.
  pecas2d(list, { arvores: [{ x: 0, z: 60 }], bandeiras: [], gente: [], _fns: { arvore }, _amb: null } as unknown as Scenery, R);
  list[0]!.paint(drawingContext().g);
  expect(R).toEqual({ ppm: 1 });
});

test.each([[2, 0, 1], [5.2, 0, 2], [9, 0, 3], [19, 0, 4], [5.2, 1, 2], [30, 2, 5]])('a wall of %s m has front %s with %s floors', async (metres, kind, floors) => {
  // The size of a front comes from its picture, so that must have settled first. Files count from
  // 1, kinds from 0.
  await imageSettled(assetUrl(`visao/fachada_${1 + kind}.webp`));
  const whole = heightOf(frontFor(kind, 99)!);
  // How many floors the whole picture of each kind has. For 5.2 m and kind 0 the front is about
  // half as high as the whole, and half of 4 is 2 floors.
  const all = [4, 3, 5][kind]!;
  expect(Math.round((heightOf(frontFor(kind, metres)!) / whole) * all)).toBe(floors);
});

test('a car that looks the same in the next frames is copied, by whole pixels, and painted anew when it has changed', () => {
  const car = carAt(ovalTrack(), 20);
  const { g, drawn } = drawingContext();
  let painted = 0;
  // Pairs of a mark, which tells how the car looks, and its column on the screen.
  const frames = [[0, 100.2], [0.4, 103.4], [0.9, 106.4], [1.6, 109.9], [1.7, 112.9], [9, 120]] as const;
  const paints = frames.map(([size, x]) => {
    const before = painted;
    drawKept(g, car, { of: 'from behind', marks: [size] }, { x, y: 50 }, { left: x - 20, top: 40, right: x + 20, bottom: 50 }, () => (painted += 1));
    return painted - before;
  });
  // The first frame leaves no picture behind, so the second paints again. A mark of 0.9 is near
  // enough to the picture made at 0.4 to be copied, 1.6 is not; 1.7 is near enough to 1.6, and 9
  // is not.
  expect(paints).toEqual([1, 1, 0, 1, 0, 1]);
  // Five pictures for six frames, as the first is painted straight onto the screen. The left edges
  // are whole: 103.4 - 20 = 83.4 gives 83, and 109.9 - 20 = 89.9 gives 89.
  expect(drawn.pictures.map(({ x }) => x)).toEqual([83, 86, 89, 92, 100]);
});

test('the thirteenth explosion takes the mark of the first', () => {
  // Gives the places of the marks in metres from the middle. At 40 m a metre is 600 / 40 = 15
  // pixels wide, and the middle column is 640, so a mark centred on column 565 lies at -5.
  const marks = (at: number): number[] => {
    const { g, drawn } = drawingContext();
    marcasChao(g, at);
    // The wide soot of each, whose middle is its place.
    return [...new Set(drawn.pictures.filter((_, i) => i % 2 === 0).map(({ x, w }) => Math.round((x + w / 2 - 640) / 15)))];
  };
  for (let i = 0; i < 12; i++) scorch(i - 6, 40, 0);
  expect(marks(5).toSorted((a, b) => a - b)).toEqual([-6, -5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5]);
  scorch(6, 40, 0);
  // Twelve marks are kept. The new one at 6 has pushed out the oldest, at -6, and the others stay.
  expect(marks(5).toSorted((a, b) => a - b)).toEqual([-5, -4, -3, -2, -1, 0, 1, 2, 3, 4, 5, 6]);
  // Marks also end with time: made at 0, they are there at 5 s and gone at 17 s.
  expect(marks(17)).toEqual([]);
});

test.each<[string, Partial<Race>, string, number]>([
  ['3.1 s before the start', { state: 'countdown', countdown: 3.1 }, '255,43,43', 0],
  ['2.5 s before it', { state: 'countdown', countdown: 2.5 }, '255,43,43', 2],
  ['1.5 s before it', { state: 'countdown', countdown: 1.5 }, '255,43,43', 3],
  ['1.2 s before it', { state: 'countdown', countdown: 1.2 }, '255,194,26', 3],
  ['2 s after it', { state: 'racing', time: 2 }, '43,255,106', 3],
  ['3 s after it', { state: 'racing', time: 3 }, '43,255,106', 0],
])('lamps over the road %s', (_, race, light, lit) => {
  // A lit lamp shows twice: as a glow in the color of the light, and as a paler core in the panel.
  const core = { '255,43,43': '#FF9A9A', '255,194,26': '#FFF0A8', '43,255,106': '#B8FFD0' }[light];
  const portico = { a: { x: 9, z: 60 }, b: { x: -9, z: 60 } };
  const R = { W: 1280, H: 720, quality: 1 } as View;
  const cena = { portico, desenhaPortico: (g: never, now: Race) => desenhaPortico({ R, portico } as never, g, now) } as unknown as Scenery;
  const list: ViewItem[] = [];
  porticoLista(list, cena, race as Race, R);
  const { g, drawn } = drawingContext();
  list[0]!.paint(g);
  const colors = drawn.pictures.map(({ source }) => colorsOf(source));
  // The glow of a lit lamp is a picture of its own, whose first color is that of the light.
  expect(colors.filter(([first]) => first?.startsWith(`rgb(${light})`))).toHaveLength(lit);
  // The wall of lamps itself, 80 to a bar.
  const panel = colors.find((all) => all.length > 200)!;
  expect(panel.filter((color) => color === core)).toHaveLength(80 * lit);
});

test('a wheel whose picture has another shape keeps its buttons dark, for nobody knows where they are', async () => {
  await VOL3.settled();
  await expect.poll(() => arte('volante', 'muzzo')).toBeTruthy();
  const { im } = arte('volante', 'muzzo')!;
  // Gives the shared image another size and counts the glows of the three buttons, which are all
  // switched on in the data.
  const buttons = (width: number, height: number): number => {
    Object.assign(im, { naturalWidth: width, naturalHeight: height });
    const { g, drawn } = drawingContext();
    const data = { mina: true, trava: true, nitro: 1, kmh: 0, rpm: 0, t: width + height } as WheelScreenData;
    volante(g, 'muzzo', 1280, 720, 0, data);
    return drawn.pictures.filter(({ source }) => /^rgba\((190,70,255|255,40,40|40,255,90)/.test(colorsOf(source)[0] ?? '')).length;
  };
  // The shape that fits is 900 to 567, in any size. A height of 560 is 1.2 percent off and still
  // passes; 558 and 577 are 1.6 and 1.8 percent off and leave the buttons dark.
  expect([[900, 567], [1800, 1134], [900, 560], [900, 558], [900, 577]].map(([w, h]) => buttons(w!, h!))).toEqual([3, 3, 3, 0, 0]);
});

test('lights over the console come on with the revs, and flash blue at the limit', () => {
  const letters: Record<string, string> = { 'rgb(40,235,95)': 'g', 'rgb(255,205,40)': 'y', 'rgb(255,50,45)': 'r', 'rgb(70,120,255)': 'b' };
  const lights = (rpm: number, seconds = 0): string => {
    const { g, drawn } = drawingContext();
    cam.tempo = seconds;
    // In another size each time: else it waits for its next picture.
    const w = 400 + 1000 * rpm + 100 * seconds;
    aparelhoFT(g, 0, 0, w, w, { rpm, turbo: 0, oleo: 3, agua: 90, afr: 14, comb: 1, tps: 0, bat: 13, vel: 0, dist: 0, seg: 0, mc: '1' } as GaugeReadings, false);
    // The console is painted on a canvas of its own and then put on the screen as one picture, so
    // its lamps are found in the record of that canvas.
    const { height, drawn: unit } = drawn.pictures[0]!.source as { height: number; drawn: typeof drawn };
    // Those in the row at its top.
    return unit.fills.filter(({ shapes }) => Math.abs(shapes[0]![0]![1] - 0.115 * height) < 1).map(({ color }) => letters[color]).join('');
  };
  // The first of twelve lamps comes on at 0.4 and the last at 0.92. Just below either value one
  // lamp fewer is lit.
  expect([0.39, 0.4, 0.66, 0.91, 0.92].map((rpm) => lights(rpm))).toEqual(['', 'g', 'gggyyy', 'gggyyyyyrrb', 'gggyyyyyrrbb']);
  // Six times a second.
  expect([0.04, 0.12, 0.2, 0.29].map((t) => lights(0.94, t) === 'b'.repeat(12))).toEqual([false, true, false, true]);
});

test('displays take turns, also where frames are slow, and a new one is there at once', () => {
  const painted: string[] = [];
  const show = (now: number, ...ids: string[]): void => ids.forEach((id) => displayed(id, 40, 30, now, () => painted.push(id)));
  // Neither display has been seen before, so both are painted in the same frame.
  show(10, 'console', 'wheel');
  expect(painted).toEqual(['console', 'wheel']);
  // Frames 0.15 s apart, long enough for both displays to be due. Still one is painted in each,
  // and they alternate.
  for (let frame = 1; frame <= 6; frame++) show(10 + frame * 0.15, 'console', 'wheel');
  expect(painted.slice(2)).toEqual(['console', 'wheel', 'console', 'wheel', 'console', 'wheel']);
  // One that has gone keeps nobody waiting.
  for (let frame = 0; frame < 3; frame++) show(20 + frame * 0.15, 'wheel');
  expect(painted.slice(8)).toEqual(['wheel', 'wheel', 'wheel']);
});

test('headlights of other cars lie on the road as fans; right under the camera they would be panes', () => {
  const track = ovalTrack();
  // Sets up the world for this track, which the painters below work from; it has to come first.
  monta(track);
  const [hero, other] = [carAt(track, 20), carAt(track, 60)];
  // The camera hangs 2.1 m over the hero car itself, so its own lights start right underneath.
  Object.assign(cam, { x: hero.x, y: 2.1, z: hero.z });
  look(hero.yaw, 0.05);
  const fans = (...cars: Vehicle[]): number => {
    const { g, drawn } = drawingContext();
    luzesCarros(g, { cars } as Race, 1);
    return drawn.fills.reduce((sum, { shapes }) => sum + shapes.length, 0);
  };
  expect(fans(other)).toBeGreaterThan(20);
  expect(fans(hero)).toBe(0);
});

test('the missile before the windscreen stays in its column however the camera lags behind the car', async () => {
  const car = carAt(ovalTrack(), 20) as DrawnCar;
  car.ammo = 3;
  // The bay is brought to 2 s in small steps, as frames would do it, and the clock of the view is
  // then set to the same time.
  for (let t = 0; t < 2; t += 0.05) baiaEstado(car, t);
  cam.R = { time: 2 } as EyeView;
  await expect.poll(vistasMissil).toBeTruthy();
  const columns = [-0.3, 0, 0.3].flatMap((yaw) => {
    const { g, drawn } = drawingContext();
    look(yaw, 0.05);
    // The side moves by as much as the view turns, so seen from the camera it stays at -0.75 and
    // the column may not change.
    cam.ladoAtual = -0.75 + yaw;
    baiasCabine(g, car);
    return drawn.pictures.filter(({ source }) => fileOf(source) === 'missil_v4').map(({ x, w }) => Math.round(x + w / 2));
  });
  expect(columns).toEqual([666, 666, 666]);
});

test('stripes of the wall stay where they are on the lap, from near and from far', () => {
  const track = ovalTrack();
  monta(track);
  // Collects each wrong stripe with its distance, so that a failure names the places.
  const wrong = [300, 210, 120, 60, 30].flatMap((away) => {
    const from = track.pointAt(400 - away, 0);
    Object.assign(cam, { x: from.x, z: from.z });
    const list: ViewItem[] = [];
    muros(list, []);
    const { g, drawn } = drawingContext();
    for (const { paint } of list.toSorted((a, b) => b.d - a.d)) paint(g);
    return [133, 134, 135, 136, 137, 138].filter((block) => {
      // The middle of a stripe 3 m long: block 133 lies at 400.5 m on the lap. Even blocks are
      // red, odd ones white.
      const { x, z } = track.pointAt(3 * block + 1.5, -track.halfWidth);
      const [px, py] = tela(paraCamera(x, 0.95, z));
      return colorAt(drawn, px, py) !== (block % 2 === 0 ? '#d0262e' : '#f1f2f4');
    }).map((block) => [away, block]);
  });
  expect(wrong).toEqual([]);
});

test('around the land stands a high wall, in haze far off, and the land behind it turns with the view', async () => {
  const track = ovalTrack();
  await imageSettled(assetUrl(`${skylineOf(track.def.id)}.webp`));
  monta(track);
  const { x0, x1, z1 } = caixaMundo({ arqs: [] } as unknown as Scenery);
  // The wall is cut into equal panels of 12 m at most, so their real width depends on its length.
  const panel = (x1 - x0) / Math.ceil((x1 - x0) / 12);
  // 11.5 panels from the corner is the middle of a panel, so no joint lies straight ahead, where
  // the colors are read.
  Object.assign(cam, { x: x1 - 11.5 * panel, y: 3, z: z1 - 70, yaw: 0 });
  const { g, drawn } = drawingContext();
  muroPerimetro(g);
  // Heights on the wall in metres, each with the color expected there. Haze may lighten a channel
  // by less than 12.
  for (const [y, ...color] of [[0.5, 78, 80, 86], [5, 150, 154, 160], [9, 32, 36, 44], [10, 138, 142, 148], [11.6, 92, 95, 101]] as const) {
    const seen = colorAt(drawn, ...tela(paraCamera(cam.x, y, z1)))!.match(/\d+/g)!.map(Number);
    // Its ends are farther off.
    expect(Math.max(...color.map((channel, i) => seen[i]! - channel)), `${y} m`).toBeLessThan(12);
  }

  // The same land seen straight ahead and 0.1 rad to the side. With a focal length of 600 it has
  // to move by about 60 pixels.
  const land = [0, 0.1].map((yaw) => {
    const { g, drawn } = drawingContext();
    Object.assign(cam, { yaw });
    skyline(g);
    return drawn.pictures[0]!;
  });
  // As many pixels as the ground straight ahead, and none of them below the horizon, where the road is.
  expect(land[0]!.x - land[1]!.x).toBeCloseTo(cam.F / 10, -1);
  expect(Math.round(land[0]!.y + land[0]!.h - horizonRow())).toBeLessThanOrEqual(2);
});
