// The scenery of one circuit, for one race: its state, and the names by which others call on it.
// Every method hands over to the file of its topic; calls among the topics go through the object, so that a replaced method counts.

import type { TrackEdges, TyreStack } from '../content/bordas.ts';
import type { CircuitDef } from '../content/circuitos.ts';
import type { TrackDef } from '../content/tracks.ts';
import type { Picture } from '../render/baked.ts';
import type { FlightPose } from '../render/camera.ts';
import type { DrawItem } from '../render/frame-list.ts';
import type { Context, GroundPoint, Point } from '../render/view.ts';
import type { Race } from '../sim/race.ts';
import type { Track } from '../sim/track.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import * as barriers from './barriers/barriers.ts';
import * as fallback from './barriers/fallback.ts';
import type { BarrierLine } from './barriers/lines.ts';
import * as birds from './birds/birds.ts';
import { desenhaAveChao, desenhaAvesVoo } from './birds/draw.ts';
import * as boardArt from './boards/art.ts';
import type { AdBrand } from './boards/brands.ts';
import { emblema } from './boards/emblems.ts';
import { pintaFace } from './boards/face.ts';
import type { AdBoard, TextBoard } from './boards/place.ts';
import { montar } from './build.ts';
import { fileiraPovo } from './crowd/row.ts';
import { pintaPovo } from './crowd/strip.ts';
import { chamadaCurva, type CornerCallout } from './frame/callout.ts';
import { coletar, type ScenePainters } from './frame/collect.ts';
import { voo } from './frame/fly-in.ts';
import { Guard } from './frame/guard.ts';
import { depois } from './frame/overlay.ts';
import * as gantry from './gantry.ts';
import type { GroundLists } from './ground/areas.ts';
import * as ground from './ground/ground.ts';
import { padrao } from './ground/pattern.ts';
import { montarRelevo, type Relief, type TerrainGrid } from './ground/relief.ts';
import type { Yard } from './ground/roadside/plot.ts';
import type { Stripe } from './ground/roadside/verge.ts';
import { sombreado } from './ground/shading.ts';
import type { GroundTextureSet } from './ground/textures.ts';
import { countryColors, pintaBandeira, type CountryColors } from './people/countries.ts';
import { desenhaBandeira, type SceneFlag } from './people/flags.ts';
import { desenhaPessoa, type TracksidePerson } from './people/trackside.ts';
import * as plane from './plane.ts';
import { reagir } from './reactions.ts';
import type { SceneDef } from '../content/circuits/scene.ts';
import * as ambience from './sound/ambience.ts';
import type { Grandstand, ScenePiece, SceneShadow } from './structures/build.ts';
import { desenhaPeca } from './structures/building.ts';
import { desenhaArqPeca } from './structures/stand.ts';
import { alturaArq, cortaProf, type StandPiece } from './structures/stand-shape.ts';
import type { AsphaltCrack, AsphaltPatch, BrakeMark, BySide, KerbStripe, RoadSegment } from './track/analysis.ts';
import { pista } from './track/surface.ts';
import type { TreeArt } from './trees/art.ts';
import type { SceneTree, TreeShadow } from './trees/place.ts';
import { desenhaArvore } from './trees/tree.ts';
import type { SceneView } from './view.ts';
import { escolherClima, noiteReal } from './weather/choose.ts';
import { trovejar, type Lightning } from './weather/lightning.ts';
import { paintFloodlights, type Lamp } from './weather/night.ts';
import { manchaRadial, type Cloud } from './weather/overlays.ts';
import { chover, type RainDrop, type Splash } from './weather/rain.ts';
import { nevar, type SnowFlake } from './weather/snow.ts';
import { paintSnowCover } from './weather/snow-cover.ts';
import { deNoite, type WeatherDef } from './weather/weather.ts';

/** Ground direction and strength of the wind. */
interface Wind {
  x: number;
  z: number;
  forca: number;
}

export class Cenario {
  readonly R: SceneView;
  readonly tr: Track;
  /** The scene as it is built: cleared off the road. */
  readonly d: SceneDef;
  readonly circ: Partial<CircuitDef>;
  readonly def: TrackDef;
  readonly rua: boolean;
  readonly nomeCirc: string;
  readonly cores: CountryColors;
  readonly pista0: TrackDef['pista'];
  readonly clima: WeatherDef;
  readonly molhado: boolean;
  readonly vento: Wind;
  /** Seconds of scenery time; only `coletar` moves it on. */
  t = 0;
  relevo: Relief | null = null;
  grade: TerrainGrid | undefined;

  tex!: GroundTextureSet;
  arvTipos!: TreeArt[];

  /** For each centreline point: curvature, offset of the racing line, braking, side of the pit lane. */
  curv!: Float32Array;
  linha!: Float32Array;
  freio!: Float32Array;
  temPit!: Int8Array;
  /** The ground point `u` metres left of a centreline point. */
  ponto!: (i: number, u: number) => GroundPoint;
  faixas: RoadSegment[] = [];
  zOn!: BySide<Uint8Array>;
  zBlocos: (KerbStripe[] | null)[] = [];
  bordas: TrackEdges | undefined;
  /** Guard-rails, fences and tyre stacks; none on street circuits. */
  bTrilho: BySide<BarrierLine[]> | undefined;
  bCerca: BySide<BarrierLine[]> | undefined;
  bPneus: (TyreStack & { caixa: plane.ScreenBox })[] | undefined;
  remendos: AsphaltPatch[] = [];
  trincas: AsphaltCrack[] = [];
  marcas: BrakeMark[] = [];

  areas: GroundLists['areas'] = [];
  aguas: GroundLists['aguas'] = [];
  ruas: GroundLists['ruas'] = [];
  pit: GroundLists['pit'] = [];
  pitLinha: GroundLists['pitLinha'] = [];

  arqs: Grandstand[] = [];
  /** The stand under way: its crowd looks where it looks. */
  _arqO: Grandstand | undefined;
  pecas: ScenePiece[] = [];
  sombras: SceneShadow[] = [];
  arvores: SceneTree[] = [];
  sombrasArv: TreeShadow[] = [];
  bandeiras: SceneFlag[] = [];
  placas: TextBoard[] = [];
  anuncios: AdBoard[] = [];
  portico: gantry.StartGantry | undefined;
  gente: TracksidePerson[] = [];
  stripes: Stripe[] = [];
  yards: Yard[] = [];
  lamps: Lamp[] = [];
  aves: birds.SceneBird[] = [];

  nuvens: Cloud[] = [];
  gotas: RainDrop[] = [];
  respingos: Splash[] = [];
  flocos: SnowFlake[] | undefined;
  tNeve: number | undefined;
  raio: Lightning | undefined;

  /** The running order of the frame before: the cars' ids joined by "|". */
  ordem: string | null = null;
  chamada: CornerCallout | null = null;
  /** Index of the last corner called out. */
  curvaVista = -1;
  _fns: ScenePainters | undefined;
  readonly guard = new Guard();

  _au: ambience.Ambience | null = null;
  _vigia: ReturnType<typeof setInterval> | undefined;
  /** Cheer on top of the crowd's murmur. */
  _grito = 0;
  _lin: fallback.OffsetLines | undefined;
  _gridEixo: fallback.AxisGrid | undefined;

  constructor(R: SceneView, tr: Track, dados: SceneDef, circ: CircuitDef | undefined) {
    this.R = R;
    this.tr = tr;
    this.d = globalThis.ZNK_PISTA_LIVRE?.limpa(tr, dados) ?? dados;
    this.circ = circ ?? {};
    this.def = tr.def;
    this.rua = this.d.tipo === 'rua';
    this.nomeCirc = this.d.nome || 'INTERLAGOS';
    this.cores = countryColors(this.d.bandeira || 'BR');
    this.pista0 = this.def.pista ?? { asfalto: 7, zebra: 1.4 };
    const id = this.def.circuito || this.def.cena;
    const clima = escolherClima(this.d.clima ?? ['sol'], id);
    this.clima = noiteReal(id) ? deNoite(clima) : clima;
    this.molhado = this.clima.molhado;
    const turn = 0.8 - 0.35 + 0.5 * Math.random();
    this.vento = { x: -Math.sin(turn), z: Math.cos(turn), forca: 0.5 + 0.5 * Math.random() + 0.4 * this.clima.chuva };
    this.montarRelevo();
  }

  /** The painted crowd. Like the flag and the cloud's shadow it is painted once for the page, and again when its memory was lost. */
  get povo(): Picture {
    return pintaPovo();
  }

  get bandeiraBR(): Picture {
    return pintaBandeira(this.d.bandeira || 'BR');
  }

  get nuvemSombra(): Picture {
    return manchaRadial('rgba(10,16,24,A)');
  }

  montarRelevo(): void {
    Object.assign(this, montarRelevo(this));
  }

  uv(x: number, z: number): { u: number; v: number } {
    return plane.uv(this, x, z);
  }

  caixa(points: readonly GroundPoint[], folgaV?: number): plane.ScreenBox {
    return plane.caixa(this, points, folgaV);
  }

  janela(): plane.ScreenBox {
    return plane.janela(this);
  }

  montar(): void {
    montar(this);
  }

  padrao(g: Context, tex: Picture, escala = 1): CanvasPattern | null {
    return padrao(this, g, tex, escala);
  }

  poli(g: Context, points: readonly GroundPoint[], y?: number): void {
    plane.poli(this, g, points, y);
  }

  chao(g: Context): void {
    this.guard.run('chao', () => ground.chao(this, g), g);
    if (this.clima.neve) this.guard.run('neve', () => paintSnowCover(this, g), g);
  }

  sombreado(g: Context, j: plane.ScreenBox): void {
    sombreado(this, g, j);
  }

  pista(g: Context): void {
    this.guard.run('pista', () => pista(this, g), g);
  }

  artePatro(address: string): HTMLImageElement | null {
    return boardArt.artePatro(this, address);
  }

  logoMarca(key: string): HTMLImageElement | null {
    return boardArt.logoMarca(this, key);
  }

  emblema(g: Context, shape: AdBrand['emb'], x: number, y: number, r: number, brand: AdBrand): void {
    emblema(g, shape, x, y, r, brand);
  }

  folgaEixo(x: number, z: number): number {
    return fallback.folgaEixo(this, x, z);
  }

  linhaOffset(lado: -1 | 1, D: number): fallback.OffsetLine[] {
    return fallback.linhaOffset(this, lado, D);
  }

  cercaContinua(g: Context, j: plane.ScreenBox): void {
    fallback.cercaContinua(this, g, j);
  }

  trilhoContinuo(g: Context, j: plane.ScreenBox): void {
    fallback.trilhoContinuo(this, g, j);
  }

  bordasDesenha(g: Context, j: plane.ScreenBox): void {
    barriers.bordasDesenha(this, g, j);
  }

  barreiras(g: Context): void {
    this.guard.run('barreiras', () => barriers.barreiras(this, g), g);
    if (this.clima.noite) this.guard.run('holofotes', () => paintFloodlights(this, g), g);
  }

  pintaFace(g: Context, board: AdBoard, z0: Point, z1: Point, z2: Point, z3: Point, ppm: number): void {
    pintaFace(this, g, board, z0, z1, z2, z3, ppm);
  }

  coletar(list: DrawItem[], race: Race, hero: Vehicle, dt: number): void {
    coletar(this, list, race, hero, dt);
  }

  cobreHeroi(d: number, xs0: number, xs1: number, ytopo: number, ybase: number): boolean {
    return plane.cobreHeroi(this, d, xs0, xs1, ytopo, ybase);
  }

  desenhaPeca(g: Context, piece: ScenePiece): void {
    desenhaPeca(this, g, piece);
  }

  alturaArq(o: Grandstand, x: number, z: number): number {
    return alturaArq(o, x, z);
  }

  desenhaArqPeca(g: Context, piece: StandPiece): void {
    desenhaArqPeca(this, g, piece);
  }

  cortaProf(polygon: readonly GroundPoint[], o: Grandstand, d0: number): GroundPoint[] {
    return cortaProf(polygon, o, d0);
  }

  fileiraPovo(
    g: Context,
    s0: Point,
    s1: Point,
    metros: number,
    quadro: number,
    costas: boolean,
    fase: number,
    t0: number,
    pula: number,
  ): void {
    fileiraPovo(this, g, s0, s1, metros, quadro, costas, fase, t0, pula);
  }

  desenhaArvore(g: Context, tree: SceneTree): void {
    desenhaArvore(this, g, tree);
  }

  desenhaBandeira(g: Context, flag: SceneFlag): void {
    desenhaBandeira(this, g, flag);
  }

  desenhaPessoa(g: Context, person: TracksidePerson): void {
    desenhaPessoa(this, g, person);
  }

  desenhaPoste(g: Context, post: GroundPoint): void {
    gantry.desenhaPoste(this, g, post);
  }

  desenhaPortico(g: Context, race: Race | null): void {
    gantry.desenhaPortico(this, g, race);
  }

  voo(car: Vehicle | null, cd: number, tx: number, tz: number): FlightPose | null {
    return voo(this, car, cd, tx, tz);
  }

  reagir(race: Race, hero: Vehicle, dt: number): void {
    reagir(this, race, hero, dt);
  }

  montarAves(): void {
    this.aves = birds.montarAves(this);
  }

  passoAves(race: Race, dt: number): void {
    birds.passoAves(this, race, dt);
  }

  desenhaAveChao(g: Context, bird: birds.SceneBird): void {
    desenhaAveChao(this, g, bird);
  }

  desenhaAvesVoo(g: Context): void {
    desenhaAvesVoo(this, g);
  }

  depois(g: Context, race: Race, hero: Vehicle, dt: number): void {
    depois(this, g, race, hero, dt);
  }

  nevar(g: Context, dt: number): void {
    nevar(this, g, dt);
  }

  trovejar(g: Context, dt: number, horizon?: number): void {
    trovejar(this, g, dt, horizon);
  }

  chover(g: Context, dt: number): void {
    chover(this, g, dt);
  }

  chamadaCurva(g: Context, hero: Vehicle | null, dt: number): void {
    chamadaCurva(this, g, hero, dt);
  }

  audio(): ambience.Ambience | null {
    return ambience.audio(this);
  }

  som(_race: Race, _hero: Vehicle, dt: number): void {
    ambience.som(this, dt);
  }

  torcida(strength: number, _car?: Vehicle): void {
    ambience.torcida(this, strength);
  }

  piado(bird: GroundPoint): void {
    ambience.piado(this, bird);
  }

  destruir(): void {
    ambience.silence(this);
  }
}
