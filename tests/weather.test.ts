// The weather of a race, whatever the address, the store and the forecast service say.
import { afterEach, expect, test, vi } from 'vitest';
import { standIn } from './stand-in.ts';

const HOUR = 3_600_000;
/**
 * Readings are keyed by circuit, and `dia: 0` is night, so a row that uses this one expects
 * 'tempestade' and true.
 */
const STORM = { spa: { clima: 'tempestade', dia: 0 } };

// Each test imports the weather modules afresh. Without `resetModules` the next import would
// return the same instance, with whatever it remembers of the previous test's readings and
// requests.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.resetModules();
});

/** An answer for eight circuits of which Spa is the third. */
const answer = (current: unknown): string => JSON.stringify(Array.from({ length: 8 }, (_, i) => (i === 2 ? { current } : {})));

interface World {
  search?: string;
  /** Age in milliseconds of the stored readings, and the readings. */
  stored?: [age: number, dados: unknown];
  /** What the forecast service says; nothing at all unless given. */
  says?: string;
}

/**
 * The globals are stubbed before the imports, so that the modules find them even while they load.
 * The refresh is awaited, so what a test then chooses rests on a request that has already been
 * answered or has failed.
 */
async function openWeather({ search = '', stored, says }: World) {
  // The age is subtracted from now, so a negative one lies ahead: `-HOUR` is stamped an hour into
  // the future.
  const record = stored && JSON.stringify({ t: Date.now() - stored[0], dados: stored[1] });
  // Throwing a TypeError is how `fetch` reports a failed connection. Any given text comes with
  // status 200, so '<html>' has to be refused for its content.
  const ask = vi.fn(async (_address: string) => {
    if (says === undefined) throw new TypeError('no answer');
    return new Response(says);
  });
  vi.stubGlobal('location', { search, origin: 'https://game.example' });
  vi.stubGlobal('document', { getElementById: () => ({ textContent: '{"weather":"/"}' }) });
  // `getItem` answers every key with the same record, and `setItem` forgets, so a new answer can
  // reach the choice only through the modules' memory.
  vi.stubGlobal('localStorage', { getItem: () => record ?? null, setItem: () => {} });
  vi.stubGlobal('fetch', ask);
  const { climaRealAtualiza } = await import('../scenery/weather/live.ts');
  const { escolherClima, noiteReal } = await import('../scenery/weather/choose.ts');
  await climaRealAtualiza();
  return { ask, escolherClima, noiteReal };
}

// The last column counts requests and so tells fresh from merely usable: a reading of a second ago
// asks nothing, one of two hours is used although a request fails, one of four hours is dropped.
test.each<[string, World, string, boolean, number]>([
  ['rain and night at the circuit', { says: answer({ weather_code: 66, is_day: 0 }) }, 'chuva', true, 1],
  ['the address before the circuit', { search: '?clima=neve&noite=0', says: answer({ weather_code: 63, is_day: 0 }) }, 'neve', false, 1],
  ['an unknown name in the address', { search: '?clima=constructor', says: answer({ weather_code: 2, cloud_cover: 71 }) }, 'nublado', false, 1],
  ['a reading without a code', { says: answer({ is_day: 0 }) }, 'sol', true, 1],
  ['no answer', {}, 'sol', false, 1],
  ['an answer that is a web page', { says: '<html>' }, 'sol', false, 1],
  ['an answer of another shape', { says: answer('rain') }, 'sol', false, 1],
  ['a reading of a moment ago', { stored: [1000, STORM] }, 'tempestade', true, 0],
  ['a reading of two hours ago, and no new one', { stored: [2 * HOUR, STORM] }, 'tempestade', true, 1],
  ['a reading of four hours ago', { stored: [4 * HOUR, STORM] }, 'sol', false, 1],
  ['a reading from the future', { stored: [-HOUR, STORM] }, 'sol', false, 1],
  ['a stored name that every object has', { stored: [0, { spa: { clima: 'toString' } }] }, 'sol', false, 0],
  ['a broken store', { stored: [0, 'spa'] }, 'sol', false, 1],
  ['requests switched off', { search: '?clima=aleatorio' }, 'sol', false, 0],
])('%s', async (_, world, clima, night, questions) => {
  const { ask, escolherClima, noiteReal } = await openWeather(world);
  // With only 'sol' in the list, any other name must come from the address or from a reading.
  expect(escolherClima(['sol'], 'spa').nome).toBe(clima);
  expect(noiteReal('spa')).toBe(night);
  expect(ask).toHaveBeenCalledTimes(questions);
});

// The choices fall at minutes 1, 4 and 9 after the failure and ask nothing; the one at minute 14
// asks again.
test('who gets no answer asks again later, not in every race', async () => {
  vi.useFakeTimers();
  const { ask, escolherClima } = await openWeather({});
  for (const minutes of [1, 3, 5]) {
    vi.advanceTimersByTime(minutes * 60_000);
    escolherClima(['sol'], 'spa');
  }
  expect(ask).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(5 * 60_000);
  escolherClima(['sol'], 'spa');
  expect(ask).toHaveBeenCalledTimes(2);
  // `afterEach` doesn't bring back the real clock.
  vi.useRealTimers();
});

// Each pair is a value of `Math.random` and the name it must give. In the second list 0.49 is
// still 'chuva' and 0.51 is 'sol'; 'garoa' alone doesn't fill the range, as 0.2 gives 'sol'; and
// 'neve' and 'tempestade' aren't drawn even at 0.
test.each([
  [['sol', 'sol', 'nublado'], [0.1, 'sol'], [0.999, 'sol']],
  [['nublado', 'garoa', 'chuva', 'sol'], [0.24, 'nublado'], [0.39, 'garoa'], [0.49, 'chuva'], [0.51, 'sol']],
  [['garoa'], [0.1, 'garoa'], [0.2, 'sol']],
  [['neve', 'tempestade'], [0, 'sol']],
] as [string[], ...[number, string][]][])('the draw over %j', async (list, ...draws) => {
  const { escolherClima } = await openWeather({});
  for (const [draw, nome] of draws) {
    vi.spyOn(Math, 'random').mockReturnValue(draw);
    expect(escolherClima(list, 'spa').nome).toBe(nome);
  }
});

test('the server asks for everybody, once in ten minutes, and no page sees its key', async () => {
  const asked: string[] = [];
  const service = await standIn(({ url }, response) => {
    asked.push(url!);
    // The address is noted first, so length 2 means the second request. That one is refused with
    // its own address, key included, in the body, to show whether the key reaches the log.
    response.writeHead(asked.length === 2 ? 429 : 200).end(asked.length === 2 ? `{"reason":"${url}"}` : answer({ weather_code: 95 }));
  });
  const { openServer } = await import('./server-fixture.ts');
  const { forecastAt, FORECAST } = await import('../protocol/weather.ts');
  const api = await openServer({ weather: `${service}/v1/forecast?apikey=SECRET` });
  expect(JSON.stringify(api.game.settings)).toMatch(/"weather":"\/"(?!.*SECRET)/);
  const ask = async (): Promise<string> => (await api.fetch(new Request(forecastAt(`https://game.example${FORECAST}`)))).text();
  expect(await Promise.all([ask(), ask()])).toEqual([answer({ weather_code: 95 }), answer({ weather_code: 95 })]);
  // One entry for two simultaneous questions: they share a request, which lists the circuits'
  // coordinates together.
  expect(asked).toEqual([expect.stringMatching(/^\/v1\/forecast\?apikey=SECRET&latitude=30.1328,-23.7036,.*&longitude=-97.6411,.*&timezone=auto$/)]);

  const log = vi.spyOn(console, 'error').mockReturnValue();
  // Read before the spy is set, as the replacement would otherwise call itself. 601 seconds is
  // just past the ten minutes.
  const now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now + 601_000);
  // The elements are evaluated in order, so the length is read after both questions. It stays at
  // 2: a failure too is kept for a while, not asked again at once.
  expect([await ask(), await ask(), asked.length, log.mock.calls.flat().join(' ')]).toEqual(['null', 'null', 2, expect.not.stringContaining('SECRET')]);
});
