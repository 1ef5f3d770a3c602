// Checks the finished car files against each other: names, picture sizes, places inside the pictures, total size.
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';

const LIMIT = 12_000_000;
const KEYS = ['muzzo', 'whale', 'mev', 'luna', 'ronin', 'paws'];

type Pair = [number, number];
type Box = [number, number, number, number];
interface Frame { file: string; w: number; h: number; ax: number; ay: number; apx: number; apy: number; bocais?: Pair[] }
interface Wheel { c: Pair; so?: 1; o?: Pair; b?: Box; m?: Box }
interface Bay { o: Pair; f: Pair }
type Poses<T> = Record<string, T>;

/** Width and height of a WebP or PNG file. */
function pictureSize(path: string): Pair {
  const d = readFileSync(path);
  if (d.toString('latin1', 1, 4) === 'PNG') return [d.readUInt32BE(16), d.readUInt32BE(20)];
  const kind = d.toString('latin1', 12, 16);
  if (kind === 'VP8X') return [d.readUIntLE(24, 3) + 1, d.readUIntLE(27, 3) + 1];
  if (kind === 'VP8L') return [(d.readUInt32LE(21) & 0x3fff) + 1, ((d.readUInt32LE(21) >> 14) & 0x3fff) + 1];
  return [d.readUInt16LE(26) & 0x3fff, d.readUInt16LE(28) & 0x3fff];
}

/** What is wrong with the car files in a folder; empty when all is well. */
export function problems(folder: string): string[] {
  const wrong: string[] = [];
  const expect = (good: boolean, what: string) => { if (!good) wrong.push(what); };
  const table = (name: string) => JSON.parse(readFileSync(join(folder, name), 'utf8'));
  const size = (name: string): Pair => {
    if (existsSync(join(folder, name))) return pictureSize(join(folder, name));
    wrong.push(`${name} is missing`);
    return [0, 0];
  };
  const inside = ([x, y]: Pair, [w, h]: Pair, slack = 0) => x >= -slack && y >= -slack && x <= w + slack && y <= h + slack;
  const boxInside = ([x, y, w, h]: Box, area: Pair) => w > 0 && h > 0 && inside([x, y], area) && inside([x + w, y + h], area);

  const atlas: Record<string, { frames: Frame[]; headReal: number[]; headings: number[]; maxW: number }> = table('atlas.json');
  expect(Object.keys(atlas).join() === [...KEYS, ...KEYS.map((k) => `${k}_b`)].join(), 'atlas.json lists other sets');
  for (const [key, set] of Object.entries(atlas)) {
    expect(set.frames.length === 18 && set.headReal.length === 18 && set.headings.length === 18 && set.maxW > 0, `${key} has no 18 poses`);
    set.frames.forEach((f, i) => {
      const name = `${key.replace('_b', '')}_${String(i).padStart(2, '0')}${key.endsWith('_b') ? 'b' : ''}.webp`;
      const [w, h] = size(f.file);
      expect(f.file === name && w === f.w && h === f.h, `${name} is ${w} x ${h}, the catalogue says ${f.file} ${f.w} x ${f.h}`);
      expect(inside([f.ax, f.ay], [w, h]) && f.apy > 0, `${name}: anchor outside`);
      expect((f.bocais ?? []).every((p) => inside(p, [w, h], 6)), `${name}: exhaust outlet outside`);
    });
  }

  const contacts: Record<string, Poses<{ r: number[]; f: number[] }>> = table('rodas.json').carros;
  const wheels = table('rodas2d.json');
  const [texture, holes] = [size(wheels.texFile), size(wheels.furoFile)];
  const emblems: Record<string, { tpl: Pair; poses: Poses<Box> }> = table('emblemas.json');
  const bays: Record<string, { km: number; poses: Poses<Bay> }> = table('baias.json');
  for (const key of KEYS) {
    const frames = atlas[key]?.frames ?? [];
    const area = (i: string): Pair => [frames[+i]?.w ?? 0, frames[+i]?.h ?? 0];
    for (const i of [1, 2, 3, 4, 5, 6, 7, 10, 11, 12, 13, 14, 15, 16]) {
      const pose = contacts[key]?.[i];
      expect(!!pose && [pose.r, pose.f].every((c) => c.length >= 9 && inside([c[7]!, c[8]!], area(String(i)))), `rodas.json: ${key} ${i}`);
    }
    for (const [x, y] of Object.values(wheels.tex[key] ?? { none: [-1, -1] }) as Pair[]) {
      expect(boxInside([x, y, wheels.ts, wheels.ts], texture), `rodas2d.json: texture cell of ${key}`);
    }
    for (const [i, pose] of Object.entries((wheels.carros[key] ?? {}) as Poses<{ r: Wheel; f: Wheel }>)) {
      for (const q of [pose.r, pose.f]) {
        const cut = q.so === 1 || (!!q.m && !!q.o && !!q.b && boxInside(q.m, holes) && boxInside(q.b, area(i)) && boxInside([...q.o, q.m[2], q.m[3]], area(i)));
        expect(cut && inside(q.c, area(i)), `rodas2d.json: ${key} ${i}`);
      }
    }
    expect(size(`emblema-${key}.webp`)[0] >= (emblems[key]?.tpl[0] ?? Infinity), `emblemas.json: ${key}`);
    for (const [i, [x, y]] of Object.entries(emblems[key]?.poses ?? {})) expect(inside([x, y], area(i)), `emblemas.json: ${key} ${i}`);
    size(key === 'muzzo' ? 'baia-faixa-muzzo.webp' : `baia-faixa-muzzo-${key}.webp`);
    for (const [i, { o }] of Object.entries(bays[key]?.poses ?? {})) {
      const f = frames[+i];
      expect(!!f && inside([o[0] + f.ax, o[1] + f.ay], area(i)), `baias.json: ${key} ${i}`);
    }
  }
  expect(table('lancador.json').muzzo?.missil?.length === 3, 'lancador.json has no missile');
  const total = readdirSync(folder).reduce((sum, name) => sum + statSync(join(folder, name)).size, 0);
  expect(total < LIMIT, `the folder holds ${total} bytes`);
  return wrong;
}
