// What a driver needs beside the row in content/drivers.ts. In a race nobody would miss it: another driver's stands in, or nothing.
import { existsSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { GARAGE } from '../content/cars/cars.ts';
import { MOTORES } from '../content/cars/engines.ts';
import { CAST } from '../content/drivers.ts';
import { insideOf } from '../render/views/cockpit/pictures.ts';

const ASSETS = 'public/assets';
type Table = Record<string, object>;
const read = (file: string): Table => JSON.parse(readFileSync(file, 'utf8'));
const ofCars = (name: string): Table => read(`${ASSETS}/cars/${name}.json`);
const { tex, carros } = ofCars('rodas2d') as Record<string, Table>;
const turntable = read('content/cars/turntable.json') as Record<string, { photos: object }>;
/** Whoever stands farther to the right than the sheet of portraits reaches has none. */
const portraits = (readFileSync(`${ASSETS}/drivers/cards.webp`).readUInt16LE(26) & 0x3fff) / 380;

/** By the workshop that makes them: tables with a row for each driver, and files. */
const TABLES: Record<string, Record<string, Table>> = {
  cars: { atlas: ofCars('atlas'), baias: ofCars('baias'), emblemas: ofCars('emblemas'), rodas: ofCars('rodas')['carros'] as Table, rodas2d: carros!, 'rodas2d (tex)': tex! },
  cockpits: { cabins: read('content/cars/cabins.json'), maos: ofCars('maos'), piloto: ofCars('piloto'), volante3: ofCars('volante3') },
  'eye-level': { 'baia-capo': ofCars('baia-capo') },
  garage: { turntable },
};
function filesOf({ id, recorded, lines }: (typeof CAST)[number]): Record<string, string[]> {
  const inside = insideOf(id);
  const hood = inside.filter((file) => /capo|lancador/.test(file));
  const photos = Object.keys(turntable[id]?.photos ?? {}).filter((view) => view !== 'frente');
  return {
    cars: ['race', 'small'].map((size) => `cars/${id}_${size}.webp`).concat(`cars/emblema-${id}.webp`),
    cats: [`drivers/${id}.webp`],
    cockpits: inside.filter((file) => !hood.includes(file)),
    'eye-level': hood,
    garage: [`zinko/${id}.webp`, ...['frente', 'giro', 'grade'].map((kind) => `cars/${kind}-${id}.webp`), ...photos.map((view) => `cars/${id}-${view}.webp`)],
    voices: recorded ? Object.entries(lines).flatMap(([moment, texts]) => texts.map((_, i) => `voz/${id}_${moment}_${i}.mp3`)) : [],
  };
}

test.each(CAST)('$name has all that players see and hear of a driver', (driver) => {
  const { id, car } = driver;
  const missing = Object.entries(filesOf(driver)).flatMap(([workshop, files]) => {
    const rows = Object.entries(TABLES[workshop] ?? {}).filter(([, table]) => !table[id]).map(([name]) => `a row in ${name}.json`);
    const lacks = [...rows, ...files.filter((file) => !existsSync(`${ASSETS}/${file}`))];
    return lacks.length > 0 ? [`${id} lacks what "npm run art -- ${workshop}" makes: ${lacks.join(', ')}.`] : [];
  });
  if (CAST.indexOf(driver) >= portraits) missing.push(`${id} is not on the sheet of portraits that "npm run art -- cats" makes.`);
  if (GARAGE.find((row) => row.id === car)?.art !== id) missing.push(`${id} has no car: none in content/cars/cars.ts is "${car}" with the art "${id}".`);
  if (!MOTORES[car]) missing.push(`${id} has a car without an engine in content/cars/engines.ts.`);
  expect(missing).toEqual([]);
});
