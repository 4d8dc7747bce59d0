/*
 * Tests what people can do with their own sessions, account, files and push tokens, and that
 * others can't do it for them. `database.sql` prepares and inspects the data, while `database.as`
 * sends a statement as a certain user, in a certain session if one is given, or as a visitor for
 * null. All tests share one database, so each makes its own users, and those that count sessions
 * empty that table first.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { findRows, readTables, rowMaker } from './catalogue';
import { openTestDatabase } from './database';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
});
afterAll(() => database.close());

test("a user ends the own sessions and nobody else's", async () => {
  const [ana, eva] = [await database.newUser(), await database.newUser()];
  await database.sql('delete from auth.sessions');
  const { signIn } = database;
  const [phone, laptop, tablet] = [await signIn(ana), await signIn(ana), await signIn(ana)];
  const evasPhone = await signIn(eva);
  const onPhone = database.as(ana, phone);

  const revoke = 'select public.revoke_my_session($1) as ended';
  // Another user's session gives false, like one that doesn't exist might, and no error. That it
  // is still there shows in the last line of the test.
  expect(await onPhone(revoke, [evasPhone])).toEqual([{ ended: false }]);
  expect(await onPhone(revoke, [tablet])).toEqual([{ ended: true }]);
  const list = 'select id, is_current from public.list_my_sessions() order by is_current desc';
  expect(await onPhone(list)).toEqual([
    { id: phone, is_current: true },
    { id: laptop, is_current: false },
  ]);
  // Of Ana's three sessions the tablet's is already gone, so only the laptop's is left to end, and
  // the phone's remains because it is the one asking.
  expect(await onPhone('select public.revoke_other_sessions() as ended')).toEqual([{ ended: 1 }]);
  expect(await onPhone(list)).toHaveLength(1);
  expect(await database.as(eva, evasPhone)(list)).toHaveLength(1);
});

test("a session's last activity is the last time that somebody came back to a page", async () => {
  const ana = await database.newUser();
  await database.sql('delete from auth.sessions');
  const [phone, laptop] = [await database.signIn(ana), await database.signIn(ana)];
  const idle = (session: string, hours: number) =>
    database.sql(
      'update auth.sessions set updated_at = now() - make_interval(hours => $2) where id = $1',
      [session, hours],
    );
  await idle(phone, 3);
  await idle(laptop, 5);
  const list = `select id, round(extract(epoch from now() - updated_at) / 3600)::int as hours
    from public.list_my_sessions()`;
  // Asking for the list counts as activity of the asking session: the phone was set back three
  // hours and is at 0 again, while the laptop keeps its 5.
  expect(await database.as(ana, phone)(list)).toEqual([
    { id: phone, hours: 0 },
    { id: laptop, hours: 5 },
  ]);
  await database.as(ana, laptop)('select from public.changes_elsewhere(0)');
  // The list has no fixed order here, so the test looks for the laptop's entry wherever it stands.
  expect(await database.as(ana, phone)(list)).toContainEqual({ id: laptop, hours: 0 });
});

test('only the owner deletes an account, once its files are gone, and nothing stays', async () => {
  const [ana, eva] = [await database.newUser(), await database.newUser()];
  const tables = await readTables(database.sql);
  const makeRow = rowMaker(database.sql, tables);
  // Keeps the tables with an owner column, by which leftovers can be found at the end. Tables that
  // belong to a user only through a parent aren't searched.
  const personal = tables.flatMap(({ ownerColumn, ...table }) =>
    ownerColumn ? [{ ...table, ownerColumn }] : [],
  );
  // `makeRow` returns a row that the user already has instead of adding a second, so tables filled
  // at sign-up do no harm. Eva is the companion where a row has to name another person.
  for (const table of personal) await makeRow(table, ana, eva);
  await database.sql('insert into private.verified_sessions values ($1, $2)', [ana, ana]);
  const file = [`${ana}/avatar.webp`];
  await database.as(ana)(
    `insert into storage.objects (bucket_id, name) values ('avatars', $1)`,
    file,
  );

  // The three answers differ: false for somebody else's account, an error while files remain, and
  // true once it is deleted.
  const remove = 'select public.delete_my_account($1) as gone';
  expect(await database.as(eva)(remove, [ana])).toEqual([{ gone: false }]);
  await expect(database.as(ana)(remove, [ana])).rejects.toThrow('still has files');
  expect(await database.as(ana)('select name from public.list_my_files()')).toEqual([
    { name: file[0] },
  ]);

  await database.sql('delete from storage.objects where name = $1', file);
  expect(await database.as(ana)(remove, [ana])).toEqual([{ gone: true }]);
  for (const table of personal) {
    const left = await findRows(database.sql, table, { [table.ownerColumn]: ana });
    // The table's name is the message of a failure, which would otherwise not tell where something
    // stayed.
    expect(left, table.name).toEqual([]);
  }
});

test('files stay in the own folder, in every bucket', async () => {
  const [ana, eva] = [await database.newUser(), await database.newUser()];
  const add = 'insert into storage.objects (bucket_id, name) values ($1, $2)';
  // The bucket that is left out accepts only photos of recipes under review.
  const buckets = await database.sql<{ id: string }>(
    "select id from storage.buckets where id <> 'public-recipe-images'",
  );
  for (const { id } of buckets) {
    await database.as(ana)(add, [id, `${ana}/a.png`]);
    for (const other of [eva, null]) {
      // 42501 is PostgreSQL's code for insufficient privilege, so an insert that fails for another
      // reason doesn't pass for a refusal.
      await expect(database.as(other)(add, [id, `${ana}/b.png`]), id).rejects.toMatchObject({
        code: '42501',
      });
    }
  }
  // Row-level security hides rows from a delete instead of raising an error, so this succeeds
  // without removing anything of Ana's. The proof is the count below: one file for each bucket.
  await database.as(eva)('delete from storage.objects');
  const seen = 'select name from storage.objects';
  expect(await database.as(eva)(seen)).toEqual([]);
  expect(await database.as(ana)(seen)).toHaveLength(buckets.length);
});

test('a suspended account adds no files, but removes its own', async () => {
  const ana = await database.newUser();
  const add = 'insert into storage.objects (bucket_id, name) values ($1, $2)';
  // Uploaded before the suspension, so that there is a file to remove afterwards.
  await database.as(ana)(add, ['avatars', `${ana}/a.png`]);
  await database.sql('update public.app_users set is_suspended = true where id = $1', [ana]);
  await expect(database.as(ana)(add, ['avatars', `${ana}/b.png`])).rejects.toMatchObject({
    code: '42501',
  });
  const removed = await database.as(ana)('delete from storage.objects returning name');
  expect(removed).toEqual([{ name: `${ana}/a.png` }]);
});

test("a user's push tokens are limited in length, and to the newest ones", async () => {
  const [ana, eva] = [await database.newUser(), await database.newUser()];
  const add = 'insert into app_user_fcm_tokens (user_id, token, last_updated) values ($1, $2, $3)';
  await expect(database.as(ana)(add, [ana, 'a'.repeat(2001), '2026-01-01'])).rejects.toThrow(
    'check constraint',
  );
  await database.as(eva)(add, [eva, 'hers', '2025-01-01']);
  // Starts at 10 so that all days have two digits: the dates are valid, and the tokens sort as
  // text in the order of their days.
  for (let day = 10; day < 31; day++) {
    await database.as(ana)(add, [ana, `device ${day}`, `2026-01-${day}`]);
  }
  const kept = await database.sql<{ token: string }>(
    'select token from app_user_fcm_tokens order by token',
  );
  // Ana adds 21 tokens, for days 10 to 30, and keeps the newest 20; Eva's makes 21 in all. Hers is
  // older than any of Ana's and stays, so the limit holds for each user separately.
  expect(kept).toHaveLength(21);
  expect(kept[0]).toEqual({ token: 'device 11' });
});
