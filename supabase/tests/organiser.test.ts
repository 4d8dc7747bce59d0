import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Sql } from '../../services/types';
import { openTestDatabase } from './database';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
let ana: Sql;
let anaId: string;
beforeAll(async () => {
  database = await openTestDatabase();
  anaId = await database.newUser();
  ana = database.as(anaId);
});
afterAll(() => database.close());

async function add(sql: Sql, table: string, row: Record<string, unknown>): Promise<string> {
  const columns = Object.keys(row);
  const [added] = await sql<{ id: string }>(
    `insert into public.${table} (${columns}) values (${columns.map((_, n) => `$${n + 1}`)})
     returning id`,
    Object.values(row),
  );
  return added?.id ?? '';
}

test.each([
  ['academic_semesters', { name: 'Otoño' }, 'academic_subjects', 'semester_id', { name: 'Física' }],
  [
    'academic_subjects',
    { name: 'Física' },
    'academic_projects',
    'subject_id',
    { title: 'Maqueta' },
  ],
  ['calendars', { name: 'Trabajo' }, 'calendar_events', 'calendar_id', { title: 'Cita' }],
  ['dev_projects', { title: 'Web' }, 'dev_project_tasks', 'project_id', { title: 'Dibujar' }],
])("a row can't hang on somebody else's %s", async (parents, parent, children, link, child) => {
  const parentId = await add(ana, parents, { user_id: anaId, ...parent });
  const evaId = await database.newUser();
  const hung = add(database.as(evaId), children, { user_id: evaId, [link]: parentId, ...child });
  await expect(hung).rejects.toMatchObject({ code: '23503' });
});

test("an entry can't take a day out of somebody else's series", async () => {
  const calendar_id = await add(ana, 'calendars', { user_id: anaId, name: 'Trabajo' });
  const event = { user_id: anaId, calendar_id, title: 'Cita' };
  const series = await add(ana, 'calendar_events', { ...event, is_recurring: true });
  const own = (day: string) => ({ instead_of: JSON.stringify({ series, day }) });
  await add(ana, 'calendar_events', { ...event, ...own('2026-03-05') });

  const evaId = await database.newUser();
  const eva = database.as(evaId);
  const hers = await add(eva, 'calendars', { user_id: evaId, name: 'Trabajo' });
  const entry = { user_id: evaId, calendar_id: hers, title: 'Cita' };
  await add(eva, 'calendar_events', { ...entry, ...own('2026-03-12') });
  expect(
    await ana('select recurrence_exceptions from public.calendar_events where id = $1', [series]),
  ).toEqual([{ recurrence_exceptions: ['2026-03-05'] }]);
});

test('a deleted project leaves its files, a deleted semester nothing', async () => {
  const semester_id = await add(ana, 'academic_semesters', { user_id: anaId, name: 'Otoño' });
  const subject_id = await add(ana, 'academic_subjects', {
    user_id: anaId,
    semester_id,
    name: 'Física',
  });
  const link = { user_id: anaId, subject_id, title: 'Maqueta' };
  const project_id = await add(ana, 'academic_projects', link);
  const file = await add(ana, 'academic_resources', { ...link, project_id, type: 'pdf' });

  await ana('delete from public.academic_projects where id = $1', [project_id]);
  const resources = 'select subject_id, project_id from public.academic_resources where id = $1';
  expect(await ana(resources, [file])).toEqual([{ subject_id, project_id: null }]);

  await ana('delete from public.academic_semesters where id = $1', [semester_id]);
  expect(await ana(resources, [file])).toEqual([]);
});

test('grades of one insert keep their order', async () => {
  const titles = Array.from({ length: 30 }, (_, n) => `Corte ${n + 1}`);
  await ana(
    `insert into public.academic_grades (user_id, title)
     select $1::uuid, 'Corte ' || n from generate_series(1, 30) n`,
    [anaId],
  );
  const stored = await ana('select title from public.academic_grades order by created_at');
  expect(stored.map(({ title }) => title)).toEqual(titles);
});

test('a semester restored from a backup counts as changed now', async () => {
  await add(ana, 'academic_semesters', {
    user_id: anaId,
    name: 'Restaurado',
    is_archived: true,
    updated_at: '2020-01-01T00:00:00Z',
  });
  const [restored] = await ana(
    `select updated_at > now() - interval '1 day' as fresh
     from public.academic_semesters where name = 'Restaurado'`,
  );
  expect(restored).toEqual({ fresh: true });
});

test('the last mark of a day counts', async () => {
  const calendar_id = await add(ana, 'calendars', { user_id: anaId, name: 'Leer' });
  const day = { user_id: anaId, calendar_id, date: '2026-03-01' };
  await add(ana, 'calendar_tracking_logs', { ...day, value: 0 });
  await add(ana, 'calendar_tracking_logs', { ...day, value: 1 });
  const moved = await add(ana, 'calendar_tracking_logs', { ...day, date: '2026-03-02', value: 0 });
  const marks = `select date::text, value from public.calendar_tracking_logs
                 where calendar_id = $1 order by date`;
  expect(await ana(marks, [calendar_id])).toEqual([
    { date: '2026-03-01', value: 1 },
    { date: '2026-03-02', value: 0 },
  ]);

  await ana(`update public.calendar_tracking_logs set date = '2026-03-01' where id = $1`, [moved]);
  expect(await ana(marks, [calendar_id])).toEqual([{ date: '2026-03-01', value: 0 }]);
});
