// One frame as it is seen from the road, in its order.

import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { isCalm } from '../../../ui/page.ts';
import { drawsInSoftware } from '../../software.ts';
import { withState, withView, type Context } from '../../view.ts';
import { cabinCovers, cabine } from '../cockpit/cockpit.ts';
import { capo, hoodCovers } from '../hood/hood.ts';
import { forgetFiles, lightInside } from '../interior/light.ts';
import type { ViewMode } from '../modes.ts';
import { leaveOthers } from './around.ts';
import { inRealSize } from './beside-road/real-size.ts';
import { cam, horizonRow, posiciona, type EyeView } from './camera.ts';
import { NULO } from './no-surface.ts';
import { desenhaObjetos } from './objects.ts';
import { paintCarLamps } from './on-road/car-lamps.ts';
import { blastsOnRoad, fireOnCar } from './on-road/explosion.ts';
import { paintNames } from './on-road/names.ts';
import { fireAtNight } from './on-road/night-fire.ts';
import { paintGround } from './road/ground.ts';
import { lightRoadAhead, luzesCarros } from './road/headlights.ts';
import { marcasChao, pneusChao } from './road/marks.ts';
import { paintMarkings } from './road/paint.ts';
import { passingRoad } from './road/rush.ts';
import { paintWear } from './road/wear.ts';
import { caixaMundo, muroPerimetro, nevoa } from './sky/perimeter.ts';
import { desenhaCeu } from './sky/sky.ts';
import { skyline } from './sky/skyline.ts';
import { tempo } from './sky/weather.ts';
import { sway } from './sway.ts';
import { freeSheets } from './texels.ts';
import { monta, mundo } from './world.ts';

/** Pixels that a full shake moves the frame, across and down, and how much larger the frame is meanwhile to hide its edges. */
const SHAKE = { across: 9, down: 6, larger: 1.025, speed: 67 };
/** Radians that nobody sees, and how much larger a tilted world is to fill the frame. */
const LEVEL = 0.0008;
const WIDER = 1.03;
/** Pixels around the frame that a shake brings into it. */
const EDGE = 40;
/** Share of the distances at which fine things show on a slow machine. */
const SLOW = 0.55;
/** Shares of shake and flash that go in a second, as exponents. */
const CALM = 4.5;
const DIM = 9;

export function paintEye(R: EyeView, race: Race, hero: Vehicle, dt: number, m: ViewMode): void {
  const began = performance.now();
  freeSheets();
  if (race.state === 'racing') {
    leaveOthers(race, hero, m, R.cena);
    forgetFiles();
  }
  // The glow belongs to the view from above: painters that both use have none here.
  withView(R, { gg: NULO, ggG: NULO }, () => desenhar(R, race, hero, dt, m));
  const cost = performance.now() - began;
  cam.ms = 0.9 * cam.ms + 0.1 * cost;
  if (cam.log && cam.log.push(cost) > 4000) cam.log.shift();
}

function desenhar(R: EyeView, race: Race, hero: Vehicle, dt: number, m: ViewMode): void {
  const { ctx: g, W, H, cena, track } = R;
  if (!track) return;
  if (mundo?.track !== track) monta(track);
  sway(hero, dt, Boolean(m.painel || m.capo));
  posiciona(m, hero, dt, W, H);
  Object.assign(cam, { tempo: R.time, heroi: hero, g, W, H, R, race, dtQ: dt || 0.016, fino: R.quality > 0 && !drawsInSoftware() ? 1 : SLOW });

  lightInside(cena?.clima?.tom ?? null);
  leaning(g, () => {
    desenhaCeu(g, W, H, cena);
    if (cena?.clima?.raios) cena.paintBolt(g, horizonRow());
  });
  withState(g, () => {
    shake(g, W, H, dt);
    // What the car hides needs no paint.
    const covered = m.painel ? cabinCovers(W, H, hero) : m.capo ? hoodCovers(W, H, hero) : H;
    // Large pictures bring smaller copies of themselves.
    g.imageSmoothingQuality = 'low';
    withState(g, () => {
      if (covered < H) {
        g.beginPath();
        // Whole pixels: everything is drawn slower through an edge between two.
        g.rect(-EDGE, -EDGE, W + 2 * EDGE, Math.ceil(covered) + EDGE);
        g.clip();
      }
      leaning(g, () => paintWorld(R, race, hero, dt, m));
    });
    if (m.capo) capo(g, W, H, hero);
    if (m.painel) cabine(g, W, H, hero, race);
    if (!m.carro) fireOnCar(g, R);
  });
  if (cam.clarao > 0.01 && !isCalm()) {
    g.fillStyle = `rgba(255,226,180,${cam.clarao.toFixed(3)})`;
    g.fillRect(0, 0, W, H);
    cam.clarao *= Math.exp(-DIM * dt);
  } else cam.clarao = 0;
}

function paintWorld(R: EyeView, race: Race, hero: Vehicle, dt: number, m: ViewMode): void {
  const { ctx: g, W, H, cena } = R;
  const inside = m.carro ? null : hero;
  paintGround(g);
  paintWear(g);
  paintMarkings(g);
  marcasChao(g, R.time);
  pneusChao(g, R);
  if (!cena?.clima?.chuva) passingRoad(g, hero, dt);
  const light = cena?.clima?.noite ? 1 : cena?.clima?.nome === 'tempestade' ? 0.6 : 0;
  if (light > 0) {
    luzesCarros(g, race, light);
    // On the road alone, and so strong that the night over it leaves what is meant.
    lightRoadAhead(g, hero, light / (1 - (cena?.clima?.tom?.[3] ?? 0)));
  }
  blastsOnRoad(g, R);
  nevoa(g, W, H);
  if (cena && !mundo.caixa) caixaMundo(cena);
  skyline(g);
  muroPerimetro(g);
  // Moves the scenery on; what it lists is for the view from above.
  cena?.coletar([], race, hero, dt);
  inRealSize(cena, () => desenhaObjetos(g, race, hero, m, R));
  tempo(g, W, H, cena, dt);
  if (light > 0) {
    if (cena?.clima?.noite) fireAtNight(g, R, race.cars.filter((car) => car !== inside));
    paintCarLamps(g, race, inside, light, R.wet);
  }
  paintNames(g, race.cars, hero, inside, R.dot);
}

/** Tilts the horizon around its middle. The car stays as it is, and hides the corners. */
function leaning(g: Context, paint: () => void): void {
  const { M, Mid, cx, cy, roll } = cam;
  if (Math.abs(roll) < LEVEL) {
    paint();
    return;
  }
  withState(g, () => {
    g.translate(cx, cy);
    g.rotate(roll);
    g.scale(WIDER, WIDER);
    g.translate(-cx, -cy);
    Object.assign(cam, { M: g.getTransform(), Mid: false });
    paint();
  });
  Object.assign(cam, { M, Mid });
}

/** Moves the world, not the sky. Without a graphics card the camera and the car move by themselves: a larger frame would be drawn slowly. */
function shake(g: Context, W: number, H: number, dt: number): void {
  const { tremor, jolt } = cam;
  jolt.x = jolt.y = 0;
  if (tremor > 0.01 && !isCalm()) {
    const t = SHAKE.speed * cam.tempo;
    const { across, down, larger } = SHAKE;
    const [x, y] = [Math.sin(t) * tremor * across, Math.cos(1.3 * t) * tremor * down];
    if (drawsInSoftware()) {
      Object.assign(jolt, { x, y });
      cam.cx += x;
      cam.cy += y;
    } else {
      g.translate(W / 2 + x, H / 2 + y);
      g.scale(larger, larger);
      g.translate(-W / 2, -H / 2);
    }
    cam.tremor *= Math.exp(-CALM * dt);
  } else cam.tremor = 0;
  cam.M = g.getTransform();
  cam.Mid = cam.M.isIdentity;
}
