/*
 * Calls `/routines/me` through `apiClient`, against the test services and against one mocked
 * answer, to pin down what it returns and throws.
 */
import { expect, test, vi } from 'vitest';
import { userPerTest } from '../testing/services';

const { apiClient } = await import('./rest');
userPerTest();

test("gives the API's answer, or throws with its status and its own words", async () => {
  expect(await apiClient.get('/routines/me')).toEqual({ status: 200, data: [] });
  await expect(apiClient.put('/routines/me', [])).rejects.toMatchObject({
    status: 400,
    message: 'The week must be a list of days',
  });
});

test('does not take a page in place of an answer for a saved week', async () => {
  // The page has status 200, so only the failed JSON parse turns this call into an error.
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('<!doctype html>'));
  await expect(apiClient.put('/routines/me', [])).rejects.toMatchObject({
    name: 'RestError',
    status: undefined,
  });
});
