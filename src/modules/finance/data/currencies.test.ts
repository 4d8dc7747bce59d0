// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { getExchangeRate } from './currencies';

const HOUR = 60 * 60_000;
const NOW = Date.parse('2026-01-31T12:00:00Z');

// Rates kept by one test would answer the next one, so the storage is emptied. The clock stands
// still at NOW, which makes the age of a kept entry exact to the millisecond.
beforeEach(() => {
  localStorage.clear();
  vi.spyOn(Date, 'now').mockReturnValue(NOW);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

/** Answers by the path; without an entry the service says it has nothing. */
function serve(answers: Record<string, unknown>) {
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (address: string) => {
    // Cuts everything before the version part, so the expectations hold whatever hosts the
    // configuration names.
    const path = address.replace(/.*(?=\/v\d\/)/, '');
    asked.push(path);
    const answer = answers[path];
    if (answer instanceof Error) throw answer;
    // A 404 is not ok, so fetchJson gives undefined and the next service gets its turn.
    return answer ? Response.json(answer) : new Response('', { status: 404 });
  });
  return asked;
}

async function liveRate(from: string, to: string) {
  const { rate, isEstimate } = await getExchangeRate(from, to);
  // An estimate comes back as false, so a number expected here also proves that a service or the
  // kept entry supplied it.
  return !isEstimate && rate;
}

const first = '/v1/currencies/usd.json';
const second = '/v6/latest/USD';
const keep = (age: number, rates: object) =>
  localStorage.setItem(
    'corvelle_exchange_rates_usd',
    JSON.stringify({ timestamp: NOW - age, rates }),
  );

test('one answer serves a currency for half a day', async () => {
  const asked = serve({ [first]: { usd: { eur: 0.9, cop: 4100 } } });
  expect(await liveRate('USD', 'EUR')).toBe(0.9);
  expect(await liveRate('USD', 'COP')).toBe(4100);
  expect(asked).toEqual([first]);

  // The age must be below twelve hours. At exactly twelve the kept 0.5 is passed over and 0.9 is
  // fetched; one millisecond less and 0.5 is used.
  keep(12 * HOUR, { eur: 0.5 });
  expect(await liveRate('USD', 'EUR')).toBe(0.9);
  keep(12 * HOUR - 1, { eur: 0.5 });
  expect(await liveRate('USD', 'EUR')).toBe(0.5);
});

test('the second service fills the gaps of the first, and nothing of it is kept', async () => {
  // A rate of 0 counts as missing and isn't stored, so both calls ask both services.
  const asked = serve({ [first]: { usd: { eur: 0 } }, [second]: { rates: { EUR: 0.8 } } });
  expect(await liveRate('USD', 'EUR')).toBe(0.8);
  expect(await liveRate('USD', 'EUR')).toBe(0.8);
  expect(asked).toEqual([first, second, first, second]);
});

// Pairs outside the table go through the dollar: COP to EUR is 0.92 / 4000 = 0.00023, and GBP to
// USD is 1 / 0.78, cut to six digits. SEK has no entry, hence undefined. Equal or empty codes give
// 1 before any request, so they are no estimates.
test.each([
  ['USD', 'COP', 4000, true],
  ['COP', 'USD', 0.00025, true],
  ['COP', 'EUR', 0.00023, true],
  ['GBP', 'USD', 1.28205, true],
  ['SEK', 'USD', undefined, true],
  ['EUR', 'EUR', 1, false],
  ['', 'EUR', 1, false],
])('without any service %s to %s is %s', async (from, to, rate, isEstimate) => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  expect(await getExchangeRate(from, to)).toEqual({ rate, isEstimate });
});
