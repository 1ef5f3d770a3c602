// The dialog of a stake table without its picture: which step follows, who sits where, amounts, levels; and the raise round.
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { TableSeat, TableState } from '../protocol/tables.ts';
import { fmt, multiple, paraRaw, paraTokens } from '../screens/tables/amounts.ts';
import { agree, coverRange, deal, fmt as shortOf, parseNum, raise, ratio } from '../screens/tables/raise-round.ts';
import { ending, hear, names, passoDe, read, zerar, type TableDialogState } from '../screens/tables/steps.ts';
import { turboClique, turboCusto, turboEscolha, turboMax } from '../screens/tables/turbo.ts';
import { RULES_VERSION } from '../sim/header.ts';
import { RequestError } from '../ui/request.ts';
import { isRefused } from '../wallet/payments/stake-entry.ts';

const seat = (slot: number, more: Partial<TableSeat> = {}): TableSeat => ({ slot, piloto: 'muzzo', status: 'reservado', aceitou: null, ...more });
const table = (status: string, jogadores = [seat(0), seat(1)]): TableState => ({
  id: 'T', status, regras: RULES_VERSION, jogadores, capacidade: 2, faltam: 0, prazoEntrada: null, baseRaw: 10_000_000_000n, proposta: null,
});
/**
 * A fresh dialog that already belongs to table T, the id that table() gives.
 */
const opening = (more: Partial<TableDialogState> = {}): TableDialogState => ({ ...zerar({ modo: 'duel' }, 'muzzo', 'sentar'), mesaId: 'T', ...more });

describe('the step', () => {
  // No table yet means taking a seat. While the table collects, it depends on whether the own seat
  // is paid, and a status the page does not know makes it wait.
  test.each([
    [null, false, 'sentar'],
    ['aberta', false, 'esperarGrade'],
    ['negociando', false, 'negociar'],
    ['cobrando', false, 'pagar'],
    ['cobrando', true, 'esperar'],
    ['whatever comes', false, 'esperar'],
  ])('at a table that is %s, paid: %s', (status, paid, step) => {
    expect(passoDe(status === null ? null : table(status), paid)).toBe(step);
  });

  test('goes by the own seat, which two drivers of one car do not share', () => {
    const mesa = table('cobrando', [seat(0, { status: 'pago' }), seat(1)]);
    // Both seats hold the same car, so just the slot can tell them apart: seat 0 has paid and
    // waits, seat 1 still has to pay. Without a slot no seat is one's own, and the page waits.
    const steps = [0, 1, null].map((slot) => {
      const state = opening({ slot });
      read(state, mesa);
      return state.passo;
    });
    expect(steps).toEqual(['esperar', 'pagar', 'esperar']);
  });

  test.each([{ ocupado: true }, { confirmando: true }])('stays while money is on its way: %o', (busy) => {
    const state = opening({ passo: 'pagar', slot: 0, ...busy });
    // The table already shows the seat as paid, which would otherwise move the dialog on to
    // waiting.
    read(state, table('cobrando', [seat(0, { status: 'pago' })]));
    expect(state.passo).toBe('pagar');
  });

  test('ends with a table that has', () => {
    // A table whose race is running has not ended, hence null.
    expect(['cancelada', 'encerrada', 'correndo'].map((status) => ending(table(status)))).toEqual([
      'The table expired. Your $MUZZO comes back whole.', 'The race at this table is over.', null,
    ]);
    expect(ending({ ...table('cancelada'), semLugar: true })).toMatch('Your seat is free again');
  });
});

test('players without a nickname are numbered where they drive the same car', () => {
  const perfil = { nick: 'Ana', pais: 'BR', foto: '' };
  // Ana drives the same car and uses up number 2, though her nickname is shown instead; so the
  // last seat is 3. A car that nobody shares gets no number.
  expect(names([seat(0), seat(1, { piloto: 'luna' }), seat(2, { perfil }), seat(3)])).toEqual(['MUZZO 1', 'LUNA', 'Ana', 'MUZZO 3']);
});

test('of the chat the last 60 lines stay', () => {
  const state = opening();
  hear(state, Array.from({ length: 61 }, (_, i) => ({ piloto: 'luna', texto: String(i) })), 61);
  expect([state.falas.length, state.falas[0]?.texto, state.ultimaFala]).toEqual([60, '1', 61]);
});

test('amounts', () => {
  const raw = [10_000_000_000n, 12_500_000_000n, 1_250_000_000_000n, 2_500_000n, 999_999_990_000n, 'x'];
  // Raw amounts have six decimals. The unit is chosen before rounding, which is why just under a
  // million reads 1000k and not 1M. What is no number comes back as it is.
  expect(raw.map(fmt)).toEqual(['10k', '12.5k', '1.25M', '2.5', '1000k', 'x']);
  // Anything but digits is dropped, so 1a2 means 12 tokens, and an empty field means 0.
  expect(['1a2', '12345678901', ''].map(paraRaw)).toEqual([12_000_000n, 12_345_678_901_000_000n, 0n]);
  // Parts of a token are cut off, not rounded. A base of zero is caught first, because dividing a
  // bigint by zero throws.
  expect([paraTokens(1_999_999n), multiple(25n, 10n), multiple(0n, 10n), multiple(1n, 0n)]).toEqual([1n, '2.5x', '0x', '0x']);
});

test('only the server\'s last word on a payment lets the page forget it', () => {
  const answers: [status: number, code: string][] = [
    [0, 'NETWORK'], [500, 'SERVER_ERROR'], [401, 'SESSION_INVALID'], [408, ''], [429, ''], [409, 'PAGAMENTO_NAO_CONFIRMADO'], [403, 'NO_JSON'],
    [400, 'PAGAMENTO_RECUSADO'], [404, ''],
  ];
  // A 4xx is a refusal unless its status or code leaves the payment open: signing in again, a
  // timeout, too many requests, a payment not yet confirmed, or an answer that was not JSON. No
  // connection and a 500 say nothing about the money either.
  expect(answers.filter(([status, code]) => isRefused(new RequestError('', code, status)))).toEqual([[400, 'PAGAMENTO_RECUSADO'], [404, '']]);
});

describe('race turbo', () => {
  afterEach(() => void vi.unstubAllGlobals());
  // Levels bought earlier, with the time they still last and the moment that was read.
  const paid = (engine: number, restaMs = 1000) =>
    vi.stubGlobal('ZNK_GARAGEM', { muzzo: { engine, tires: 0, armor: 0, nitro: 0, restaMs, lidoEm: Date.now() } });

  test('costs what is chosen beyond the paid levels', () => {
    paid(2);
    const state = opening();
    // Levels 1 and 2 are paid, so just 3 and 4 are charged.
    turboClique(state, 'engine', 4);
    expect(turboCusto(state)).toBe(500_000_000);
    paid(0, 0);
    turboMax(state);
    expect(turboCusto(state)).toBe(5_000_000_000);
    // At another table the choice begins anew.
    state.mesaId = 'U';
    expect(turboCusto(state)).toBe(0);
  });

  test('a second press on the highest level takes it back, but none that is paid', () => {
    paid(1);
    const state = opening();
    // The second press on 3 goes down to 2 and a press on 2 goes down to 1. There it stops,
    // because level 1 is paid.
    const after = [3, 3, 2, 1].map((level) => {
      turboClique(state, 'engine', level);
      return turboEscolha(state).engine;
    });
    expect(after).toEqual([3, 2, 1, 1]);
    // More was paid in another tab.
    paid(4);
    // The paid level lifts the choice from 1 to 4, with nothing left to pay.
    expect([turboEscolha(state).engine, turboCusto(state)]).toEqual([4, 0]);
  });
});

describe('the raise round', () => {
  const players = ['muzzo', 'luna', 'ronin'].map((id) => ({ id, nome: id }));

  test.each([
    [0, [17_000, 28_500, 44_500]],
    [0.5, [19_000, 32_500, 50_000]],
  ])('raises by round, with dice at %d', (dice, targets) => {
    // The opponents take turns and the own player is passed over. Each agreed target is what the
    // table stands at when the next raise comes; after the third there is none. The last target
    // with dice at 0.5 is the highest a table can reach, five times the 10,000 it began with.
    const round = deal(10_000, 'muzzo', players);
    const raised = targets.map(() => {
      const { by, target } = raise(round, () => dice)!;
      agree(round, target);
      return [by.id, target];
    });
    expect(raised).toEqual([['luna', targets[0]], ['ronin', targets[1]], ['luna', targets[2]]]);
    expect(raise(round, () => dice)).toBeNull();
  });

  test('ends at once without opponents', () => {
    expect(raise(deal(10_000, 'muzzo', players.slice(0, 1)), Math.random)).toBeNull();
  });

  test('covering for less leaves the table where it was', () => {
    const round = deal(10_000, 'muzzo', players);
    const { target } = raise(round, () => 0)!;
    // Covering starts at what the table stands at and ends one step below the target: 17,000 − 500
    // = 16,500. With a target just one step up, both ends are 10,000.
    expect(coverRange(round, target)).toEqual({ min: 10_000, max: 16_500, step: 500 });
    expect(coverRange(round, 10_500)).toEqual({ min: 10_000, max: 10_000, step: 500 });
    // What is agreed is rounded and held between the table's base and five times that.
    expect([agree(round, 3), agree(round, 12_000.4), agree(round, 1e9)]).toEqual([10_000, 12_000, 50_000]);
    const calm = deal(10_000, 'muzzo', players);
    raise(calm, () => 0);
    agree(calm, 12_000);
    // The same 28,500 as when 17,000 was accepted in full: the next target follows from the round,
    // not from the smaller sum agreed.
    expect(raise(calm, () => 0)!.target).toBe(28_500);
  });

  test('reads and writes amounts', () => {
    // A comma and a point both mark decimals, so 1.000 is one and not a thousand. Spaces are
    // dropped, and anything left over after the unit makes it NaN.
    expect(['12,5k', '1.5k', '2M', '1 500', '1.000', '', '10km', '.'].map(parseNum)).toEqual([12_500, 1500, 2_000_000, 1500, 1, NaN, NaN, NaN]);
    // Below a thousand the amount is rounded before its unit is chosen, so 999.6 becomes 1k.
    expect([250_000, 12_500, 1_500_000, 2_000_000, 999, 999_999, 999.6].map(shortOf)).toEqual(['250k', '12.5k', '1.5M', '2M', '999', '1000k', '1k']);
    expect([17_000, 20_000, 43_500].map((amount) => ratio(amount, 10_000))).toEqual(['1.7', '2', '4.35']);
  });
});
