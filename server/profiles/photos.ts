// Photos of players. A picture is taken only when its bytes say that it is the kind and size that the page sends, and it
// is served so that no browser takes it for anything else.
import { randomUUID } from 'node:crypto';
import type { Answer } from '../answers.ts';
import type { Query } from '../database.ts';
import { PHOTO_SIDE } from '../../protocol/profile.ts';
import { Refusal } from '../refusal.ts';

export const PHOTOS = `create table if not exists photos (
  id text primary key,
  kind text not null,
  data text not null
)`;

const PATH = '/api/perfil/foto/';

/** Under the server's base; empty without a photo. */
export const photoPath = (id: string | null): string => (id ? PATH + id : '');

/** Stores a data URL and returns its id. */
export async function addPhoto(query: Query, dataUrl: string): Promise<string> {
  const [, kind, data] = /^data:image\/(webp|jpeg);base64,([A-Za-z0-9+/]+=*)$/.exec(dataUrl) ?? [];
  if (!kind || !data) throw new Refusal('BAD_REQUEST', 'Use a PNG, JPG or WEBP image.');
  const size = (kind === 'webp' ? webpSize : jpegSize)(Buffer.from(data, 'base64'));
  if (size?.[0] !== PHOTO_SIDE || size[1] !== PHOTO_SIDE) throw new Refusal('BAD_REQUEST', 'Could not read this image.');
  const id = randomUUID();
  await query('insert into photos values ($1, $2, $3)', id, kind, data);
  return id;
}

export const showPhoto: Answer = {
  call: { method: 'GET', path: `${PATH}:id` },
  async give({ database }, context) {
    const find = 'select kind, data from photos where id = $1';
    const [photo] = await database.atomic((query) => query<{ kind: string; data: string }>(find, context.req.param('id')!));
    if (!photo) return context.notFound();
    return context.body(Buffer.from(photo.data, 'base64'), 200, {
      'content-type': `image/${photo.kind}`,
      'x-content-type-options': 'nosniff',
      'content-security-policy': "default-src 'none'; sandbox",
      // A new photo gets a new address.
      'cache-control': 'public, max-age=31536000, immutable',
    });
  },
};

type Size = [width: number, height: number];

/** Of a still picture. The container is named twice, then comes the first chunk, which tells the size in its own way. */
function webpSize(bytes: Buffer): Size | null {
  if (bytes.length < 30 || bytes.toString('latin1', 0, 4) !== 'RIFF' || bytes.toString('latin1', 8, 12) !== 'WEBP') return null;
  switch (bytes.toString('latin1', 12, 16)) {
    case 'VP8 ':
      return [bytes.readUInt16LE(26) & 0x3fff, bytes.readUInt16LE(28) & 0x3fff];
    case 'VP8L': {
      const bits = bytes.readUInt32LE(21);
      return [(bits & 0x3fff) + 1, ((bits >> 14) & 0x3fff) + 1];
    }
    case 'VP8X':
      return bytes[20]! & ANIMATED ? null : [bytes.readUIntLE(24, 3) + 1, bytes.readUIntLE(27, 3) + 1];
    default:
      return null;
  }
}
const ANIMATED = 2;

/** Goes from segment to segment up to the one that starts the picture. */
function jpegSize(bytes: Buffer): Size | null {
  if (bytes.length < 4 || bytes.readUInt16BE(0) !== 0xffd8) return null;
  for (let at = 2; at + 9 < bytes.length && bytes[at] === 0xff; at += 2 + bytes.readUInt16BE(at + 2)) {
    const marker = bytes[at + 1]!;
    const starts = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (starts) return [bytes.readUInt16BE(at + 7), bytes.readUInt16BE(at + 5)];
  }
  return null;
}
