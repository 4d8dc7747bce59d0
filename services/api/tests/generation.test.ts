import { expect, onTestFinished, test, vi } from 'vitest';
import type { Day } from '../generator/weeks.ts';
import { openApi, refused } from './setting.ts';

const { ask, newPerson } = await openApi();
const weeks = 'POST /routines/generate/multiple';
const day = 'POST /routines/generate/day';
const wish = {
  goal: 'weight_loss',
  level: 'beginner',
  availableDays: 3,
  weightKg: null,
  heightCm: null,
  count: 3,
};

test('a generated week can be saved as it comes, and is only saved on request', async () => {
  const ana = await newPerson();
  const { body: alternatives } = await ask(ana, weeks, wish);
  expect(alternatives).toHaveLength(3);
  expect((await ask(ana, 'GET /routines/me')).body).toEqual([]);

  const { sunday, ...others } = alternatives[0].weeklyRoutine;
  const days: Day[] = [sunday, ...Object.values(others)];
  await ask(
    ana,
    'PUT /routines/me',
    days.map((one, dayOfWeek) => ({ ...one, dayOfWeek })),
  );
  const { body: saved } = await ask(ana, 'GET /routines/me');
  expect(saved.map(({ exercises }: { exercises: string }) => JSON.parse(exercises))).toMatchObject(
    days.map(({ exercises }) => exercises.map(({ name_es: _, ...kept }) => kept)),
  );
});

test('bad input is refused, and does not cost the turn', async () => {
  const ana = await newPerson();
  const mistakes: [string, unknown][] = [
    [weeks, '{'],
    [weeks, []],
    [weeks, { ...wish, goal: 'constructor' }],
    [weeks, { ...wish, level: undefined }],
    [weeks, { ...wish, availableDays: 0 }],
    [weeks, { ...wish, availableDays: 8 }],
    [weeks, { ...wish, weightKg: 'heavy' }],
    [weeks, { ...wish, count: 1000 }],
    [day, wish],
    [`${day}?dayOfWeek=7`, wish],
  ];
  for (const [route, body] of mistakes) {
    expect(await ask(ana, route, body), JSON.stringify([route, body])).toEqual(refused(400));
  }
  expect((await ask(ana, weeks, { ...wish, weightKg: -5, heightCm: 0 })).status).toBe(200);
  expect((await ask(ana, `${day}?dayOfWeek=0`, wish)).body).toEqual({
    isRest: false,
    exercises: expect.any(Array),
  });
});

test.each([weeks, `${day}?dayOfWeek=1`])('%s makes each person wait two seconds', async (route) => {
  const [ana, leo] = [await newPerson(), await newPerson()];
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());

  expect((await ask(ana, route, wish)).status).toBe(200);
  expect(await ask(ana, route, wish)).toEqual(refused(429));
  expect((await ask(leo, route, wish)).status).toBe(200);
  vi.setSystemTime(Date.now() + 2000);
  expect((await ask(ana, route, wish)).status).toBe(200);
});
