/*
 * Runs the search hook on rows inserted for the test's user while the exercise catalogue is held
 * back by a mock, and checks the search for people by name. The first test needs the catalogue
 * unanswered to show that other hits don't wait for it, and releases it at the end to see the
 * search finish.
 */
import { expect, test, vi } from 'vitest';
import { useUserSearch } from '@/core/auth/usernames';
import { api } from '@/core/data/rest';
import { mount, services, userPerTest } from '@/core/testing/services';
import { useSearch } from './useSearch';

const { user } = userPerTest();

test('hits are found without their accents, and don’t wait for the exercise catalogue', async () => {
  // Calling one of these answers a catalogue request; until then the fitness source stays pending.
  const answers: (() => void)[] = [];
  vi.spyOn(api, 'get').mockImplementation(
    () =>
      new Promise((resolve) => answers.push(() => resolve({ data: { content: [] }, status: 200 }))),
  );
  // `column` is for tables that keep their title under another name, as the subjects do.
  const insert = async (table: string, titles: string[], column = 'title', more = {}) => {
    const rows = titles.map((title) => ({ user_id: user.id, [column]: title, ...more }));
    await user.client.from(table).insert(rows).throwOnError();
  };
  await insert('recipes', ['Ñoquis (50%) a_b', 'Noquis', 'FÍSICA', 'Crème brûlée']);
  await insert('academic_subjects', ['Educación Física'], 'name');

  const titlesOf = async (text: string) => {
    const { result, unmount } = mount(() => useSearch(text, 'all'));
    // The hook waits for a pause in the typing before it asks, so the hits have to be polled for.
    await expect.poll(() => result.current.found).toBeDefined();
    // Still true because the catalogue hasn't answered, which proves that the hits came first.
    expect(result.current.isSearching).toBe(true);
    const titles = result.current.found?.flatMap(({ rows }) =>
      rows.map(({ title, name }) => title ?? name),
    );
    unmount();
    return titles;
  };
  // The recipe stands before the subject because the sections follow the order of the sources.
  expect(await titlesOf('fisica')).toEqual(['FÍSICA', 'Educación Física']);
  expect(await titlesOf('física')).toEqual(['FÍSICA', 'Educación Física']);
  expect(await titlesOf('creme brulee')).toEqual(['Crème brûlée']);
  expect(await titlesOf('ñoquis')).toEqual(['Ñoquis (50%) a_b', 'Noquis']);
  // Brackets, percent and underscore have a meaning in search patterns and must be taken as plain
  // characters here.
  for (const text of ['(50%)', 'a_b']) expect(await titlesOf(text)).toEqual(['Ñoquis (50%) a_b']);
  // If the dot stood for any character, "50." would find "50%".
  for (const text of ['50.', 'axb', 'á'.repeat(500)]) expect(await titlesOf(text)).toEqual([]);

  const { result } = mount(() => useSearch('fisica', 'all'));
  await expect.poll(() => result.current.found).toHaveLength(2);
  // The hits are shown by now, so this search has made its catalogue request too. Requests of the
  // unmounted searches are answered along with it, and their results are ignored.
  for (const answer of answers) answer();
  await expect.poll(() => result.current.isSearching).toBe(false);
  // The second, complete answer replaces the first, so the two sections must still be there and
  // not be doubled.
  expect(result.current).toMatchObject({ found: { length: 2 }, trouble: undefined });
});

test('people are found by their names without accents', async () => {
  await services.createUser('cocinera', { name: 'María López' });
  // One query lacks the accent, the other the capital letter; both must find the same person.
  const { result } = mount(() => [useUserSearch('Maria').data, useUserSearch('lópez').data]);
  await expect
    .poll(() => result.current.map((users) => users?.map(({ username }) => username)))
    .toEqual([['cocinera'], ['cocinera']]);
});
