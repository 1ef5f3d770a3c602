// Players have the last release open while the next one comes: their pages still ask for its parts, and a larger build alone
// tells them to load anew.
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { WrongSetting } from '../server/environment.ts';
import { PART } from '../server/kept.ts';
import { BUILD } from '../shell/version.ts';

/** The parts of a release and of those before it, newest first. */
const LIST = 'parts/list.json';
/** Beside the scripts, the page by whose rules a table's race may still go on. */
const isKept = (file: string): boolean => PART.test(`/${file}`) || /^rules-\d+\.html$/.test(file);
/** One release may follow the other within a race's time. */
const KEPT = 3;
/** Stands in a site that has been served to the world. */
export const SERVED = 'served';

export interface LastRelease {
  build: string;
  parts: string[][];
  read(file: string): Promise<Buffer>;
  /** Players may have it open. */
  isOut: boolean;
}

/** `from` is the address of the running site or a folder that holds it. Without it the site that was built here last is meant, if there is one. */
export async function lastRelease(site: string, from?: string): Promise<LastRelease | null> {
  if (!from && !existsSync(`${site}/${LIST}`)) return null;
  const place = (from ?? site).replace(/\/*$/, '/');
  const load = async (file: string): Promise<Buffer> => {
    if (!/^https?:/.test(place)) return readFileSync(place + file);
    const answer = await fetch(place + file);
    if (!answer.ok) throw new Error(`${file}: ${answer.status}`);
    return Buffer.from(await answer.arrayBuffer());
  };
  const fail = ({ message, cause }: Error): never => {
    throw new WrongSetting(place, `holds no whole release of the game (${cause instanceof Error ? cause.message : message})`);
  };
  const read = (file: string): Promise<Buffer> => load(file).catch(fail);
  const json = (file: string): Promise<unknown> => load(file).then((text) => JSON.parse(String(text)) as unknown).catch(fail);
  const { build } = (await json('version.json')) as { build: string };
  const parts = (await json(LIST)) as string[] | string[][];
  // Once there was no more than one list.
  const isOne = (lists: typeof parts): lists is string[] => typeof lists[0] === 'string';
  return { build, parts: isOne(parts) ? [parts] : parts, read, isOut: Boolean(from) || existsSync(`${site}/${SERVED}`) };
}

/** Adds what pages of the last release may still ask for. */
export async function follow(site: string, last: LastRelease | null): Promise<void> {
  const own = filesOf(site).filter(isKept);
  const before = last?.parts ?? [];
  const isNew = String(own) !== String(before[0]);
  if (last?.isOut && isNew && Number(BUILD) <= Number(last.build)) {
    throw new WrongSetting('BUILD', `in shell/version.ts must be larger than ${last.build}: players have that build open, and hear of another one by its number alone`);
  }
  const kept = isNew ? [own, ...before].slice(0, KEPT) : before;
  for (const part of new Set(kept.flat())) {
    if (isKept(part) && !existsSync(`${site}/${part}`)) writeFileSync(`${site}/${part}`, await last!.read(part));
  }
  writeFileSync(`${site}/${LIST}`, JSON.stringify(kept));
}

/** Puts a finished site in another one's place, pages last: whatever a page asks for meanwhile is there. */
export function moveIn(next: string, site: string): void {
  const isPage = (file: string): boolean => /^\w+\.(html|json)/.test(file);
  const files = filesOf(next).sort((a, b) => Number(isPage(a)) - Number(isPage(b)));
  for (const file of files) {
    mkdirSync(dirname(`${site}/${file}`), { recursive: true });
    renameSync(`${next}/${file}`, `${site}/${file}`);
  }
  const moved = new Set(files);
  for (const file of filesOf(site)) if (!moved.has(file)) rmSync(`${site}/${file}`);
}

/** In the order of their names. */
const filesOf = (folder: string): string[] =>
  (readdirSync(folder, { recursive: true }) as string[])
    .filter((file) => statSync(`${folder}/${file}`).isFile())
    .map((file) => file.replaceAll('\\', '/'))
    .sort();
