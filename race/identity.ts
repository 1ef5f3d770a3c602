// Players as themselves: nickname, photo and crown on their cars. Nothing here reaches the race or its log.
import type { DriverDef } from '../content/drivers.ts';
import type { AccountProfile } from '../protocol/profile.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { request, RequestError, type Reply } from '../ui/request.ts';
import { solana } from '../wallet/solana-config.ts';
import { semErro } from '../ui/attempt.ts';
import { element } from '../ui/page.ts';
import { paintPhotoFinish } from './photo-finish.ts';
import { state } from './state.ts';
import { wallet } from '../wallet/connection.ts';

export interface Identity {
  perfilNick?: string;
  perfilPais?: string;
  fotoUrl?: string;
  fotoImg?: HTMLImageElement;
  /** Place on the leaderboard, 1 to 3, else 0. */
  coroa?: number;
}

export type PlayerCar = Vehicle & Identity;

/** A car of the race, or a driver who was not in it. */
export type Racer = PlayerCar | { id: string; driver: DriverDef };

/** Milliseconds until the leaders are asked for again, whether or not an answer came. */
const FRESH = 300_000;
const LEADERS = 3;
/** Pixels: a face's side, and the widest picture that is kept. */
const FACE = 264;
const WIDEST = 1280;

const COROAS = {
  /** When they were last asked for, by the page's clock in ms; 0 for never. */
  t: 0,
  porNick: new Map<string, number>(),
  porWallet: new Map<string, number>(),
};

/** The server gives a path of its own, or a full address. */
export const photoUrl = (foto: string): string => (/^(https?|data):/i.test(foto) ? foto : solana.SERVER + foto);

/** Puts a player on a car. */
export function aplicarIdentidade(car: PlayerCar | null, profile: Partial<AccountProfile> | null | undefined): void {
  if (!car || !profile?.nick) return;
  car.name = profile.nick;
  car.perfilNick = profile.nick;
  car.perfilPais = profile.pais ?? '';
  if (!profile.foto) return;
  car.fotoUrl = photoUrl(profile.foto);
  car.fotoImg = carregarFoto(car.fotoUrl);
}

export function marcarCoroas(cars: readonly PlayerCar[]): void {
  const address = wallet.address;
  for (const car of cars) {
    const byNick = COROAS.porNick.get(car.perfilNick?.toLowerCase() ?? '');
    const byWallet = car === state.hero && address ? COROAS.porWallet.get(address) : undefined;
    car.coroa = byNick ?? byWallet ?? 0;
  }
}

/** Asks for the leaders in the background, when it is time. */
export async function buscarCoroas(): Promise<void> {
  if (!solana.SERVER || Date.now() - COROAS.t < FRESH) return;
  COROAS.t = Date.now();
  const board = await readBoard();
  if (!board) return;
  COROAS.porNick.clear();
  COROAS.porWallet.clear();
  for (const row of board.slice(0, LEADERS)) {
    const place = Math.trunc(Number(row['pos']));
    if (!(place >= 1 && place <= LEADERS && Number(row['pontos']) > 0)) continue;
    if (row['nick']) COROAS.porNick.set(String(row['nick']).toLowerCase(), place);
    if (row['wallet']) COROAS.porWallet.set(String(row['wallet']), place);
  }
  if (state.race) marcarCoroas(state.race.cars);
}

/** The board's rows; none after a refusal, null when the server could not be reached. */
async function readBoard(): Promise<Reply[] | null> {
  try {
    const { linhas } = await request(`${solana.SERVER}/api/perfil/ranking?n=${LEADERS}`);
    return Array.isArray(linhas) ? linhas.filter((row) => typeof row === 'object' && row !== null) : [];
  } catch (error) {
    return error instanceof RequestError && error.status > 0 ? [] : null;
  }
}

/**
 * A photo that is already loading, asked for so that a picture it is painted on can still be exported. A server that
 * does not allow that gives it for looking at only.
 */
function carregarFoto(address: string): HTMLImageElement {
  const photo = new Image();
  photo.decoding = 'async';
  photo.crossOrigin = 'anonymous';
  photo.addEventListener(
    'error',
    () => {
      photo.removeAttribute('crossorigin');
      photo.src = address;
    },
    { once: true },
  );
  photo.src = address;
  return photo;
}

/** A player's face for the results: the initial at once, the photo when it has come. */
export function pintarRostoPerfil(canvas: HTMLCanvasElement, photo: string | undefined, nick: string): void {
  canvas.removeAttribute('style');
  canvas.width = FACE;
  canvas.height = FACE;
  const g = canvas.getContext('2d')!;
  const gold = g.createLinearGradient(0, 0, FACE, FACE);
  gold.addColorStop(0, '#FFC53D');
  gold.addColorStop(1, '#D5AA50');
  g.fillStyle = gold;
  g.fillRect(0, 0, FACE, FACE);
  g.fillStyle = '#0A0714';
  g.font = '800 150px Unbounded, Impact, sans-serif';
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.fillText(([...nick][0] ?? '?').toUpperCase(), FACE / 2, FACE / 2 + 8);
  if (!photo) return;
  const image = carregarFoto(photo);
  image.addEventListener('load', () => {
    const { naturalWidth: w, naturalHeight: h } = image;
    const side = Math.min(w, h);
    g.clearRect(0, 0, FACE, FACE);
    g.drawImage(image, (w - side) / 2, (h - side) / 2, side, side, 0, 0, FACE, FACE);
  });
}

/** Keeps a smaller copy of the last picture for the share card. */
export function guardarQuadroFinal(): void {
  const game = element<HTMLCanvasElement>('game');
  if (game.width === 0) return;
  state.quadroFinal = null;
  const { race, hero } = state;
  if (race && hero) semErro(() => paintPhotoFinish(race, hero));
  const scale = Math.min(1, WIDEST / game.width);
  const copy = document.createElement('canvas');
  copy.width = Math.round(game.width * scale);
  copy.height = Math.round(game.height * scale);
  copy.getContext('2d')?.drawImage(game, 0, 0, copy.width, copy.height);
  state.quadroFinal = copy;
}
