// Pictures that players and sponsors send. One is taken only when its bytes say that it is of the kind and size that was
// asked for, and it is served so that no browser takes it for anything else.
import { randomUUID } from 'node:crypto';
import { ReadableStream as Pieces } from 'node:stream/web';
import type { Answer } from './answers.ts';
import type { Query } from './database.ts';
import { Refusal } from './refusal.ts';
import { amongHome } from './turns.ts';
import { homeOf, lineOf, visitorOf } from './visitor.ts';

export const PICTURES = `create table if not exists pictures ( -- new columns: changes.ts
  id text primary key,
  kind text not null,
  data text not null
)`;

/** Stores a data URL; returns its id and bytes. */
export async function addPicture(query: Query, dataUrl: string, [width, height]: Size): Promise<{ id: string; bytes: number }> {
  const [, kind, data] = /^data:image\/(webp|jpeg);base64,([A-Za-z0-9+/]+=*)$/.exec(dataUrl) ?? [];
  if (!kind || !data) throw new Refusal('BAD_REQUEST', 'Use a PNG, JPG or WEBP image.');
  const bytes = Buffer.from(data, 'base64');
  const size = sizeOf(kind, bytes);
  if (!size) throw new Refusal('BAD_REQUEST', 'Could not read this image.');
  if (size[0] !== width || size[1] !== height) throw new Refusal('BAD_REQUEST', `The image must have ${width} × ${height} pixels.`);
  const id = randomUUID();
  await query('insert into pictures values ($1, $2, $3)', id, kind, data);
  return { id, bytes: bytes.length };
}

/**
 * Serves those that `column` names under `path`, for pages of every site and for ever: another picture gets another address.
 * Each is looked at again, since it may have been stored when less was refused.
 */
export const showPictures = (path: string, table: string, column: string): Answer => ({
  call: { method: 'GET', path: `${path}:id` },
  async give({ database, setup }, context) {
    const find = `select kind, data from pictures where id = $1 and exists (select 1 from ${table} where ${column} = $1)`;
    const home = homeOf(visitorOf(lineOf(context), setup.proxies));
    const id = context.req.param('id')!;
    const [picture] = await amongHome(home, () => database.read<{ kind: string; data: string }>(find, id));
    const bytes = Buffer.from(picture?.data ?? '', 'base64');
    if (!picture || !sizeOf(picture.kind, bytes)) return context.notFound();
    return context.body(Pieces.from(piecesOf(id, bytes)) as ReadableStream, 200, {
      'content-length': String(bytes.length),
      'content-type': `image/${picture.kind}`,
      'x-content-type-options': 'nosniff',
      'content-security-policy': "default-src 'none'; sandbox",
      'cache-control': 'public, max-age=31536000, immutable',
    });
  },
});

/** Bytes that a line takes at a time. */
const PIECE = 32_768;
/** Those that are on their way. */
const sending = new Map<string, { bytes: Buffer; lines: number }>();

/** Whoever asks for one on a thousand lines, and then takes nothing, has it kept once. */
function* piecesOf(id: string, bytes: Buffer): Generator<Buffer> {
  const sent = sending.get(id) ?? { bytes, lines: 0 };
  sending.set(id, sent);
  sent.lines++;
  bytes = sent.bytes;
  try {
    for (let at = 0; at < bytes.length; at += PIECE) yield bytes.subarray(at, at + PIECE);
  } finally {
    if (--sent.lines === 0) sending.delete(id);
  }
}

export type Size = readonly [width: number, height: number];

const sizeOf = (kind: string, bytes: Buffer): Size | null => (kind === 'webp' ? webpSize : jpegSize)(bytes);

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

/**
 * Goes from segment to segment up to the one that starts the picture. Some markers have no length behind them: read as one, the
 * next bytes would lead past what a browser sees. No camera and no canvas writes these there.
 */
function jpegSize(bytes: Buffer): Size | null {
  if (bytes.length < 4 || bytes.readUInt16BE(0) !== 0xffd8) return null;
  for (let at = 2; at + 9 < bytes.length && bytes[at] === 0xff; at += 2 + bytes.readUInt16BE(at + 2)) {
    const marker = bytes[at + 1]!;
    if (marker <= 1 || marker === 0xff || (marker >= 0xd0 && marker <= 0xd9)) return null;
    const starts = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (starts) return isQuick(bytes) ? [bytes.readUInt16BE(at + 7), bytes.readUInt16BE(at + 5)] : null;
  }
  return null;
}

/** Browsers go over the whole picture with each of its scans. Ten are many; a megabyte has room for 80,000, which take 12 s. */
function isQuick(bytes: Buffer): boolean {
  let scans = 0;
  for (let at = -2; scans <= MOST_SCANS; scans++) if ((at = bytes.indexOf(SCAN, at + 2)) < 0) return true;
  return false;
}
const SCAN = Buffer.from([0xff, 0xda]);
const MOST_SCANS = 20;
