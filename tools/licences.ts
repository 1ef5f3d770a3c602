// licences.txt of a build: whose work it contains, and on what terms.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Metafile } from 'esbuild';

/**
 * Credits for what no package folder accounts for: packagesIn finds only what lies under
 * node_modules, so these have to be kept up by hand.
 */
const DATA = `ZINKO VIREZ OVIV contains the work of others. Thank you.

MAP
The lines of the circuits: © OpenStreetMap contributors, Open Database License 1.0, https://www.openstreetmap.org/copyright
Those of this game are made from them and stand under the same licence.

HEIGHTS
Mapzen terrain tiles. SRTM, 3DEP, GMTED2010 and ETOPO1 data courtesy of the U.S. Geological Survey and NOAA.
Monza, Spa, Silverstone, Imola, Zandvoort: produced using Copernicus data and information funded by the European Union, EU-DEM layers.
Silverstone: © Environment Agency copyright and/or database right 2015. All rights reserved. Open Government Licence 3.0.

WEATHER
Weather data by Open-Meteo.com, https://open-meteo.com/, Creative Commons Attribution 4.0, where a race takes the real one.

FLAGS
Twemoji, © Twitter, Inc and other contributors, Creative Commons Attribution 4.0, https://creativecommons.org/licenses/by/4.0/

MUSIC
Played on samples of the MuseScore General bank, MIT licence.
`;

const RULE = `\n${'-'.repeat(100)}\n`;
/** A notice belongs to its licence. */
const TERMS = /^(licen[cs]e|copying|notice)/i;

export function licencesOf(builds: Metafile[]): string {
  /** Packages by the terms that they share. */
  const names = new Map<string, Set<string>>();
  for (const path of packagesIn(builds)) {
    const { name, version, license, author } = JSON.parse(readFileSync(join(path, 'package.json'), 'utf8'));
    const files = readdirSync(path).filter((file) => TERMS.test(file)).toSorted();
    // Carriage returns go, and blank ends too, or the same licence saved with other line endings
    // would be printed twice.
    const terms = files.map((file) => readFileSync(join(path, file), 'utf8').replaceAll('\r', '').trim()).join('\n\n');
    // package.json allows the author as an object with a name or as a plain string.
    const maker = author?.name ?? author;
    // Only a package without a licence file falls back on its package.json, as in "MIT, © Some
    // Name"; a missing half is left out along with its comma.
    const text = terms || [license, maker && `© ${maker}`].filter(Boolean).join(', ');
    names.set(text, (names.get(text) ?? new Set()).add(`${name} ${version}`));
  }
  const parts = [...names].map(([terms, packages]) => `${[...packages].join('\n')}\n\n${terms}\n`);
  return [DATA, ...parts].join(RULE);
}

/** Folders of all packages of which anything is in the built files. */
function packagesIn(builds: Metafile[]): string[] {
  const outputs = builds.flatMap((build) => Object.values(build.outputs));
  // An input that adds no bytes to an output was shaken out of it and needs no credit.
  const inputs = outputs.flatMap((output) => Object.entries(output.inputs).filter(([, { bytesInOutput }]) => bytesInOutput > 0));
  const folders = inputs.flatMap(([file]) => /^.*node_modules\/(@[^/]+\/)?[^/]+/.exec(file)?.[0] ?? []);
  return [...new Set(folders)].filter((folder) => existsSync(join(folder, 'package.json'))).toSorted();
}
