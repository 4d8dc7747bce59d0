/*
 * Checks the database rules for shared recipes by running SQL as an author, a moderator and plain
 * readers. A recipe is written, published and moderated through small helpers, and the tests then
 * look at what a given user can see or change. The helpers read the shared author at the moment
 * they are called, so a test that assigns another author changes who acts from then on. The
 * database and the moderator last for the whole file, and nothing here clears rows between tests.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { openTestDatabase } from './database';

type TestDatabase = Awaited<ReturnType<typeof openTestDatabase>>;

let database: TestDatabase;
let author: string;
let moderator: string;
beforeAll(async () => {
  database = await openTestDatabase();
  moderator = await database.newUser();
  await database.sql(
    `insert into public.app_user_roles (user_id, role_id)
     select $1, id from public.app_roles where name = 'admin'`,
    [moderator],
  );
});
beforeEach(async () => {
  // Limits and duplicate titles are tested per author, so a fresh account keeps earlier tests from
  // using up places or titles.
  author = await database.newUser();
});
afterAll(() => database.close());

/**
 * Both inserts run as the author, so the tables' own policies apply to them as well. The fixed
 * note and the ingredient 'Arroz' are what later tests search for in publications.
 */
async function write(title: string, video = ''): Promise<string> {
  const [recipe] = await database.as(author)<{ id: string }>(
    `insert into public.recipes (user_id, title, video_url, notes)
     values ($1, $2, $3, 'De la abuela') returning id`,
    [author, title, video],
  );
  if (!recipe) throw new Error('no recipe came back');
  await database.as(author)(
    `insert into public.recipe_ingredients (recipe_id, position, name, amount)
     values ($1, 0, 'Arroz', '200 g')`,
    [recipe.id],
  );
  return recipe.id;
}

/**
 * A refusal comes back as an answer with ok false and a code, not as an exception, so callers
 * compare the answer itself.
 */
async function publish(recipe: string) {
  const [row] = await database.as(author)<{ answer: { ok: boolean; id: string; code?: string } }>(
    'select public.publish_recipe($1) as answer',
    [recipe],
  );
  if (!row) throw new Error('no answer');
  return row.answer;
}

async function moderate(user: string, publication: string, action: string, feedback = '') {
  const [row] = await database.as(user)<{ answer: { ok: boolean; code?: string } }>(
    'select public.moderate_public_recipe($1, $2, $3) as answer',
    [publication, action, feedback],
  );
  return row?.answer;
}

/**
 * The moderator's answer isn't checked here; a failed approval would show up in the calling test
 * as a status other than 'approved'.
 */
async function approved(title = 'Paella'): Promise<string> {
  const { id } = await publish(await write(title));
  await moderate(moderator, id, 'approve');
  return id;
}

/**
 * A row that the policies hide gives an empty result instead of an error, so this serves to test
 * visibility as well as the counters.
 */
const see = (user: string, publication: string) =>
  database.as(user)(
    `select status, likes_count, saved_count, reports_count from public.recipe_publications
     where id = $1`,
    [publication],
  );

test('a recipe is refused when it is not own, not decent, published already or one too many', async () => {
  // Kept for the whole test: the same recipe is later refused for the daily limit, for a foreign
  // owner and for a suspended account.
  const paella = await write('Paella');
  expect(await publish(paella)).toMatchObject({ ok: true });
  // A separate recipe whose title differs in case and outer blanks alone still counts as a
  // duplicate.
  expect(await publish(await write(' PAELLA '))).toEqual({ ok: false, code: 'duplicate' });
  // In turn: a blank title, an indecent word, a title of 80,000 characters (4 times 20,000), and a
  // video link whose scheme isn't a web address.
  for (const recipe of [
    await write(' '),
    await write('Mierda frita'),
    await write('Sopa'.repeat(20_000)),
    await write('Sopa', 'javascript:alert(1)'),
  ]) {
    expect(await publish(recipe)).toEqual({ ok: false, code: 'invalid_content' });
  }
  // The first title holds a longer word that resembles an indecent one and must pass. With the
  // paella these four make five publications; the five refusals above took no place, or the last
  // titles would fail.
  for (const title of ['Pasta alla puttanesca', 'Flan', 'Gazpacho', 'Tortilla']) {
    expect(await publish(await write(title)), title).toMatchObject({ ok: true });
  }
  // Neither retracting nor deleting gives a place of the day back.
  await database.as(author)("update public.recipe_publications set status = 'removed'");
  // Removes the paella's publication too, so the next refusal can't be for a duplicate.
  await database.as(author)('delete from public.recipe_publications');
  // The sixth of the day is refused although no publication is left, so the limit can't rest on
  // counting the rows that remain.
  expect(await publish(paella)).toEqual({ ok: false, code: 'daily_limit' });

  // The recipe still belongs to the former author, and the new one gets the same answer as for a
  // recipe that doesn't exist.
  author = await database.newUser();
  expect(await publish(paella)).toEqual({ ok: false, code: 'not_found' });
  // The recipe is still someone else's, yet the answer changes from not_found to forbidden:
  // suspension is reported ahead of ownership.
  await database.sql('update public.app_users set is_suspended = true where id = $1', [author]);
  expect(await publish(paella)).toEqual({ ok: false, code: 'forbidden' });
});

test('a video’s link may lack its https://', async () => {
  const { id } = await publish(await write('Paella', ' www.example.com/v?id=1 '));
  expect(
    await database.as(author)('select video_url from public.recipe_publications where id = $1', [
      id,
    ]),
  ).toEqual([{ video_url: 'https://www.example.com/v?id=1' }]);
});

test('others see a recipe and its parts once a moderator has approved it', async () => {
  const reader = await database.newUser();
  const { id } = await publish(await write('Paella'));
  // A function, because the same query has to run once before the approval and once after it.
  const parts = () =>
    database.as(reader)(
      'select name from public.recipe_publication_ingredients where public_recipe_id = $1',
      [id],
    );

  expect(await see(reader, id)).toEqual([]);
  expect(await parts()).toEqual([]);
  // Being the author gives no right to approve. The refused attempt must also leave the
  // publication waiting, since the moderator approves it next.
  expect(await moderate(author, id, 'approve')).toEqual({ ok: false, code: 'forbidden' });
  expect(await moderate(moderator, id, 'approve')).toEqual({ ok: true });
  expect(await see(reader, id)).toHaveLength(1);
  expect(await parts()).toEqual([{ name: 'Arroz' }]);
});

test("the author's notes and the moderator's answer are for these two alone", async () => {
  const reader = await database.newUser();
  const { id } = await publish(await write('Paella'));
  await moderate(moderator, id, 'approve', 'Muy rica');
  // Turns both whole rows into one JSON text, so a private value would be found in whichever
  // column it turned up. For a reader the joined notes row is missing and its JSON null; without
  // the coalesce the concatenation would be null as well, and the recipe itself would vanish from
  // the result.
  const everything = (user: string) =>
    database
      .as(user)(
        `select to_jsonb(publication) || coalesce(to_jsonb(kept), '{}') as whole
         from public.recipe_publications publication
         left join public.recipe_publication_notes kept using (id) where id = $1`,
        [id],
      )
      .then(([row]) => JSON.stringify(row));
  for (const user of [author, moderator]) {
    // The pattern accepts both orders, since the test doesn't depend on how the JSON keys are
    // sorted.
    expect(await everything(user)).toMatch(/Muy rica.*De la abuela|De la abuela.*Muy rica/);
  }
  // Shows first that the reader does get the publication; otherwise the absence of the private
  // texts would prove nothing.
  expect(await everything(reader)).toContain('Paella');
  expect(await everything(reader)).not.toMatch(/Muy rica|De la abuela/);
});

test.each(['reject', 'remove', 'retract'])(
  'a photo is public until its author or a moderator decides to %s',
  async (action) => {
    const { id } = await publish(await write('Paella'));
    // The author's id serves as the folder and the publication's id as the file name; the test of
    // the waiting recipe uses the same form.
    const photo = `${author}/${id}.jpg`;
    await database.as(author)(
      `insert into storage.objects (bucket_id, name) values ('public-recipe-images', $1)`,
      [photo],
    );
    await database.as(author)(
      'update public.recipe_publications set image_path = $1 where id = $2',
      [photo, id],
    );
    // Asks outside any user's session, so an empty result means that the stored object's row is
    // gone and not just hidden by a policy.
    const stored = () => database.sql('select name from storage.objects where name = $1', [photo]);
    await moderate(moderator, id, 'approve');
    // The photo has to survive the approval, or its absence at the end couldn't be put down to the
    // action under test.
    expect(await stored()).toHaveLength(1);
    // Retracting is the author's own update of the status, while the other two go through the
    // moderation function. All three start from an approved publication.
    if (action === 'retract') {
      await database.as(author)(
        "update public.recipe_publications set status = 'removed' where id = $1",
        [id],
      );
    } else await moderate(moderator, id, action);
    expect(await stored()).toEqual([]);
  },
);

test('an author can add the photo while the recipe waits, and retract it, nothing else', async () => {
  const { id } = await publish(await write('Paella'));
  const set = (change: string) =>
    database.as(author)(`update public.recipe_publications set ${change} where id = $1`, [id]);
  // Uploading again turns into an update on conflict. After the approval the name is already
  // taken, so without this clause a duplicate name could cause the failure instead of the policy.
  const upload = () =>
    database.as(author)(
      `insert into storage.objects (bucket_id, name) values ('public-recipe-images', $1)
       on conflict (bucket_id, name) do update set updated_at = now()`,
      [`${author}/${id}.jpg`],
    );

  await upload();
  await set(`image_path = '${author}/${id}.jpg'`);
  // The three refusals come from different layers, and their messages tell them apart: a check on
  // the form of the path, a row policy on the new status, and a missing privilege on the counter's
  // column.
  await expect(set(`image_path = '${author}/../x.jpg'`)).rejects.toThrow(/check constraint/);
  await expect(set("status = 'approved'")).rejects.toThrow(/row-level security/);
  await expect(set('likes_count = 99')).rejects.toThrow(/permission denied/);

  // From here on the photo is fixed: the author can neither overwrite the file nor take it off the
  // approved publication.
  await moderate(moderator, id, 'approve');
  await expect(upload()).rejects.toThrow(/row-level security/);
  await expect(set('image_path = null')).rejects.toThrow(/row-level security/);
  // This refusal has a message of its own. Going back to 'pending' would otherwise let the author
  // reopen an approved publication.
  await expect(set("status = 'pending'")).rejects.toThrow('only be retracted');
  await set("status = 'removed'");
  // Retracting is final even for the moderator, who gets the answer for a publication that doesn't
  // exist.
  expect(await moderate(moderator, id, 'approve')).toEqual({ ok: false, code: 'not_found' });
});

test('likes, copies and reports count each user once', async () => {
  const id = await approved();
  const readers = [await database.newUser(), await database.newUser()];
  // The publication's id is the second parameter, so its column must come first in columns and
  // values fills the rest: 'source_public_id, title' with 'Copia' inserts the user, the
  // publication and that title.
  const act = (user: string, table: string, columns: string, values: string) =>
    database.as(user)(
      `insert into public.${table} (user_id, ${columns}) values ($1, $2, ${values})`,
      [user, id],
    );
  const like = (user: string) =>
    database.as(user)(
      'insert into public.recipe_publication_likes (user_id, public_recipe_id) values ($1, $2)',
      [user, id],
    );
  // Both readers like once, copy twice and report once. The saved count must therefore end at 2,
  // although four copies exist.
  for (const reader of readers) {
    await like(reader);
    await act(reader, 'recipes', 'source_public_id, title', "'Copia'");
    await act(reader, 'recipes', 'source_public_id, title', "'Copia de la copia'");
    await act(reader, 'recipe_publication_reports', 'public_recipe_id, reason', "'spam'");
  }
  await expect(like(author)).resolves.toEqual([]);
  // A second like by the same user breaks a unique constraint, which is what code 23505 stands
  // for.
  await expect(like(author)).rejects.toMatchObject({ code: '23505' });
  // There is no where clause, so the policies have to confine the deletion to the author's own
  // like. The count drops from 3 to 2; had the readers' likes gone too, it would be 0.
  await database.as(author)('delete from public.recipe_publication_likes');
  expect(await see(author, id)).toEqual([
    { status: 'approved', likes_count: 2, saved_count: 2, reports_count: 2 },
  ]);

  // Approving a publication that is already approved clears its reports.
  await moderate(moderator, id, 'approve');
  expect(await see(author, id)).toMatchObject([{ reports_count: 0 }]);
});

test('a meal slot outlives its recipe and is whole again when the deletion is undone', async () => {
  const sql = database.as(author);
  const recipe = await write('Paella');
  await sql(
    `insert into public.recipe_meal_plans (user_id, week_start, day_of_week, meal_type, recipe_id)
     values ($1, '2026-01-05', 0, 'lunch', $2)`,
    [author, recipe],
  );
  // Calls a function named like the table with the slot's row as its argument. As a scalar
  // subquery it gives null when no recipe is found, so the slot itself stays in the result.
  const dish = () =>
    sql(`select (select title from public.recipes(slot)) as title
         from public.recipe_meal_plans slot`);

  await sql('delete from public.recipes');
  expect(await dish()).toEqual([{ title: null }]);
  // Undoing puts the recipe back under its old id. The slot isn't touched in between, so it must
  // have kept that id through the deletion.
  await sql("insert into public.recipes (id, user_id, title) values ($1, $2, 'Paella')", [
    recipe,
    author,
  ]);
  expect(await dish()).toEqual([{ title: 'Paella' }]);
});
