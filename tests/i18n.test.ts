// Translations: which language, which words, and that a translated line still says all that it should.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { ITENS, TEMA } from '../screens/intro/track-themes.ts';
import { dados } from '../screens/city/city-themes.ts';
import { GARAGE } from '../content/cars/cars.ts';
import { MOTORES } from '../content/cars/engines.ts';
import { content } from '../content/content.ts';
import { CAST } from '../content/drivers.ts';
import { dictionary, LANGUAGES, TRANSLATED, type Words } from '../i18n/languages.ts';
import { BARKS, BARKS_PADRAO, LINES } from '../race/events/lines.ts';
import { messageOf } from '../ui/attempt.ts';

const languages = await Promise.all(
  TRANSLATED.map(async (id) => ({ id, ...LANGUAGES[id], words: ((await import(`../i18n/languages/${id}.ts`)) as { words: Words }).words })),
);
/** Every text that any language has words for, and the part where the first one has it. */
const known = new Map<string, keyof Words>();
for (const { words } of languages.toReversed()) {
  for (const part of Object.keys(words) as (keyof Words)[]) for (const english of Object.keys(words[part])) known.set(english, part);
}

const sourcesIn = (rooms: readonly string[]): string[] =>
  rooms
    .flatMap((room) => readdirSync(room, { recursive: true, encoding: 'utf8' }).map((file) => `${room}/${file}`))
    .filter((file) => /\.(ts|html)$/.test(file))
    .map((file) => readFileSync(file, 'utf8'));
const SCREENS = ['audio', 'race', 'render', 'scenery', 'screens', 'shell', 'ui', 'wallet'];

/** The engine as a page with this stored language and this browser gets it. */
async function engine(stored: string | null, browser = 'en-GB') {
  vi.resetModules();
  vi.stubGlobal('ZNK_I18N_EXTRA', undefined);
  vi.stubGlobal('navigator', { language: browser });
  vi.stubGlobal('localStorage', { getItem: () => stored });
  const { i18n } = await import('../i18n/i18n.ts');
  await (await import('../i18n/language.ts')).fetchWords(i18n.idioma());
  return i18n;
}

beforeEach(() => vi.unstubAllGlobals());

test.each([
  ['ko', 'pt-BR', 'ko'],
  ['xx', 'pt-BR', 'pt'],
  [null, 'zh-TW', 'zh'],
  [null, 'xx-XX', 'en'],
])('stored %s in a browser that speaks %s gives %s', async (stored, browser, language) => {
  expect((await engine(stored, browser)).idioma()).toBe(language);
});

test('a lookup forgives white space and nothing else', async () => {
  const { t } = await engine('pt');
  expect(['PAUSED', ' PAUSED  ', 'Paused', 'constructor', '', 7 as unknown as string].map(t)).toEqual([
    'PAUSADO', ' PAUSADO  ', 'Paused', 'constructor', '', 7,
  ]);
  expect((await engine('en')).t('PAUSED')).toBe('PAUSED');
});

test('a refusal is translated whatever amounts it names', async () => {
  vi.stubGlobal('ZNK_I18N', await engine('pt'));
  const told = messageOf(new Error('This costs 10,000 $MUZZO, and your wallet is 9,000.5 $MUZZO short.'));
  expect(told).toBe('Isto custa 10,000 $MUZZO, e faltam 9,000.5 $MUZZO na sua carteira.');
});

/** No screen says these today. */
const UNSAID = [
  'CASH', 'HEALTH', 'NEXT · ZINKO GARAGE', 'NEXT · THE FICHA', 'THE FICHA', 'Quitting a paid race forfeits the ficha. That is the deal.',
  'RESULTS', 'STEERING:', 'BRING A ZINKO ·', 'LANGUAGE', 'GREEN LIGHT - GO!', "THEY'RE OFF!",
];

/** Figures and names are put in where a text is said, and the page's own notices are Portuguese. */
function noLongerSaid(): string[] {
  const said = sourcesIn([...SCREENS, 'content', 'protocol', 'server', 'public']).join('\n').replaceAll(/\\(['"])/g, '$1');
  const { markup } = languages.find(({ id }) => id === 'pt')!.words;
  const isSaid = (text: string): boolean => text.split(/\{\w+\}|[\d🎥]/u).every((piece) => said.includes(piece));
  return [...known.keys()].filter((text) => !isSaid(text) && !isSaid(markup[text] ?? text) && !UNSAID.includes(text));
}

const forgotten = noLongerSaid();

describe.each(languages)('$name', ({ id, words }) => {
  test('has words for what English says, each once, and a flag', () => {
    const own = Object.values(words).flatMap((texts) => Object.keys(texts));
    expect({
      missing: [...known].filter(([text, part]) => !Object.hasOwn(words[part], text) && !forgotten.includes(text)).map(([text, part]) => `${part}: ${text}`),
      twice: own.filter((text, at) => own.indexOf(text) !== at),
      noLongerSaid: own.filter((text) => forgotten.includes(text)),
      flag: existsSync(`public/assets/ui/flag-${id}.svg`),
    }).toEqual({ missing: [], twice: [], noLongerSaid: [], flag: true });
  });

  test('every line keeps its placeholders, its ticker and its edges', () => {
    const marks = (text: string): string[] => (text.match(/\{\w+\}|%[sn]|\$MUZZO|^\s|\s$/g) ?? []).toSorted();
    expect(Object.entries(dictionary(words)).filter(([english, text]) => !text || String(marks(text)) !== String(marks(english)))).toEqual([]);
  });
});

test('whatever races and circuits say has words', () => {
  const spoken = [
    ...Object.values(BARKS).flatMap((moments) => Object.values(moments).flat()),
    ...Object.values(BARKS_PADRAO).flat(),
    ...Object.values(LINES).flat(),
    ...Object.values(dados).flatMap(({ tipo, frase, lema }) => [tipo, frase, lema]),
    ...Object.values(TEMA).flatMap(({ lema, dica }) => [lema, dica]),
    ...ITENS.flatMap(({ n, d }) => [n, d]),
    ...CAST.flatMap(({ tag, bio, taunts, identity }) => [tag, bio, ...taunts, identity.apelido, identity.lema, ...identity.traits]),
    ...GARAGE.map(({ klass }) => klass),
    ...Object.values(MOTORES).flatMap(({ name: _name, ...engine }) => Object.values(engine)),
    ...Object.values(content.MODES).flatMap(({ desc, field }) => [desc, `${field} racers`]),
  ];
  expect(spoken.filter((text) => !known.has(text))).toEqual([]);
});

/** The texts between the brackets of each call of the translator, but for those that only choose one. */
function textsForTranslator(source: string): string[] {
  const texts: string[] = [];
  for (const { index } of source.matchAll(/\bT\(/g)) {
    let depth = 0;
    for (const [token, single, double] of source.slice(index + 1).matchAll(/'((?:[^'\\]|\\.)*)'|"((?:[^"\\]|\\.)*)"|`[^`]*`|[()]/g)) {
      if (token === '(') depth++;
      if (token === ')' && --depth === 0) break;
      const text = (single ?? double)?.replaceAll(/\\(.)/g, '$1');
      if (text !== undefined && /\p{L}{2}/u.test(text)) texts.push(text);
    }
  }
  return texts;
}

test('every refusal of the server has words', () => {
  // Pages tell these in words of their own, or never cause them.
  const unheard = ['TOO_LONG', 'JA_ENVIADA', 'COTACAO_MUDOU', 'COTACAO_INDISPONIVEL', 'PLACA_INDISPONIVEL', 'Whose garage?', 'Este link ja foi usado em outra corrida.'];
  const said = sourcesIn(['server']).flatMap((source) => [
    ...source.matchAll(/(?:Refusal\((?:'(\w+)'|[^',]+), |notYet\(|refused\(|\{ no: |motivo: )'((?:[^'\\]|\\.)*)'/g),
  ]);
  expect(said.length).toBeGreaterThan(60);
  const missing = said.filter(([, code = '', text = '']) => !unheard.includes(code) && !unheard.includes(text) && !known.has(text));
  expect(missing.map(([, , text]) => text)).toEqual([]);
});

test('every text that a screen hands to the translator has words', () => {
  // A step's, a mode's or a placeholder's name beside the texts that it chooses between.
  const names = ['breve', 'cancelado', 'esperar', '{code}'];
  const missing = sourcesIn(SCREENS).flatMap(textsForTranslator).filter((text) => !known.has(text));
  expect(missing.filter((text) => !names.includes(text))).toEqual([]);
});

/** Names, what is said in English to everybody, and what no player reads. */
const NAMES = [
  'Zinko Virez Oviv', 'ZINKO VIREZ OVIV', 'ZNK SYSTEM', 'MUZZO CAT · $MUZZO · SOLANA', 'REAL $MUZZO.', 'FULL HD', 'SCAN TO PLAY', 'RPC ERR',
  'ESC', 'SPACE', '@ZINKO ON X', '$MUZZO TOKEN', '👤 PROFILE', 'Chakra Petch', 'Unbounded, Impact, sans-serif', 'The player has gone.',
];

test('whatever reads like a label or a sentence has words, however it comes to the translator', () => {
  const advice = 'each needs words in every file of i18n/languages; a name, or what no player reads, belongs in NAMES';
  const code = sourcesIn(['race', 'screens', 'shell', 'ui']).join('\n').replaceAll(/\/\*[^]*?\*\/|(^|\s)\/\/ .*/gm, '');
  const texts = [...code.matchAll(/'((?:[^'\\\n]|\\.)+)'|"([^"\n]+)"/g)].map(([, single, double]) => (single ?? double)!.replaceAll(/\\(.)/g, '$1'));
  const isSaid = (text: string): boolean => /^[A-Z][\p{L}'$]+[,.!?:]? [\p{L}$&]/u.test(text);
  expect(texts.filter((text) => isSaid(text) && !known.has(text) && !NAMES.includes(text)), advice).toEqual([]);

  const markup = readFileSync('public/index.html', 'utf8').replaceAll(/<(script|style|svg)\b[^]*?<\/\1>|<(\w+)[^>]* data-no-i18n[^]*?<\/\2>/g, '<i>');
  const portuguese = Object.values(languages.find(({ id }) => id === 'pt')!.words.markup);
  const shown = [...markup.matchAll(/>([^<]*\p{L}{2}[^<]*)</gu)].map(([, text]) => text!.trim());
  expect(shown.filter((text) => !known.has(text) && !portuguese.includes(text) && !NAMES.includes(text)), advice).toEqual([]);
});

test('texts name the prices that are asked', () => {
  const { QUEIMA, VEICULO, TROCA_NICK_RAW, MUZZO_BONUS } = content;
  const tokens = (raw: number | string): string => (Number(raw) / 1e6).toLocaleString('en-US');
  const car = tokens(QUEIMA.porNivel * QUEIMA.maxNivel * QUEIMA.chaves.length);
  const named = [
    `${car} $MUZZO the whole car · ${tokens(QUEIMA.porNivel)} per level`,
    `${car} $MUZZO the whole car · lasts 24 h · this car only`,
    `this car only · another driver is another ${car}`,
    `This car only. Another driver is another ${car}.`,
    `Arcade and $MUZZO tables need a vehicle you own. Claim this one for free; more cost ${tokens(VEICULO.precoRaw)} $MUZZO each.`,
    `The nickname is permanent: changing it later burns ${tokens(TROCA_NICK_RAW)} $MUZZO.`,
    `Burn ${tokens(TROCA_NICK_RAW)} $MUZZO forever to change your nickname to`,
    `+${tokens(MUZZO_BONUS.porItemRaw)} $MUZZO each, if you win a ranked race and share it.`,
  ];
  expect(named.filter((text) => !known.has(text))).toEqual([]);
});
