// Results on their way to the server: whatever happens to page, line and store, each arrives, and is told once.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RequestError, TOO_MANY } from '../ui/request.ts';

interface Page {
  send: ReturnType<typeof vi.fn>;
  told: string[];
  outbox: { keep(result: object): void; handIn(result: object): Promise<unknown> };
}

const MINUTE = 60_000;
const answer = async ({ raceId }: { raceId: string }): Promise<string> => `${raceId} counts`;
const no = (status: number, code = '', message = 'no') => () => Promise.reject(new RequestError(message, code, status));
const result = (raceId: string) => ({ raceId, log: { n: 1 } });

/** A page of its own, as a browser loads it: all share the store. */
async function open(...answers: ((result: { raceId: string }) => Promise<unknown>)[]): Promise<Page> {
  vi.resetModules();
  const told: string[] = [];
  vi.doMock('../ui/toast.ts', () => ({ toast: (text: string) => told.push(text) }));
  vi.doMock('../wallet/solana-config.ts', () => ({ solana: { SERVER: '/' } }));
  // A page knows the errors of its own modules.
  vi.doMock('../ui/request.ts', () => ({ RequestError, TOO_MANY }));
  const { outbox, startSending } = await import('../race/outbox.ts');
  const send = vi.fn(answer);
  for (const one of answers) send.mockImplementationOnce(one as typeof answer);
  const made = outbox('test', { send, tell: (_, words) => void told.push(String(words)) });
  startSending();
  return { send, told, outbox: made };
}

beforeEach(() => {
  vi.useFakeTimers();
  const store = Object.create({
    getItem: (key: string) => store[key] ?? null,
    setItem: (key: string, value: string) => void (store[key] = value),
    removeItem: (key: string) => void delete store[key],
  }) as Record<string, string>;
  vi.stubGlobal('localStorage', store);
  vi.stubGlobal('addEventListener', vi.fn());
  // Newer versions of Node.js have locks, which take real time.
  vi.stubGlobal('navigator', {});
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test.each([
  ['no line', no(0, 'NETWORK')],
  ['a server that breaks', no(500)],
  ['a server that knows nothing yet', no(503, 'NOT_YET')],
  ['a payment that is not final', no(409, 'PAGAMENTO_NAO_CONFIRMADO')],
  ['a session that has ended', no(401, 'SESSION_INVALID')],
  ['a part of the game that does not load', () => Promise.reject(new TypeError('Failed to fetch'))],
])('%s is no last word: the result goes again', async (_, failure) => {
  const page = await open(failure, failure, failure);
  const answered = page.outbox.handIn(result('race 1'));
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(await answered).toBe('race 1 counts');
  expect([page.send.mock.calls.length, page.told]).toEqual([4, ['No answer yet. Your result is kept here and will be sent again.']]);
  expect(Object.keys(localStorage)).toEqual([]);
});

test('a refusal is the last word', async () => {
  const page = await open(no(400, 'BAD_REQUEST', 'too slow'));
  await expect(page.outbox.handIn(result('race 1'))).rejects.toThrow('too slow');
  await vi.advanceTimersByTimeAsync(10 * MINUTE);
  expect([page.send.mock.calls.length, Object.keys(localStorage)]).toEqual([1, []]);
});

test('pages that were closed at the flag leave their results to the next ones, which tell each once and in order', async () => {
  const first = await open();
  first.outbox.keep(result('race 2'));
  await vi.advanceTimersByTimeAsync(5);
  first.outbox.keep(result('race 1'));
  vi.clearAllTimers();
  vi.setSystemTime(Date.now() + 3 * 24 * 60 * MINUTE);

  const tabs = [await open(), await open()];
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(tabs.flatMap(({ told }) => told)).toEqual(['race 2 counts', 'race 1 counts']);
  expect(Object.keys(localStorage)).toEqual([]);
});

test('a full store keeps no result from the server', async () => {
  Object.getPrototypeOf(localStorage).setItem = () => {
    throw new DOMException('full', 'QuotaExceededError');
  };
  const page = await open(no(0));
  const answered = page.outbox.handIn(result('race 1'));
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(await answered).toBe('race 1 counts');
});
