import { expect, test } from 'vitest';
import { openApi, type Person, refused } from './setting.ts';

const { ask, newPerson, suspend } = await openApi();

const squat = { id: 'a', exerciseId: '7', name: 'Squat', sets: 5, reps: 5, restSeconds: 120 };
const day = (dayOfWeek: unknown, exercises: unknown[] = [squat], isRest: unknown = false) => ({
  dayOfWeek,
  isRest,
  exercises: JSON.stringify(exercises),
  progressionLevel: 1,
});
const save = (who: Person, week: unknown) => ask(who, 'PUT /routines/me', week);

async function read(who: Person) {
  const days: { exercises: string }[] = (await ask(who, 'GET /routines/me')).body;
  return days.map((stored) => ({ ...stored, exercises: JSON.parse(stored.exercises) }));
}

test('a saved week replaces the whole one before, for its owner alone', async () => {
  const [ana, bea] = [await newPerson(), await newPerson('owner')];
  await save(ana, [day(1, [squat, squat, squat]), day(2)]);
  expect(await read(bea)).toEqual([]);
  await save(bea, [day(2)]);

  const typed = { exerciseId: 'manual_1', name: 'Remo 🚣', sets: 0, reps: null, position: 0 };
  await save(ana, [
    day(6, []),
    day(1, [typed, squat]),
    { ...day(6, [], true), exercises: [squat] },
  ]);
  const filled = { id: 'manual_1', exerciseId: 'manual_1', name: 'Remo 🚣' };
  expect(await read(ana)).toEqual([
    {
      id: expect.any(String),
      dayOfWeek: 1,
      isRest: false,
      exercises: [{ ...filled, sets: 3, reps: 10, restSeconds: 60 }, squat],
    },
    { id: expect.any(String), dayOfWeek: 6, isRest: true, exercises: [squat] },
  ]);
  expect(await read(bea)).toMatchObject([{ dayOfWeek: 2, exercises: [squat] }]);
});

test('the tables that the dashboard reads follow, and keep the ids of what stayed', async () => {
  const ana = await newPerson();
  const rows = async () =>
    (await ana.client.from('fitness_routine_exercises').select('id, name, sets').order('position'))
      .data ?? [];
  await save(ana, [day(1, [squat, { name: 'Row' }])]);
  const [first, second] = await rows();
  await save(ana, [day(1, [{ ...squat, sets: 4 }, { name: 'Dip' }])]);
  expect(await rows()).toEqual([
    { ...first, sets: 4 },
    { id: expect.not.stringMatching(second?.id), name: 'Dip', sets: 3 },
  ]);
});

const keeper = await newPerson();
await save(keeper, [day(3)]);
const kept = await read(keeper);

test.each<[string, unknown]>([
  ['no JSON', '[{'],
  ['no body', undefined],
  ['no days', []],
  ['a day that is null', [day(1), null]],
  ['an eighth weekday', [day(1), day(7)]],
  ['no weekday', [day(null)]],
  ['a rest flag in words', [day(1, [], 'no')]],
  ['exercises that are cut off', [{ ...day(1), exercises: '[{"name"' }]],
  ['no exercises field', [{ dayOfWeek: 1, isRest: false }]],
  ['a blank name', [day(1, [{ name: ' ' }])]],
  ['NUL in a name', [day(1, [{ name: 'a\0' }])]],
  ['half an emoji', [day(1, [{ name: '\ud83d' }])]],
  ['negative sets', [day(1, [{ ...squat, sets: -1 }])]],
  ['more repetitions than a column holds', [day(1, [{ ...squat, reps: 2 ** 31 }])]],
  ['an endless day', [day(1, Array(201).fill(squat))]],
])('a week with %s is refused and changes nothing', async (_, week) => {
  expect(await save(keeper, week)).toEqual(refused(400));
  expect(await read(keeper)).toEqual(kept);
});

test('the function behind it is all or nothing, and closed to suspended accounts', async () => {
  const replace = (who: Person, p_days: unknown[]) =>
    who.client.rpc('replace_weekly_routine', { p_days });
  const good = { day_of_week: 1, is_rest: true, exercises: [] };
  expect((await replace(keeper, [good, { ...good, day_of_week: 9 }])).error).not.toBeNull();
  expect(await read(keeper)).toEqual(kept);

  const ana = await newPerson();
  await suspend(ana);
  expect((await replace(ana, [good])).error).toMatchObject({ code: '42501' });
});
