// What players change about themselves: nickname and country once, the photo at any time, another nickname for a burn.
import { PAISES } from '../../protocol/countries.ts';
import { createProfile, PHOTO_SIDE, savePhoto } from '../../protocol/profile.ts';
import { messageOf } from '../../ui/attempt.ts';
import { RequestError } from '../../ui/request.ts';
import { T } from '../../ui/translate.ts';
import { wallet } from '../../wallet/connection.ts';
import { ask } from '../../wallet/server.ts';
import { askToBurn } from './burn-question.ts';
import { carregarPerfil, heldProfile, hold } from './held-profile.ts';
import { dizer } from './notice.ts';
import { ref } from './ref.ts';

const NICK = /^[\w-]{3,16}$/;
const RULE = '3 to 16 characters: letters, numbers, _ and -.';
const PICTURES = ['image/png', 'image/jpeg', 'image/webp'];
const MOST_BYTES = 15 * 1024 * 1024;

const good = (text: string): void => dizer(text, true);

/** One at a time: a second press while something is under way does nothing. */
let ocupado = false;

async function alone(change: () => Promise<string>, words = messageOf): Promise<void> {
  if (ocupado) return;
  ocupado = true;
  try {
    good(T(await change()));
  } catch (error) {
    dizer(T(words(error)));
  } finally {
    ocupado = false;
  }
}

export async function criar(typed: string, pais: string): Promise<void> {
  const nick = typed.trim();
  const country = PAISES.find((code) => code === pais);
  if (!NICK.test(nick)) return dizer(T(RULE));
  if (!country) return dizer(T('Choose your country of origin.'));
  await alone(async () => {
    hold(await ask(createProfile, { nick, pais: country, ref: ref.status().ref ?? '' }, good));
    return 'Profile created. Tap the photo to add yours.';
  }, updating);
}

/** A server that is silent, or too old for profiles, is being updated. */
function updating(error: unknown): string {
  const { status = -1, code = '' } = error instanceof RequestError ? error : {};
  return status === 0 || status === 404 || code === 'NOT_FOUND' ? T('The server is updating. Try again in a minute.') : messageOf(error);
}

/** The file itself never leaves the device. */
export async function lerFoto(file: File): Promise<void> {
  if (!PICTURES.includes(file.type)) return dizer(T('Use a PNG, JPG or WEBP image.'));
  if (file.size > MOST_BYTES) return dizer(T('Image too large.'));
  const photo = await shrink(file).catch(() => null);
  if (photo) await salvarFoto(photo);
  else dizer(T('Could not read this image.'));
}

/** The middle of a picture, as small as photos are shown. */
async function shrink(file: File): Promise<string> {
  const picture = new Image();
  picture.src = URL.createObjectURL(file);
  await picture.decode().finally(() => URL.revokeObjectURL(picture.src));
  const { naturalWidth: width, naturalHeight: height } = picture;
  const side = Math.min(width, height);
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = PHOTO_SIDE;
  const g = canvas.getContext('2d')!;
  g.imageSmoothingQuality = 'high';
  g.drawImage(picture, (width - side) / 2, (height - side) / 2, side, side, 0, 0, PHOTO_SIDE, PHOTO_SIDE);
  const webp = canvas.toDataURL('image/webp', 0.82);
  return webp.startsWith('data:image/webp') ? webp : canvas.toDataURL('image/jpeg', 0.85);
}

/** Null takes it away. */
export function salvarFoto(foto: string | null): Promise<void> {
  return alone(async () => {
    good(T('Saving photo…'));
    hold(await ask(savePhoto, { foto }, good));
    return 'Photo updated.';
  });
}

export function trocar(typed: string): void {
  const profile = heldProfile();
  const nick = typed.trim();
  if (!profile || ocupado) return;
  if (!NICK.test(nick)) return dizer(T(RULE));
  if (!wallet.address) return dizer(T('connect your wallet first'));
  const price = profile.trocaRaw;
  askToBurn(nick, price, () => void burnFor(nick, price));
}

const burnFor = (nick: string, price: bigint): Promise<void> =>
  alone(
    async () => {
      const { buyByBurning } = await import('../../wallet/payments/burn.ts');
      await buyByBurning({ kind: 'nick', what: { nick }, price }, good);
      await carregarPerfil();
      return 'Nickname changed.';
    },
    (error) => messageOf(error) || T('the burn did not go through'),
  );
