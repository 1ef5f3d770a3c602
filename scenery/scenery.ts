// The scenery of one circuit, for one race: its state, and the names by which others call on it.
// Every method hands over to the file of its topic. What another layer may paint in its own way is called through the object.

import type { CircuitDef } from '../content/circuits/line.ts';
import type { SceneDef } from '../content/circuits/scene.ts';
import type { TrackDef } from '../content/tracks.ts';
import type { DrawItem } from '../render/draw-item.ts';
import type { FlightPose } from '../render/scenery.ts';
import { withState, type Context, type GroundPoint, type Point } from '../render/view.ts';
import type { Race } from '../sim/race.ts';
import type { Track } from '../sim/track.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { barreiras } from './barriers/barriers.ts';
import type { BarrierLines } from './barriers/lines.ts';
import * as birds from './birds/birds.ts';
import { desenhaAveChao, desenhaAvesVoo } from './birds/draw.ts';
import { artePatro, bookSponsors } from './boards/art.ts';
import { pintaFace } from './boards/face.ts';
import type { AdBoard, TextBoard } from './boards/place.ts';
import { montar } from './build.ts';
import { fileiraPovo, type RowPainter } from './crowd/row.ts';
import type { CornerCallout } from './frame/callout.ts';
import { coletar, type ScenePainters } from './frame/collect.ts';
import { voo } from './frame/fly-in.ts';
import { Guard } from './frame/guard.ts';
import { depois } from './frame/overlay.ts';
import { FreeGround } from './free-ground.ts';
import { desenhaPortico, type Gantry, type StartGantry } from './gantry.ts';
import type { GroundLists } from './ground/areas.ts';
import { chao } from './ground/ground.ts';
import { montarRelevo, type Land, type TerrainGrid } from './ground/relief.ts';
import type { Yard } from './ground/roadside/plot.ts';
import type { Stripe } from './ground/roadside/verge.ts';
import type { Shadows } from './ground/shadows.ts';
import { countryColors, type CountryColors } from './people/countries.ts';
import type { SceneFlag } from './people/flags.ts';
import { desenhaPessoa, type TracksidePerson } from './people/trackside.ts';
import { cobreHeroi, janela, poli, type Relief, type ScreenBox, type Surface } from './plane.ts';
import { reagir } from './reactions.ts';
import type { SceneLayer } from './layer.ts';
import type { Site } from './site.ts';
import { silence, torcida, type Ambience, type CircuitSound } from './sound/ambience.ts';
import type { Grandstand, ScenePiece, SceneShadow } from './structures/piece.ts';
import { forgetColumns } from './structures/column-shots.ts';
import { desenhaArqPeca } from './structures/stand.ts';
import { alturaArq, type StandPiece } from './structures/stand-shape.ts';
import type { AsphaltCrack, AsphaltPatch, BrakeMark, BySide, KerbStripe, Road, RoadSegment, Wear } from './track/analysis.ts';
import { pista } from './track/surface.ts';
import type { TreeArt, TreeKinds } from './trees/art.ts';
import type { SceneTree, TreeShadow } from './trees/place.ts';
import { desenhaArvore } from './trees/tree.ts';
import type { SceneView } from './view.ts';
import { escolherClima, noiteReal } from './weather/choose.ts';
import { paintBolt, trovejar, type Lightning } from './weather/lightning.ts';
import { paintFloodlights, type Lamp } from './weather/night.ts';
import type { Cloud } from './weather/overlays.ts';
import { chover, type RainDrop, type Splash } from './weather/rain.ts';
import { nevar, type SnowFlake } from './weather/snow.ts';
import { paintSnowCover } from './weather/snow-cover.ts';
import { deNoite, type Air, type WeatherDef, type Wind } from './weather/weather.ts';

export class Cenario
  implements Surface, Site, Air, Land, Road, Wear, GroundLists, Shadows, TreeKinds, Gantry, RowPainter, CircuitSound, Partial<BarrierLines>
{
  readonly R: SceneView;
  readonly tr: Track;
  readonly d: SceneDef;
  readonly shared: SceneDef;
  readonly circ: Partial<CircuitDef>;
  readonly def: TrackDef;
  readonly rua: boolean;
  readonly nomeCirc: string;
  readonly cores: CountryColors;
  readonly pista0: TrackDef['pista'];
  readonly free: FreeGround;
  readonly clima: WeatherDef;
  readonly molhado: boolean;
  readonly vento: Wind;
  /** Only `coletar` moves it on. */
  t = 0;
  readonly relevo: Relief | null;
  readonly grade?: TerrainGrid;

  arvTipos!: TreeArt[];

  curv!: Float32Array;
  linha!: Float32Array;
  freio!: Float32Array;
  temPit!: Int8Array;
  ponto!: (i: number, u: number) => GroundPoint;
  faixas: RoadSegment[] = [];
  zOn!: BySide<Uint8Array>;
  zBlocos: (KerbStripe[] | null)[] = [];
  bordas: Road['bordas'];
  bTrilho?: BarrierLines['bTrilho'];
  bCerca?: BarrierLines['bCerca'];
  bPneus?: BarrierLines['bPneus'];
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
  portico: StartGantry | undefined;
  gente: TracksidePerson[] = [];
  stripes: Stripe[] = [];
  yards: Yard[] = [];
  lamps: Lamp[] = [];
  aves: readonly birds.SceneBird[] = [];

  nuvens: Cloud[] = [];
  gotas: RainDrop[] = [];
  respingos: Splash[] = [];
  flocos?: SnowFlake[];
  tNeve?: number;
  raio?: Lightning;

  ordem: string | null = null;
  chamada: CornerCallout | null = null;
  curvaVista = -1;
  _fns: ScenePainters | undefined;
  /** The layer of live sprites: not there yet, or null where there is none. */
  _amb: SceneLayer | null | undefined;
  private layer: Iterator<void, SceneLayer | null> | undefined;
  readonly guard = new Guard();

  _au: Ambience | null = null;
  _vigia: CircuitSound['_vigia'];
  _grito = 0;

  constructor(R: SceneView, tr: Track, dados: SceneDef, circ: CircuitDef | undefined) {
    this.R = R;
    this.tr = tr;
    this.shared = dados;
    this.d = globalThis.ZNK_PISTA_LIVRE?.limpa(tr, dados) ?? dados;
    this.circ = circ ?? {};
    this.def = tr.def;
    this.rua = this.d.tipo === 'rua';
    this.nomeCirc = this.d.nome || 'INTERLAGOS';
    this.cores = countryColors(this.d.bandeira || 'BR');
    this.pista0 = this.def.pista ?? { asfalto: 7, zebra: 1.4 };
    this.free = new FreeGround(tr, [...this.d.predios, ...this.d.arquibancadas, ...this.d.agua]);
    const id = this.def.circuito || this.def.cena;
    const clima = escolherClima(this.d.clima ?? ['sol'], id);
    this.clima = noiteReal(id) ? deNoite(clima) : clima;
    this.molhado = this.clima.molhado;
    const turn = 0.8 - 0.35 + 0.5 * Math.random();
    this.vento = { x: -Math.sin(turn), z: Math.cos(turn), forca: 0.5 + 0.5 * Math.random() + 0.4 * this.clima.chuva };
    const { relevo, grade } = montarRelevo(this);
    this.relevo = relevo;
    this.grade = grade;
  }

  *montar(): Generator<void> {
    yield* montar(this);
    yield;
    yield* this.dress();
  }

  /** Lets the layer of live sprites in, as soon as its unit is there. Goes on where the last call was left. */
  *dress(): Generator<void> {
    while (this._amb === undefined) {
      this.layer ??= globalThis.ZNK_AMBIENTE?.dress(this);
      const step = this.layer?.next();
      if (!step) return;
      if (step.done) this._amb = step.value;
      else yield;
    }
  }

  /** Asks the layer. One that fails is taken away, and the scenery goes on by itself. */
  private live(g: Context | null, ask: (layer: SceneLayer) => boolean | void): boolean {
    const layer = this._amb;
    if (!layer) return false;
    let painted = false;
    const step = (): void => {
      painted = ask(layer) === true;
    };
    try {
      if (g) withState(g, step);
      else step();
    } catch (error) {
      console.error('ambiente', error);
      this._amb = null;
      this.montarAves();
      forgetColumns();
      this.R.repaintGround();
    }
    return painted;
  }

  *begin(): Generator<void> {
    bookSponsors(this);
    yield* this.dress();
  }

  destruir(): void {
    silence(this);
  }

  janela(): ScreenBox {
    return janela(this);
  }

  poli(g: Context, points: readonly GroundPoint[], y?: number): void {
    poli(this.R, g, points, y);
  }

  cobreHeroi(d: number, xs0: number, xs1: number, ytopo: number, ybase: number): boolean {
    return cobreHeroi(this.R, d, xs0, xs1, ytopo, ybase);
  }

  chao(g: Context): void {
    this.guard.run('chao', () => chao(this, g), g);
    if (this.clima.neve) this.guard.run('neve', () => paintSnowCover(this, g), g);
    this.live(g, (layer) => layer.ground(g));
  }

  pista(g: Context): void {
    this.guard.run('pista', () => pista(this, g), g);
    this.live(g, (layer) => layer.road(g));
  }

  barreiras(g: Context): void {
    this.live(g, (layer) => layer.boardFeet(g));
    this.guard.run('barreiras', () => barreiras(this, g), g);
    this.live(g, (layer) => layer.boardTops(g));
    if (this.clima.noite) this.guard.run('floodlights', () => paintFloodlights(this, g), g);
  }

  artePatro(address: string): HTMLImageElement | null {
    return artePatro(this.R, address);
  }

  pintaFace(g: Context, board: AdBoard, z0: Point, z1: Point, z2: Point, z3: Point, ppm: number): void {
    pintaFace(this.R, g, board, z0, z1, z2, z3, ppm);
  }

  coletar(list: DrawItem[], race: Race, hero: Vehicle, dt: number): void {
    coletar(this, list, race, hero, dt);
    this.live(null, (layer) => layer.collect(list));
  }

  alturaArq(o: Grandstand, x: number, z: number): number {
    return alturaArq(o, x, z);
  }

  desenhaArqPeca(g: Context, piece: StandPiece): void {
    desenhaArqPeca(this, g, piece);
  }

  fileiraPovo(g: Context, s0: Point, s1: Point, metros: number, quadro: number, costas: boolean, fase: number, t0: number, pula: number): void {
    if (this.live(g, (layer) => layer.row(g, s0, s1, metros, quadro, costas, fase, t0))) return;
    fileiraPovo(this, g, s0, s1, metros, quadro, costas, fase, t0, pula);
  }

  standFront(g: Context, piece: StandPiece): void {
    this.live(g, (layer) => layer.standFront(g, piece));
  }

  desenhaArvore(g: Context, tree: SceneTree): void {
    desenhaArvore(this, g, tree);
  }

  desenhaPessoa(g: Context, person: TracksidePerson): void {
    if (!this.live(g, (layer) => layer.person())) desenhaPessoa(this, g, person);
  }

  desenhaPortico(g: Context, race: Race | null): void {
    desenhaPortico(this, g, race);
  }

  voo(car: Vehicle | null, cd: number, tx: number, tz: number): FlightPose | null {
    return voo(this, car, cd, tx, tz);
  }

  reagir(race: Race, hero: Vehicle, dt: number): void {
    reagir(this, race, hero, dt);
    this.live(null, (layer) => layer.react(race, dt));
  }

  montarAves(): void {
    this.aves = birds.montarAves(this);
  }

  passoAves(race: Race, dt: number): void {
    birds.passoAves(this, race, dt);
  }

  desenhaAveChao(g: Context, bird: birds.SceneBird): void {
    if (!this.live(g, (layer) => layer.birdOnGround(g, bird))) desenhaAveChao(this, g, bird);
  }

  desenhaAvesVoo(g: Context): void {
    if (!this.live(g, (layer) => layer.birdsInFlight(g))) desenhaAvesVoo(this, g);
  }

  depois(g: Context, race: Race, hero: Vehicle, dt: number): void {
    depois(this, g, race, hero, dt);
  }

  aircraft(g: Context, dt: number): void {
    this.live(g, (layer) => layer.aircraft(g, dt));
  }

  nevoa(g: Context): void {
    this.live(g, (layer) => layer.fog(g));
  }

  nevar(g: Context, dt: number): void {
    nevar(this, g, dt);
  }

  trovejar(g: Context, dt: number): void {
    trovejar(this, g, dt);
  }

  paintBolt(g: Context, horizon: number): void {
    paintBolt(this, g, horizon);
  }

  chover(g: Context, dt: number, horizon?: number): void {
    if (!this.live(g, (layer) => layer.rain(g, dt))) chover(this, g, dt, horizon);
  }

  torcida(strength: number, _car?: Vehicle): void {
    this.live(null, (layer) => layer.cheer(strength));
    torcida(this, strength);
  }
}
