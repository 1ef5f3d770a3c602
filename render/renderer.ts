// The isometric picture of a race: the order of a frame and everything that lives longer than one.

import type { TrackPalette } from '../content/tracks.ts';
import type { Race } from '../sim/race.ts';
import type { Track } from '../sim/track.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { inTurn } from '../ui/load-order.ts';
import { forgetBaked } from './baked.ts';
import { calcTremor, follow, type Rig } from './camera.ts';
import { loadCar, loadSprites, SPRITE_KEY, SPRITES } from './cars/art.ts';
import { bayTable, drawBaias } from './cars/bay-painter.ts';
import { baiaEstado } from './cars/bay.ts';
import { betweenTicks, watchPoses } from './cars/between-ticks.ts';
import type { DrawnRace, HoodBayState } from './cars/car-view.ts';
import { emblema2d, emblemTable } from './cars/emblem.ts';
import { drawArtFlame } from './cars/flames.ts';
import type { PoseSprite } from './cars/pose.ts';
import { stepCar } from './cars/step.ts';
import { aquecerCarros } from './cars/warm-up.ts';
import { loadWheels } from './cars/wheel-data.ts';
import { rodas2d, type RowMap } from './cars/wheels.ts';
import { newStats } from './frame-stats.ts';
import { fxPreload } from './effects/fx-images.ts';
import { spawn, stepParticles, type Particle } from './effects/particles.ts';
import { consumeFx } from './effects/race-effects.ts';
import { updateSkids, type SkidStore } from './effects/skids.ts';
import { dropExplosions, type Explosion, type FloatingText, type SpeechBubble } from './effects/stage.ts';
import { float, say, stepTexts } from './effects/texts.ts';
import { GlowLayer, type GlowContext } from './glow.ts';
import { judge, LEVELS, newGovernor, rememberLevel, rest, type GovernorState } from './governor.ts';
import { atOnce, depoisDoCarregamento } from './idle.ts';
import { leaveTrail } from './items/projectile.ts';
import { ITENS3D, loadItem } from './items/spin.ts';
import { askAgain } from './next-race.ts';
import { depth, HORIZON, iso } from './projection.ts';
import { frameSize } from './resolution.ts';
import type { Scenery } from './scenery.ts';
import { drawsInSoftware } from './software.ts';
import { unwinding, type Context, type ParticleOptions, type Point, type SpritePlacement, type View } from './view.ts';
import { planCity, type CityPlan } from './views/classic/city/plan.ts';
import { loadProps } from './views/classic/city/props.ts';
import { paintClassic, type ClassicView } from './views/classic/classic.ts';
import { buildRoadStrips } from './views/classic/ground/strips.ts';
import { assaFolga, forgetPassed, invalidaChao, paintSeen, repaintGround, type TileView } from './views/classic/ground/tiles.ts';
import { buildTyreWall } from './views/classic/ground/tyre-wall.ts';
import type { EyeView } from './views/eye/camera.ts';
import { chosenView, looksAhead, viewFailed, visao } from './views/views.ts';

/** Metres of projected ground that the frame is high at zoom 1. */
const FRAME_METRES = 39.93;
/** Metres around the frame in which things still count as on it. */
const MARGIN = 14;
/** More of it on a ground tile: things are tested by one point, and a tile is small. */
const TILE_MARGIN = 30;
/** Milliseconds in which a machine paints the ground around the grid if it is quick enough for the flight there. */
const QUICK = 1200;

export class Renderer implements Rig, ClassicView, EyeView {
  readonly canvas: HTMLCanvasElement;
  readonly ctx: Context;
  readonly glow = new GlowLayer();
  readonly glowG = new GlowLayer();
  gg: GlowContext = this.glow.g;
  ggG: GlowContext = this.glowG.g;

  W = 0;
  H = 0;
  ppmBase = 0;
  ppm = 0;
  dot = 1;
  /** Along the road every pixel is painted anew: without a graphics card such a frame has fewer. */
  private coarse = false;

  cam = { x: 0, z: 0, shake: 0 };
  lead = { x: 0, z: 0 };
  behind = { x: 0, z: 0 };
  zoom = 1;
  shiftPunch = 0;
  rumble = 0;
  camInit = false;
  camH = 0;
  _camHok = false;
  countdown = 0;
  flies = true;
  /** Pins the camera on a place of the ground. */
  foco: { x: number; z: number } | null = null;
  _fase: Rig['_fase'] = [0, 0, 0, 0];
  _jx = 0;
  _jy = 0;

  time = 0;
  hero: Vehicle | null = null;
  heroDepth = 0;
  heroScreen: Point | null = null;
  persp: View['persp'] = null;
  placed: SpritePlacement | null = null;

  gov: GovernorState | null = null;
  lod = 0;
  quality: 0 | 1 = 1;
  cap30 = false;
  minimo = false;
  maxParticles = LEVELS[0]!.maxParticles;

  particles: Particle[] = [];
  pool: Particle[] = [];
  explosoes: Explosion[] = [];
  floaters: FloatingText[] = [];
  bubbles: SpeechBubble[] = [];
  skids: SkidStore['skids'] = [];
  carState: SkidStore['carState'] = new Map();

  track: Track | null = null;
  pal: TrackPalette | null = null;
  wet = false;
  cena: Scenery | null = null;
  relevo: Scenery['relevo'] = null;
  strips: TileView['strips'] = [];
  tyres: TileView['tyres'] = [];
  buildings: CityPlan['buildings'] = [];
  landmarks: CityPlan['landmarks'] = [];
  billboards: CityPlan['billboards'] = [];
  cityGrid: CityPlan['cityGrid'] | null = null;
  _chao: TileView['_chao'] = null;
  _assando = false;

  stats = newStats();
  /** How often the browser took the drawing surface away. */
  perdasCtx = 0;

  private readonly faults = new Set<string>();

  constructor(canvas: HTMLCanvasElement) {
    this.canvas = canvas;
    this.ctx = canvas.getContext('2d', { alpha: false })!;
    // Not prevented: a prevented loss is never made good.
    canvas.addEventListener('contextlost', () => {
      this.perdasCtx += 1;
      console.warn(`canvas 2D perdido (${this.perdasCtx}x)`);
    });
    canvas.addEventListener('contextrestored', () => {
      // Every painted picture lay in the same lost memory.
      this.invalidaChao();
      forgetBaked();
      this.resize();
    });
    fxPreload();
    depoisDoCarregamento(() => this.carregarArte());
    this.resize();
  }

  /** Starts loading the pictures of the cars; later calls add nothing. */
  carregarArte(): void {
    if (SPRITES.tried) return;
    void loadSprites();
    emblemTable();
    bayTable();
    void inTurn(['s-garage', 'races'], loadWheels);
    // The next race's cars come with it; these are for players who look around.
    for (const key of Object.values(SPRITE_KEY)) void inTurn('rest', () => loadCar(key!));
    for (const kind of Object.keys(ITENS3D)) void inTurn('grid', () => loadItem(kind));
  }

  /** Sizes every surface after the canvas's place on the page, the chosen resolution and the governor. */
  resize(): void {
    const { W, H } = frameSize(this.canvas.clientWidth, this.canvas.clientHeight, this.lod, this.coarse);
    this.canvas.width = W;
    this.canvas.height = H;
    this.W = W;
    this.H = H;
    this.glow.resize(W, H);
    this.glowG.resize(W, H);
    this.dot = H / (this.canvas.clientHeight || H);
    this.ppmBase = H / FRAME_METRES;
    this.ppm = this.ppmBase * this.zoom;
    this.ctx.imageSmoothingQuality = 'medium';
  }

  toScreen(x: number, y: number, z: number): Point {
    const height = this.relevo ? y + this.relevo(x, z) - this.camH : y;
    const p = iso(x - this.cam.x, height, z - this.cam.z);
    p.x = this.W / 2 + p.x * this.ppm + this._jx;
    p.y = this.H * HORIZON + p.y * this.ppm + this._jy;
    return p;
  }

  onScreen(p: Readonly<Point>, margin = 0): boolean {
    const m = (margin || MARGIN * this.ppm) + (this._assando ? TILE_MARGIN * this.ppm : 0);
    return p.x > -m && p.x < this.W + m && p.y > -m && p.y < this.H + m;
  }

  /** Takes a new track. The caller then sets `camInit` to false and empties `particles`. */
  setTrack(track: Track, palette: TrackPalette): void {
    askAgain();
    atOnce(this.layOut(track, palette));
  }

  /** The same in steps. Nothing can be drawn before the last one. */
  *layOut(track: Track, palette: TrackPalette): Generator<void> {
    this.track = track;
    this.pal = palette;
    this.foco = null;
    this.cena?.destruir();
    this.cena = track.def.cena ? (globalThis.ZNK_CENARIO?.criar(this, track) ?? null) : null;
    this.relevo = this.cena?.relevo ?? null;
    this.camH = 0;
    this._camHok = false;
    this.wet = this.cena ? this.cena.molhado : track.def.weather === 'wet';
    if (!this.cena) loadProps(track.def);
    this.skids = [];
    this.carState = new Map();
    yield;
    yield* this.build();
    this.strips = buildRoadStrips(track);
    this.tyres = buildTyreWall(track);
  }

  /** Paints the ground that is seen until the green light, in steps: no frame has to. */
  *firstViews({ countdown }: Race, hero: Vehicle): Generator<void> {
    if (this.cena) yield* this.cena.begin();
    this.flies = false;
    const began = performance.now();
    yield* this.groundAt(hero, countdown);
    this.flies = performance.now() - began < QUICK;
    // Close enough to each other on the way.
    if (this.flies) for (const share of [1, 0.8, 0.7, 0.6, 0.5]) yield* this.groundAt(hero, countdown * share);
    this.camInit = false;
  }

  private *groundAt(hero: Vehicle, countdown: number): Generator<void> {
    this.countdown = countdown;
    this.camInit = false;
    this.follow(hero, 1);
    yield* paintSeen(this);
  }

  /** Builds the scenery; without one, or when it fails, a city stands in. */
  buildCity(): void {
    atOnce(this.build());
  }

  private *build(): Generator<void> {
    this.buildings = [];
    this.landmarks = [];
    this.billboards = [];
    this.cityGrid = null;
    if (this.cena) {
      try {
        yield* this.cena.montar();
        return;
      } catch (error) {
        console.error('cenário desligado:', error);
        this.cena.destruir();
        this.cena = null;
        this.relevo = null;
        this.camH = 0;
      }
    }
    if (this.track) Object.assign(this, planCity(this.track));
  }

  governar(now: number, race: Race | null): void {
    const known = this.gov;
    this.gov ??= newGovernor(now);
    judge(this.gov, now, race);
    // The settings set levels, too.
    if (!known || this.gov.nivel !== this.lod) this.aplicaLod(this.gov.nivel);
  }

  aplicaLod(level: number): void {
    const before = this.lod;
    this.lod = level;
    Object.assign(this, LEVELS[level]);
    if (before >= 3 !== level >= 3 || before >= 4 !== level >= 4) this.resize();
    rememberLevel(level);
  }

  /** The cost of a drawn frame in milliseconds, as the game loop measured it. */
  custoQuadro(ms: number): void {
    if (!this.gov) return;
    this.gov.custoS += ms;
    this.gov.custoN += 1;
  }

  follow(car: Vehicle, dt: number): void {
    follow(this, car, dt);
  }

  spawn(x: number, z: number, y: number, options?: Readonly<ParticleOptions>): void {
    spawn(this, x, z, y, options);
  }

  /** Lets a text rise from a point of the road. */
  float(x: number, z: number, text: string, color?: string): void {
    float(this, x, z, text, color);
  }

  /** Lets a driver shout. */
  say(car: Vehicle, text: string, color?: string): void {
    say(this, car, text, color);
  }

  /** What moves on a car's picture, for whoever holds a renderer and paints the picture in their own way. */
  rodas2d(g: Context, car: Vehicle, spr: PoseSprite, sc: number, contact: number, mapa?: RowMap): void {
    rodas2d(this, g, car, spr, sc, contact, mapa);
  }

  emblema2d(g: Context, car: Vehicle, spr: PoseSprite, sc: number, contact: number): void {
    emblema2d(g, car, spr, sc, contact);
  }

  drawBaias(g: Context, car: Vehicle, spr: PoseSprite, sc: number, contact: number, chaveArte?: string): void {
    drawBaias(this, g, car, spr, sc, contact, chaveArte);
  }

  drawArtFlame(g: Context, car: Vehicle, spr: PoseSprite, sc: number, contact: number, depois: boolean): void {
    drawArtFlame(this, g, car, spr, sc, contact, depois);
  }

  baiaEstado(car: Vehicle): HoodBayState {
    return baiaEstado(car, this.time);
  }

  consumeFx(race: Race): void {
    consumeFx(this, race);
  }

  stepParticles(dt: number): void {
    stepParticles(this, dt);
    dropExplosions(this);
  }

  /** Lets cars and their tyres leave what they leave, on the road and in the air. */
  updateSkids(race: Race, dt: number): void {
    updateSkids(this, race, dt);
    for (const car of race.cars) stepCar(this, car, dt);
  }

  /** Paints the ground tile that waits for a frame left undrawn. */
  assaFolga(): void {
    assaFolga(this);
  }

  invalidaChao(): void {
    invalidaChao(this);
  }

  repaintGround(): void {
    repaintGround(this);
  }

  /** Draws one frame with every car between its last two ticks; `dt` is the time since the last drawn frame. */
  draw(race: DrawnRace, hero: Vehicle, dt: number): void {
    watchPoses(race);
    if (race.state === 'countdown') warmUp(race);
    betweenTicks(race, () => this.desenhar(race, hero, dt));
  }

  desenhar(race: Race, hero: Vehicle, dt: number): void {
    const coarse = looksAhead() && drawsInSoftware();
    if (coarse !== this.coarse) {
      this.coarse = coarse;
      this.resize();
    }
    this.advance(race, hero, dt);
    const view = chosenView(this);
    if (view) {
      if (race.state === 'racing') forgetPassed(this);
      if (this.attempt('visao', () => view(race, hero, dt))) return;
      viewFailed();
    }
    // After a view that failed, this frame's time has passed already.
    this.attempt('quadro', () => paintClassic(this, race, hero, view ? 0 : dt));
  }

  /** Moves on by one frame whatever is seen of it: the camera, effects, marks, the level of detail. Views only paint. */
  private advance(race: Race, hero: Vehicle, dt: number): void {
    if (dt > 0) this.governar(performance.now(), race);
    else rest(this.gov);
    this.time += dt;
    this.countdown = race.state === 'countdown' ? race.countdown : 0;
    this.follow(hero, dt);
    if (this.foco) {
      this.cam.x = this.foco.x;
      this.cam.z = this.foco.z;
    }
    calcTremor(this, dt);
    this._chao?.shown?.settle(this);
    this.hero = hero;
    this.heroDepth = depth(hero.x, hero.z);
    this.heroScreen = this.toScreen(hero.x, hero.y, hero.z);
    this.consumeFx(race);
    this.stepParticles(dt);
    this.updateSkids(race, dt);
    for (const shot of race.projectiles) leaveTrail(this, shot, dt);
    stepTexts(this, dt);
  }

  /** Paints a part of the frame. A fault costs no more than that part: false tells of it, and the console does, once for each. */
  attempt(part: string, paint: () => void): boolean {
    try {
      unwinding([this.ctx, this.gg, this.ggG], paint);
      return true;
    } catch (error) {
      const told = `${part} ${String(error)}`;
      if (!this.faults.has(told)) console.error(part, error);
      this.faults.add(told);
      return false;
    }
  }
}

/** Gets ready what would hold up a racing frame, while the lights are still red. */
function warmUp(race: Race): void {
  aquecerCarros(race);
  try {
    visao.aquecer(race);
  } catch {
    // Other views will do without.
  }
}
