/*
 * Checks how `applyMigrations` treats its list of files, against one in-memory database that the
 * tests share. Before each test the record and the table `marks` are made anew, and 2_a and 3_b
 * are applied. A file only inserts its mark, so the rows tell what ran.
 */
import { afterAll, beforeEach, expect, test } from 'vitest';
import { applyMigrations } from './migrations.ts';
import { openMigrated } from './snapshot.ts';
import { UNUSABLE_DATA } from './unusable.ts';

const postgres = await openMigrated();
afterAll(() => postgres.close());

/**
 * `mark` differs from the name only where an edited file is meant. The line break is there for the
 * test of line ends.
 */
const file = (name: string, mark = name) => ({
  path: `supabase/migrations/${name}.sql`,
  text: `insert into marks (mark)\nvalues ('${mark}');`,
});
const [early, first, second, late] = [file('1_early'), file('2_a'), file('3_b'), file('4_late')];

const marks = async () =>
  (await postgres.query<{ mark: string }>('select mark from marks')).rows.map(({ mark }) => mark);

beforeEach(async () => {
  await postgres.exec(`
    drop schema supabase_migrations cascade;
    drop table if exists marks;
    create table marks (mark text)`);
  await applyMigrations(postgres, [first, second]);
});

test('applies each file once, whatever its place among the names and its line ends', async () => {
  const checkedOutOnWindows = { ...first, text: first.text.replace('\n', '\r\n') };
  await applyMigrations(postgres, [early, checkedOutOnWindows, second, late]);
  expect(await marks()).toEqual(['2_a', '3_b', '1_early', '4_late']);
});

test.each([
  ['an edited file', [first, file('3_b', 'edited')], /3_b\.sql was changed/],
  ['a number used twice', [first, second, file('3_c')], /3_c\.sql has the same number/],
  ['a file in place of another', [first, file('3_c')], /3_c\.sql has the number of 3_b/],
  ['the data of a newer program', [first], /newer Corvelle.*3_b\.sql/],
])('refuses %s by name, and applies nothing', async (_, files, message) => {
  // `early` isn't applied yet and comes first, so its mark would appear if files ran before the
  // checks were through.
  await expect(applyMigrations(postgres, [early, ...files])).rejects.toMatchObject({
    message: expect.stringMatching(message),
    code: UNUSABLE_DATA,
  });
  expect(await marks()).toEqual(['2_a', '3_b']);
});

test('a database without checksums goes on working, and is guarded from then on', async () => {
  await postgres.exec('alter table supabase_migrations.schema_migrations drop column checksum');
  // The column comes back empty: both old files pass unchecked and get their checksums now, which
  // the edit below then fails.
  await applyMigrations(postgres, [first, second, late]);
  expect(await marks()).toEqual(['2_a', '3_b', '4_late']);
  await expect(applyMigrations(postgres, [file('2_a', 'edited'), second, late])).rejects.toThrow(
    'was changed',
  );
});
