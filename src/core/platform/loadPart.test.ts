// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadPart, loadScript, watchStyles } from './loadPart';

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

/**
 * The message holds a path but no `http` address, so `isHopeless` has nothing to ask the server
 * for and gives up only at the tenth try.
 */
const lose = () => {
  throw new TypeError('Failed to fetch dynamically imported module: /assets/Finance.js');
};

test('a part that the line loses is fetched until it comes; only a page gives up', async () => {
  const load = vi.fn(async () => 'finance');
  load.mockImplementationOnce(lose).mockImplementationOnce(lose);
  const part = loadPart(load);
  // Two losses cost two pauses of 3 s, so the third try comes at 6000 ms.
  await vi.advanceTimersByTimeAsync(6000);
  expect(await part).toBe('finance');

  // Attached before the clock moves, or the rejection would go unhandled. Ten tries have nine
  // pauses, 27 s in all.
  const lost = expect(loadPart(async () => lose(), { mayFail: true })).rejects.toThrow('Finance');
  await vi.advanceTimersByTimeAsync(60_000);
  await lost;
  // An error in the part itself would only come again.
  await expect(loadPart(() => Promise.reject(new Error('a fault')))).rejects.toThrow('a fault');
});

test('the browser remembers a lost script: a page soon gives up, and the application starts elsewhere', async () => {
  const remembered = () => {
    throw new TypeError('Failed to fetch dynamically imported module: https://host/assets/x.js');
  };
  const ask = vi.fn(async (_address: string) => new Response('', { status: 404 }));
  vi.stubGlobal('fetch', ask);
  const load = vi.fn(async () => remembered());
  const page = expect(loadPart(load, { mayFail: true })).rejects.toThrow('x.js');
  // Tries come at 0, 3, 6 and 9 s. The last two ask the server, and its 404 keeps the loop going.
  await vi.advanceTimersByTimeAsync(9000);
  ask.mockImplementation(async () => new Response('export {}'));
  // Now the server has the file though the import fails, so the fifth try, at 12 s, is the last.
  await vi.advanceTimersByTimeAsync(3000);
  await page;
  expect(load).toHaveBeenCalledTimes(5);

  ask.mockReset().mockRejectedValue(new TypeError('Failed to fetch'));
  // Spelling 1 escapes only the first letter. A failed fetch doesn't use it up, so both requests
  // have the same address.
  void loadScript('https://host/assets/start.js', 1);
  await vi.advanceTimersByTimeAsync(3000);
  // An address that hasn't been imported is still good.
  expect(ask.mock.calls.flat()).toEqual(Array(2).fill('https://host/%61ssets/start.js'));
});

test('a part waits for the stylesheet that was lost with it', async () => {
  watchStyles();
  const link = document.createElement('link');
  Object.assign(link, { rel: 'stylesheet', href: '/assets/Finance.css' });
  document.head.append(link);
  const load = vi.fn(async () => 'finance');
  load.mockRejectedValueOnce(new Error('Unable to preload CSS for /assets/Finance.css'));
  const part = loadPart(load);
  link.dispatchEvent(new Event('error'));
  await vi.advanceTimersByTimeAsync(10_000);
  // The link was replaced by a copy at 3 s, but without a `sheet` that still holds back the second
  // try.
  expect(load).toHaveBeenCalledOnce();

  const again = document.querySelector('link') as HTMLLinkElement;
  expect(again).not.toBe(link);
  // `stylesLoaded` checks `sheet`, so the event alone wouldn't release the part.
  Object.defineProperty(again, 'sheet', { value: {} });
  again.dispatchEvent(new Event('load'));
  expect(await part).toBe('finance');
});
