/*
 * Checks the rules that the exercise data has to keep, which its types can't express, and then
 * what the search puts first for typical input. The expectations name the exercise concerned where
 * they can.
 */
import { expect, test } from 'vitest';
import { catalogue } from './catalogue.ts';
import { searchCatalogue } from './search.ts';

test('no two exercises share an id, a name or their steps', () => {
  // The language in front of a name lets an exercise be called the same in English and Spanish.
  const marks = catalogue.flatMap(({ id, name, steps }) => [
    id,
    `en ${name.en}`,
    `es ${name.es}`,
    steps.en.join(),
    steps.es.join(),
  ]);
  // Keeps each mark that occurred earlier in the list, so a failure shows the repeated text
  // itself.
  expect(marks.filter((mark, place) => marks.indexOf(mark) !== place)).toEqual([]);
});

test('each has an id fit for a path, and the same three to five steps in both languages', () => {
  for (const { id, steps } of catalogue) {
    // Only the whole words `search` and `filters` are ruled out; an id may still begin with them.
    expect(id).toMatch(/^(?!search$|filters$)[a-z0-9-]+$/);
    expect([3, 4, 5], id).toContain(steps.en.length);
    expect(steps.es, id).toHaveLength(steps.en.length);
    // The app makes a step of each sentence.
    for (const step of [...steps.en, ...steps.es]) expect(step, id).toMatch(/^[^.]+\.$/);
  }
});

test('nothing that is measured in time or distance is offered to the generator', () => {
  const measured = catalogue.filter(({ steps }) =>
    /\d (seconds|minutes|metres)/.test(steps.en.join()),
  );
  expect(measured.filter(({ use }) => use)).toEqual([]);
});

test('an id, once given out, stays: routines and logs hold it', async () => {
  // Sorted, so that moving exercises around in the catalogue leaves the snapshot as it is.
  const ids = catalogue.map(({ id }) => `${id}\n`).sort();
  await expect(ids.join('')).toMatchFileSnapshot('./data/ids.txt');
});

test.each([
  ['JALON al pecho', 'lat-pulldown'],
  ['jalón al pecho'.normalize('NFD'), 'lat-pulldown'],
  ['pushups', 'push-up'],
  ['push up', 'push-up'],
  ['dead lift', 'deadlift'],
  ['peso muerto', 'deadlift'],
  ['sentadillas bulgaras', 'bulgarian-split-squat'],
  ['press bench barb', 'barbell-bench-press'],
  ['farmer’s', 'farmers-carry'],
  ['row', 'barbell-bent-over-row'],
  ['.*', undefined],
  ['squat zzz', undefined],
])('searching for "%s" finds %s first', (text, id) => {
  // Without a match the first entry is undefined, as for `.*`, which holds no letter or digit to
  // search for.
  expect(searchCatalogue(text)[0]?.id).toBe(id);
});
