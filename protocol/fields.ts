// Fields that many calls share, each with what may stand in it.
import * as v from 'valibot';
import { DRIVERS } from '../content/drivers.ts';
import { QUEIMA } from '../content/prices.ts';

/** The largest amount that the chain can hold. */
const LARGEST = 2n ** 64n - 1n;

/** Base units. BigInt alone would also take "" and "0x10". */
export const Amount = v.pipe(
  v.union([v.pipe(v.string(), v.regex(/^\d{1,20}$/)), v.pipe(v.number(), v.safeInteger(), v.minValue(0))]),
  v.transform((amount) => BigInt(amount)),
  v.maxValue(LARGEST),
);
export const Address = v.pipe(v.string(), v.regex(/^[1-9A-HJ-NP-Za-km-z]{32,44}$/, 'not an address'));
export const Signature = v.pipe(v.string(), v.regex(/^[1-9A-HJ-NP-Za-km-z]{64,88}$/, 'not a signature'));
/** Ids and words that we made ourselves. */
export const Id = v.pipe(v.string(), v.minLength(1), v.maxLength(100));
/** Of a player: 3 to 16 letters, digits, "_" and "-"; blanks around it don't count. */
export const Nick = v.pipe(v.string(), v.trim(), v.regex(/^[\w-]{3,16}$/, '3 to 16 characters: letters, numbers, _ and -.'));
export const Driver = v.picklist(DRIVERS.map(({ id }) => id), 'no such driver');

const Level = v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(QUEIMA.maxNivel));
export const Levels = v.object({ engine: Level, tires: Level, armor: Level, nitro: Level });
export type Levels = v.InferOutput<typeof Levels>;

/** `RULES_VERSION` of a page or a table. Those of a release that told nobody had the 20th. */
export const Rules = v.optional(v.pipe(v.number(), v.integer()), 20);

/** Counts and amounts that may be missing read as nothing. */
export const Counted = v.optional(v.number(), 0);
export const Summed = v.optional(Amount, '0');

/** How many rows are asked for; a query can only carry it as text. */
export const Few = (most: number) =>
  v.optional(
    v.pipe(v.union([v.string(), v.number()]), v.transform(Number), v.integer(), v.minValue(1), v.transform((few) => Math.min(few, most))),
    most,
  );
