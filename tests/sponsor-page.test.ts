// What sponsors' art does to a race, and the sums of the page that sells the boards.
import { beforeEach, expect, test, vi } from 'vitest';

const SERVER = 'https://game.test';

/** A module as a page at this address gets it. */
async function onPage<Module>(address: string, load: () => Promise<Module>): Promise<Module> {
  vi.resetModules();
  vi.stubGlobal('location', new URL(address));
  vi.stubGlobal('document', { getElementById: () => ({ textContent: JSON.stringify({ server: SERVER }) }) });
  return load();
}
const client = async (query = '') => (await onPage(`${SERVER}/${query}`, () => import('../scenery/boards/patrocinio.ts'))).patrocinio;

beforeEach(() => {
  vi.unstubAllGlobals();
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

const ART = '/api/patrocinio/arte/one';
const manifest = (ate = 0) => ({ versao: 1, pistas: { seoul: { 7: { arte: ART, ate }, 8: { arte: '.evil.test/x' }, 9: { arte: '/api/patrocinio/arte/../../x' }, 10: {} } } });

test('boards show what is paid for, also while the server is away, until its days are over', async () => {
  const ask = vi.fn(async () => Response.json(manifest(Date.now() + 100_000)));
  vi.stubGlobal('fetch', ask);
  const patro = await client();
  expect(patro.para('seoul')).toBeNull();
  await patro.estado.voando;
  expect(patro.para('seoul')).toEqual({ 7: { arte: SERVER + ART, px: null, ate: expect.any(Number) } });
  expect(patro.para('tokyo')).toBeNull();
  expect(ask).toHaveBeenCalledTimes(1);

  ask.mockRejectedValue(new TypeError('offline'));
  vi.advanceTimersByTime(60_001);
  expect(patro.para('seoul')).not.toBeNull();
  await patro.estado.voando;
  patro.para('seoul');
  expect(ask).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(40_000);
  expect(patro.para('seoul')).toBeNull();
});

test.each([
  ['los-angeles-07', SERVER + ART, { 7: { arte: SERVER + ART, previa: true } }],
  ['los-angeles-07', `https://other.test${ART}`, { 7: { arte: null, previa: true } }],
  ['los-angeles-07', `${SERVER}/api/patrocinio/arte/../../../logo.png`, { 7: { arte: null, previa: true } }],
  ['los-angeles', SERVER + ART, null],
])('a link to %s with the art %s', async (patro, arte, shown) => {
  vi.stubGlobal('fetch', async () => Response.error());
  const { para } = await client(`?patro=${patro}&arte=${encodeURIComponent(arte)}`);
  if (shown) expect(para('los-angeles')).toMatchObject(shown);
  else expect(para('los-angeles')).toBeNull();
  expect(para('seoul')).toBeNull();
});
