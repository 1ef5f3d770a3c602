// Which addresses browsers may keep for good.
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';

/** Scripts, styles and typefaces are named by what they hold. */
export const PART = /^\/(parts\/[\w-]+|\w+-\w{8})\.(js|css|woff2?)$/;

/** Pictures only at addresses that the build has written down: a page of another release asks for what isn't here, and gets what is. */
export function keeper(built: string): (address: string) => boolean {
  const list = join(built, 'parts/pictures.json');
  let pictures = new Set<string>();
  let readAt = 0;
  return (address) => {
    if (!address.includes('?h=')) return PART.test(address);
    try {
      // The next release moves in while the server runs.
      const { mtimeMs } = statSync(list);
      if (mtimeMs !== readAt) pictures = new Set(JSON.parse(readFileSync(list, 'utf8')) as string[]);
      readAt = mtimeMs;
      return pictures.has(address);
    } catch {
      return false;
    }
  };
}
