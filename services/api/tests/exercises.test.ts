import { expect, test } from 'vitest';
import { catalogue } from '../exercises/catalogue.ts';
import { openApi, refused } from './setting.ts';

const { ask, newPerson } = await openApi();
const ana = await newPerson();
const get = (rest: string) => ask(ana, `GET /api/exercises${rest}`);
const idsIn = (rows: { id: string }[]) => rows.map(({ id }) => id);

test('pages asked for at once join into the whole catalogue', async () => {
  const { totalPages, totalElements } = (await get('?size=70')).body;
  const pages = await Promise.all(
    Array.from({ length: totalPages }, (_, page) => get(`?page=${page}&size=70`)),
  );
  expect(idsIn(pages.flatMap(({ body }) => body.content))).toEqual(idsIn(catalogue));
  expect(totalElements).toBe(catalogue.length);
  expect((await get(`?page=${totalPages}&size=70`)).body.content).toEqual([]);
});

test('the values of each filter divide the catalogue between them, and filters combine', async () => {
  const { categories, bodyParts, equipment } = (await get('/filters')).body;
  const filters: Record<string, string[]> = {
    category: categories,
    bodyPart: bodyParts,
    equipment,
  };
  for (const [field, values] of Object.entries(filters)) {
    let total = 0;
    for (const value of values) {
      total += (await get(`?${new URLSearchParams({ [field]: value })}`)).body.totalElements;
    }
    expect(total, field).toBe(catalogue.length);
  }
  const { body } = await get('?category=Stretching&bodyPart=chest&equipment=body+weight');
  expect(idsIn(body.content)).toEqual(['doorway-chest-stretch']);
});

test('a search is paged, and its rows are those of the exercises themselves', async () => {
  const { body } = await get('/search?q=PESO%20MUERTO&size=1&page=0');
  expect(body.totalPages).toBeGreaterThan(1);
  expect(body.content).toEqual([(await get('/deadlift')).body]);
  expect(body.content[0]).toMatchObject({
    name: 'Deadlift',
    name_es: 'Peso muerto',
    equipment: 'barbell',
    level: 'advanced',
    instructionSteps: { en: expect.any(Array), es: expect.any(Array) },
  });
});

test.each([
  ['/manual_1700000000', 404],
  ['/constructor', 404],
  ['?page=-1', 400],
  ['?page=one', 400],
  ['?size=0', 400],
  ['?size=101', 400],
  ['/search?q=curl&size=1.5', 400],
])('%s is refused with %i', async (rest, status) => {
  expect(await get(rest)).toEqual(refused(status));
});
