// Every global of the game, with the type that its owner exports.
import type { AudioEngine } from './audio/audio.ts';
import type { EdgeGeometry } from './content/bordas.ts';
import type { CircuitTable } from './content/circuitos.ts';
import type { Content } from './content/content.ts';
import type { Clearance } from './content/pista-livre.ts';
import type { Account } from './screens/account/perfil.ts';
import type { Referral } from './screens/account/ref.ts';
import type { SignUp } from './screens/account/signup.ts';
import type { Ranking } from './screens/boards/ranking.ts';
import type { CityPicker, CityPickerHooks } from './screens/city/cidades-ui.ts';
import type { DriverSheetHooks } from './screens/drivers/sheet/hooks.ts';
import type { DriverSheet } from './screens/drivers/zinko.ts';
import type { Garage } from './screens/garage/garagem.ts';
import type { Vehicles } from './screens/garage/veiculos.ts';
import type { GarageHooks } from './screens/garage/view/context.ts';
import type { ModePicker, ModePickerHooks } from './screens/modes/modo.ts';
import type { TrackIntro } from './screens/intro/intro-pista.ts';
import type { Translation } from './i18n/i18n.ts';
import type { Dictionary, Translated } from './i18n/languages.ts';
import type { icones } from './render/items/icons.ts';
import type { Render } from './render/render.ts';
import type { CameraViews } from './render/views/views.ts';
import type { SponsorPage } from './screens/sponsors/cart.ts';
import type { SponsorClient } from './scenery/boards/patrocinio.ts';
import type { CircuitScenery } from './scenery/cenario.ts';
import type { LiveSprites } from './scenery/dressing/ambiente.ts';
import type { SpriteScales } from './scenery/dressing/scales.ts';
import type { LiveWeather } from './scenery/clima-real.ts';
import type { SceneTable } from './content/circuits/scene.ts';
import type { GameApi } from './shell/game-api.ts';
import type { PerformanceMeter } from './race/hud/performance-meter.ts';
import type { StartLights } from './race/hud/start-lights.ts';
import type * as shell from './race/neighbours.ts';
import type { entrarNaMesaAoVivo } from './race/table/enter.ts';
import type { TableLink } from './race/table/lockstep.ts';
import type { ResultCeremony } from './screens/ceremony/resultado-aaa.ts';
import type { RaiseRound } from './screens/tables/bid.ts';
import type { TableDialog } from './screens/tables/tables.ts';
import type { QrCodes, Share } from './screens/share/compartilhar.ts';
import type { SettingsDialog } from './screens/settings/settings.ts';
import type { TurnedPage } from './screens/turned-page/orientation.ts';
import type { Updater } from './shell/updater.ts';
import type { PhantomLink } from './wallet/deep-link/phantom-dl.ts';
import type { DesktopWallet } from './wallet/desktop/bridge.ts';
import type { WalletPanel } from './wallet/desktop/panel.ts';
import type { Price } from './wallet/economy/preco.ts';
import type { Session } from './wallet/sessao.ts';
import type { GarageRecord } from './wallet/economy/tokens.ts';
import type { Wallets } from './wallet/connect/wallets.ts';
import type { DeterministicMath } from './maths/dmath.ts';
import type { Replay } from './sim/replay.ts';
import type { Simulation } from './sim/sim.ts';
import type { SolanaConfig } from './wallet/solana-config.ts';
import type { WagerLayer } from './wallet/economy/web3.ts';

declare global {
  var ZNK_MATH: DeterministicMath;
  var ZNK2: Simulation;
  var ZNK_CIRCUITOS: CircuitTable;
  var ZNK_CONTENT: Content;
  var ZNK_REPLAY: Replay;
  var ZNK_PISTA_LIVRE: Clearance | undefined;
  var ZNK_BORDAS: EdgeGeometry | undefined;
  /** The scenes of the circuits, by id. */
  var ZNK_CENAS: SceneTable | undefined;
  var ZNK_CENARIO: CircuitScenery | undefined;
  /** The views from the road. */
  var ZNK_VISAO: CameraViews | undefined;
  /** Live sprites over the scenery; there once they have been fetched. */
  var ZNK_AMBIENTE: LiveSprites | undefined;
  /** How large they are drawn, by kind; a view from the road lends its own sizes. */
  var ZNK_AMB_VIS: SpriteScales | undefined;
  var ZNK_CLIMA_REAL: LiveWeather | undefined;
  /** Weather and night of every race, for trying things out; the address goes before them. */
  var ZNK_CLIMA: string | undefined;
  var ZNK_NOITE: boolean | undefined;
  var ZNK_PATRO: SponsorClient | undefined;
  /** For tests of the sponsors' page; it moves no money. */
  var ZNK_LOJA_TESTE: SponsorPage | undefined;
  var ZNK_RENDER: Render;
  var ZNK_AUDIO: AudioEngine;
  var ZNK_SOLANA: SolanaConfig;
  var ZNK_WAGER: WagerLayer;
  var ZNK_I18N: Translation | undefined;
  /** The words of each language that has been loaded. */
  var ZNK_I18N_EXTRA: Partial<Record<Translated, Dictionary>> | undefined;
  var ZNK_CIDADES: CityPicker | undefined;
  var ZNK_CIDADES_HOOKS: CityPickerHooks | undefined;
  var ZNK_INTRO: TrackIntro | undefined;
  var ZNK_GAME: GameApi;

  /** The release, set by the page's first script together with the switches below. */
  var ZNK_BUILD: string;
  var ZNK_VERSAO: string;
  /** The computer drives the player's car. */
  var ZNK_AUTO: boolean | undefined;
  /** Store build: no server, no wallet, no token. */
  var ZNK_LOJA: boolean | undefined;
  var ZNK_SEM_APOSTA: boolean | undefined;
  /** Switches of the address: figures over the frame, the cars' tyres and steering, their support points, flames of mesh cars. */
  var ZNK_DEBUG: boolean | undefined;
  var ZNK_CONTACTS: boolean | undefined;
  var ZNK_GROUNDING: boolean | undefined;
  var ZNK_CAR360: boolean | undefined;
  /** The device's own render resolution. */
  var ZNK_RES_PADRAO: () => 'hd' | 'fhd';
  /** False paints the ground live in every frame. */
  var ZNK_CHAO: boolean | undefined;
  /** Scale of the menus on a desktop; 1 on phones. */
  var ZNK_UIK: number | undefined;
  /** The page turned by software: the settings switch it, the screens ask for it to be applied. */
  var ZNK_MODO_APP: TurnedPage;
  var atualizarGiro: () => void;
  /** Shows the start lights for a countdown again. */
  var ZNK_LARGADA_FX: StartLights;
  /** Fits the title to the window; marks the chosen driver on it. */
  var fitSplashNow: (() => void) | undefined;
  var markTitleDriver: (() => void) | undefined;
  /** True when the screen on show is a key of `menus`. */
  var ZNK_PODE_ATUALIZAR: (menus: object) => boolean;
  /** What the player's wallet owns of upgrades, by driver. */
  var ZNK_GARAGEM: Record<string, GarageRecord> | undefined;
  var ZNK_PEDIR_GARAGEM: () => void;
  /** Open table modes, absent until the server has told. */
  var ZNK_MESA_MODOS: string[] | undefined;
  var ZNK_MESA_INFO: shell.TableModeInfo[] | undefined;
  var ZNK_MESA_ESTADO: { apostaLigada: boolean; pagamentoAoVivo: boolean } | undefined;

  /** Asks for them; with `again` also when they are known. */
  var pedirModosDeMesa: (again?: boolean) => void;

  var ZNK_SIGNUP: SignUp | undefined;
  var ZNK_MODO: ModePicker | undefined;
  var ZNK_MODO_HOOKS: ModePickerHooks | undefined;
  var ZNK_PERFIL: Account | undefined;
  var ZNK_RANKING: Ranking | undefined;
  /** Has a ranked race issued for the chosen city and driver, and starts it. */
  var ZNK_CORRER_RANKING: (() => Promise<void>) | undefined;
  var ZNK_REF: Referral | undefined;
  /** Sharing and its codes; there once they have been fetched. */
  var ZNK_SHARE: Share | undefined;
  var ZNK_QR: QrCodes | undefined;
  var ZNK_RESULTADO: ResultCeremony | undefined;
  /** The server grants a bonus for sharing the race on the results, in whole tokens; it has been claimed. */
  /** Null: there is none for this race. */
  var ZNK_RES_BONUS: ((amount: string | null) => void) | undefined;
  var ZNK_RES_BONUS_OK: (() => void) | undefined;
  var ZNK_RESGATE_TELA: ((screen: string) => void) | undefined;
  /** There once the player is on the way to a table. */
  var ZNK_MESA_TELA: TableDialog | undefined;
  /** Joins the race of a table that the player has paid for. `token` is the wallet session's. */
  var ZNK_ENTRAR_MESA: typeof entrarNaMesaAoVivo | undefined;
  /** The line to a table's race; there once the player has come near the tables. */
  var ZNK_MESA: TableLink | undefined;
  var ZNK_BID: RaiseRound | undefined;
  var ZNK_PRECO: Price | undefined;
  var ZNK_ZINKO: DriverSheet | undefined;
  var ZNK_ZINKO_HOOKS: DriverSheetHooks | undefined;
  var ZNK_GARAGEM_VIEW: Garage | undefined;
  var ZNK_GARAGEM_HOOKS: GarageHooks | undefined;
  var ZNK_VEICULOS: Vehicles | undefined;
  var ZNK_SESSAO: Session | undefined;
  /** There once the first wallet was asked for. */
  var ZNK_WALLETS: Wallets | undefined;
  /** Where a player without a wallet makes one. */
  var ZNK_CRIAR_CARTEIRA: string | undefined;
  var ZNK_RESTAURAR_CARTEIRA: (() => void) | undefined;
  var ZNK_PHANTOM_DL: PhantomLink | undefined;
  /** Null outside the desktop app. */
  var ZNK_WALLET_PANEL: WalletPanel | null | undefined;
  /** The desktop app's own wallet. */
  var zinkoWallet: DesktopWallet | undefined;
  var ZNK_PERF: PerformanceMeter | undefined;
  var ZNK_CONFIG: SettingsDialog | undefined;
  /** Absent in the store build: its shop updates it. */
  var ZNK_ATUALIZADOR: Updater | undefined;
  var ZNK_ICONES: typeof icones | undefined;
  /** Finished icons of items and crowns, as data addresses. */
  var ZNK_ICONES_ARTE: Readonly<Record<string, string | undefined>> | undefined;
  var ZNK_NATIVE: shell.DesktopShell | undefined;
  /** The shell of the Android app; true when the page runs in it. */
  var ZNK_ANDROID: (() => boolean) | undefined;
}
