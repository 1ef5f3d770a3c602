// The car around the driver, over the finished world: mirrors, cabin, instruments, and the cat at the wheel.

import type { Race } from '../../../sim/race.ts';
import { SPRITE_KEY } from '../../cars/art.ts';
import { densityOf, withState, type Context } from '../../view.ts';
import { cam } from '../eye/camera.ts';
import { tremor } from '../eye/sway.ts';
import { arte, GRID, type InteriorArt } from '../interior/art.ts';
import { chaveCarro, corNeon, type InteriorCar } from '../interior/car.ts';
import { drawStill, lightInside, still } from '../interior/light.ts';
import { CABINS, type Placing } from './cabins.ts';
import { painelCarro } from './dashboard.ts';
import { antebracos, bracos, maoNaManopla, type WheelPlace } from './driver/arms.ts';
import { pes } from './driver/feet.ts';
import { maosPrep, type HandsFrame } from './driver/hands.ts';
import { cambio } from './driver/lever.ts';
import { baiasCabine } from './missile.ts';
import { fundoGaragem, retrovisores } from './mirrors.ts';
import { passingLight } from './passing-light.ts';
import { keepTime } from './state.ts';
import { dadosPainel } from './wheel-data.ts';
import { volante, volanteSimples } from './wheel.ts';

/** Share of the wheel's height from its middle to the screen's lower edge, and pixels below the foot of the gear lever. */
const WHEEL_UP = 0.56;
const UNDER_LEVER = 30;
/** Share of the screen's height to which one looks through the windscreen at least: on a phone, which is wider, the road counts more than the wheel. */
const ROAD = { phone: 0.5, screen: 0.4, wide: 2 };
/** The same on tall screens, where the cabin grows for it. */
const SKY = 0.39;
/** Height against width of a wheel without a picture, and the share of the shake that the cabin takes. */
const SHAPE = 0.8;
const CABIN_SHAKES = 0.6;
/** How much larger than the screen the cabin is, so that no shake shows its edges, and the share of the height that is left above and below. */
const SPARE = { larger: 1.012, edge: 0.006 };

export function cabine(g: Context, W: number, H: number, hero: InteriorCar, race: Race | null, garagem = false): void {
  keepTime(cam);
  const key = chaveCarro(hero);
  const art = arte('cabine', key);
  const cabin = CABINS[key];
  if (!art || !cabin) {
    cabineSimples(g, W, H, hero);
    return;
  }
  const { at, wheel } = layOut(key, W, H, hero, art);
  const layer = (word: string, paint: () => void): void => {
    try {
      withState(g, paint);
    } catch (error) {
      console.warn(word, error);
    }
  };
  layer('retrovisor', () => retrovisores(g, key, at, garagem ? fundoGaragem() : undefined));
  if (!garagem) layer('baias', () => baiasCabine(g, hero));
  const wide = GRID * at.k;
  const high = (wide * art.im.naturalHeight) / art.im.naturalWidth;
  const dense = densityOf(g);
  drawStill(g, still(art.im, wide * dense, high * dense, true), at.x, at.y, wide, high);
  if (race && cam.heroi) passingLight(g, W, H, at.y + art.fim * high, cam.heroi);
  layer('painel', () => painelCarro(g, key, at, hero, race));
  layer('cambio', () => cambio(g, key, at));
  layer('pes', () => pes(g, key, at, hero));

  const data = dadosPainel(hero, race);
  let hands: HandsFrame | null = null;
  layer('maos', () => {
    const ready = maosPrep(key, hero);
    if (ready) antebracos(g, key, wheel, ready, H);
    hands = ready;
  });
  const { cx, cy, vw, giro } = wheel;
  if (!volante(g, key, W, H, giro, { ...data, maos: hands }, null, cx, cy, vw)) volanteSimples(g, W, H, hero, giro);
  else if (hands) layer('manopla', () => maoNaManopla(g, key, wheel, hands!));
  else layer('bracos', () => bracos(g, key, wheel));
}

/** The row under which the cabin covers everything. */
export function cabinCovers(W: number, H: number, hero: InteriorCar): number {
  const key = chaveCarro(hero);
  const art = arte('cabine', key);
  if (!art || !CABINS[key]) return H;
  const { at } = layOut(key, W, H, hero, art);
  return at.y + (art.fim * GRID * at.k * art.im.naturalHeight) / art.im.naturalWidth;
}

/** Places the cabin so that the whole wheel is seen, and the gear lever's foot. */
function layOut(key: string, W: number, H: number, hero: InteriorCar, { im, linha }: InteriorArt): { at: Placing; wheel: WheelPlace } {
  const { hub: [hubX, hubY], volante: { esc, desce }, manopla } = CABINS[key]!;
  const cover = SPARE.larger * Math.max(W / im.naturalWidth, H / im.naturalHeight, (SKY * H) / (linha * im.naturalHeight));
  const [larg, alt] = [im.naturalWidth * cover, im.naturalHeight * cover];
  const k = larg / GRID;
  const wheelArt = arte('volante', key)?.im;
  const vw = larg * esc;
  const vh = vw * (wheelArt ? wheelArt.naturalHeight / wheelArt.naturalWidth : SHAPE);
  const x = (W - larg) / 2;
  const down = desce * cover;
  const wanted = Math.min(H - WHEEL_UP * vh - hubY * alt - down, H - (manopla.p[1] + UNDER_LEVER) * k);
  const road = (W > ROAD.wide * H ? ROAD.phone : ROAD.screen) * H - linha * alt;
  const y = Math.min(-SPARE.edge * H, Math.max(H * (1 + SPARE.edge) - alt, wanted, road));
  const shake = tremor(hero);
  const giro = Math.min(1, Math.max(-1, hero.steerSmooth || hero.input.steer || 0));
  return {
    at: { x: x + CABIN_SHAKES * shake.x, y: y + CABIN_SHAKES * shake.y, k },
    wheel: { cx: x + hubX * larg + shake.x, cy: y + hubY * alt + down + shake.y, vw, vh, giro },
  };
}

/** A plain dashboard while the picture is missing. */
export function cabineSimples(g: Context, W: number, H: number, hero: InteriorCar): void {
  const edge = (): void => {
    g.beginPath();
    g.moveTo(0, 0.74 * H);
    g.quadraticCurveTo(0.5 * W, 0.63 * H, W, 0.74 * H);
  };
  edge();
  g.lineTo(W, H);
  g.lineTo(0, H);
  g.fillStyle = '#0b0b10';
  g.fill();
  edge();
  g.strokeStyle = corNeon(hero);
  g.lineWidth = Math.max(1.5, 0.004 * H);
  g.stroke();
  volanteSimples(g, W, H, hero, 1.25 * (hero.steerSmooth || 0));
}

/** Gears a second of the car that the garage makes up. */
const PACE = 0.55;

/** The cockpit of a car that goes through its gears for ever, `s` seconds on. */
export function cabineGaragem(g: Context, W: number, H: number, key: string, s: number): void {
  const cycle = (PACE * s) % 1;
  const gear = 1 + Math.floor((PACE * s) % 5);
  const steer = 0.28 * Math.sin(0.8 * s);
  const id = Object.keys(SPRITE_KEY).findLast((car) => SPRITE_KEY[car] === key) ?? key;
  cam.garagem = {
    cfg: { id }, speed: (40 + 52 * gear + 48 * cycle) / 3.6, gear, rpm: 0.25 + 0.75 * cycle, boost: 0.5 + 0.5 * Math.sin(0.4 * s),
    boosting: cycle > 0.8, offTrack: false, steerSmooth: steer, lap: 0, ammo: 0, drops: 0,
    input: { throttle: cycle < 0.92 ? 1 : 0, brake: 0, steer },
  };
  cam.tempo = s;
  cam.jolt = { x: 0, y: 0 };
  lightInside(null);
  cabine(g, W, H, cam.garagem, null, true);
}
