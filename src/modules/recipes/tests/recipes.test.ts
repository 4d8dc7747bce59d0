/*
 * Runs the recipe module's hooks against a test database, without its pages. The hooks become
 * plain functions through write, and three views are compared: the stored book, the cached book
 * and the offline queue's pending and conflicting edits. Another device is played by SQL or direct
 * client calls that bypass the hooks; failures come from a replaced fetch, a lost answer or a
 * check constraint. Tests that work offline load the book first if they need the cache, and poll
 * after reconnecting because the queue is sent in the background.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { queryClient } from '@/core/data';
import { useOfflineStore } from '@/core/offline';
import {
  connect,
  createUser,
  database,
  loseAnswers,
  mount,
  signIn,
  userPerTest,
  write,
} from '@/core/testing/services';
import { bookQuery, readRecipes } from '../data/book';
import {
  readCommunity,
  useMyPublicLikes,
  usePublicRecipes,
  useTogglePublicLike,
} from '../data/community';
import { useGenerateMealPlan } from '../data/generatePlan';
import {
  type MealSlot,
  useAssignMealSlot,
  useClearTodayMealPlan,
  useRemoveMealSlot,
  useTodayMealPlan,
  useToggleMealCompleted,
} from '../data/mealPlan';
import { usePublishRecipe } from '../data/publications';
import {
  useCreateRecipe,
  useDeleteAllRecipes,
  useDeleteRecipe,
  useDuplicateRecipe,
  useImportRecipes,
  useRestoreRecipe,
  useUpdateRecipe,
  useUploadRecipePhoto,
} from '../data/recipes';
import { buildRecipeBookFile } from '../rules/bookFile';
import type { MealType } from '../rules/meals';
import type { Recipe } from '../rules/recipeMapping';

const create = write(useCreateRecipe);
const update = write(useUpdateRecipe);
const remove = write(useDeleteRecipe);
const restore = write(useRestoreRecipe);
const duplicate = write(useDuplicateRecipe);
const upload = write(useUploadRecipePhoto);
const importBook = write(useImportRecipes);
const deleteAll = write(useDeleteAllRecipes);
const publish = write(usePublishRecipe);
const like = write(useTogglePublicLike);
const generate = write(useGenerateMealPlan);
/**
 * The week is fixed when the hook is called, so every assign below writes to the week of 2 March
 * 2026.
 */
const assign = write(() => useAssignMealSlot('2026-03-02'));
const clearSlot = write(useRemoveMealSlot);
const clearDay = write(useClearTodayMealPlan);
const tick = write(useToggleMealCompleted);

const { user, stored } = userPerTest();

/**
 * Two ingredients, a step and a tag: each of the three lists has something to lose in a partial
 * write.
 */
const soup = {
  title: 'Sopa',
  ingredients: [
    { name: 'Puerro', amount: '2' },
    { name: 'Agua', amount: '1 l' },
  ],
  prep_steps: [{ instruction: 'Hervir' }],
  tags: ['vegan'],
};
const salt = [{ name: 'Sal', amount: 'pizca' }];
/** The database refuses a step with this text. */
const burnt = [{ instruction: 'Quemar' }];
// Set once for all tests in the file. It lets a write fail in the middle, at the steps, while
// ingredients and tags are fine.
await database.asPlatform((sql) => sql(`alter table recipe_steps add check (text <> 'Quemar')`));
/**
 * The name holds a dot, a slash and an accent, none of which may reach the storage path.
 */
const photo = new File(['...'], 'la sopa.de/mamá', { type: 'image/png' });

/**
 * Reads from the server, past the cache; cachedBook shows what the app would display instead.
 */
const storedBook = () => readRecipes(user.id);
const cachedBook = () => queryClient.getQueryData(bookQuery().queryKey) ?? [];
/**
 * Lists the user's files by the id at the start of their path, whether or not a recipe refers to
 * them.
 */
const photos = async () => {
  const files = await database.asPlatform((sql) =>
    sql<{ name: string }>('select name from storage.objects where starts_with(name, $1)', [
      user.id,
    ]),
  );
  return files.map(({ name }) => name);
};

/** The server refuses one request to this table. */
function refuse(method: string, table: string) {
  // Wraps whatever fetch is current, so it can be stacked on an earlier replacement. The counter
  // only moves for matching requests: the first gets the 400, and a retry goes through.
  const { fetch } = globalThis;
  let seen = 0;
  vi.stubGlobal('fetch', async (address: string | URL, request?: RequestInit) => {
    const isMeant = request?.method === method && new URL(address).pathname.endsWith(`/${table}`);
    return isMeant && seen++ === 0
      ? Response.json({ message: 'Refused', code: '23514' }, { status: 400 })
      : fetch(address, request);
  });
}
afterEach(() => vi.unstubAllGlobals());

test('an edit of which one list is refused keeps them all, also from the queue', async () => {
  const recipe = await create(soup);
  // The ingredients are valid and the steps are not. If the lists were saved one by one, the salt
  // would remain after the refusal.
  const edit = { recipe, changes: { ingredients: salt, prep_steps: burnt } };
  await expect(update(edit)).rejects.toThrow('check constraint');
  expect(await storedBook()).toMatchObject([soup]);

  // Offline the same edit is accepted into the queue and refused only when it is sent; the stored
  // recipe must again be untouched.
  await connect(false);
  await update(edit);
  await connect(true);
  expect(await storedBook()).toMatchObject([soup]);

  // A valid edit still goes through afterwards, and the steps it doesn't mention stay as they
  // were.
  await update({ recipe, changes: { ingredients: salt, tags: [] } });
  expect(await storedBook()).toMatchObject([{ ...soup, ingredients: salt, tags: [] }]);
});

const garlic = [{ name: 'Ajo', amount: '1' }];

// Each row gives the choice, further edited columns, the expected ingredients and whether the edit
// is made online. The title stays 'Sopa' even in the first row, because choosing the server drops
// the whole edit.
test.each([
  ['server', { title: 'Caldo' }, garlic, false],
  ['server', {}, garlic, true],
  ['merge', {}, [...garlic, ...salt], false],
  ['local', {}, salt, false],
] as const)(
  'lists that another device has replaced follow the choice of %s, with columns %o',
  async (choice, columns, ingredients, isOnline) => {
    const recipe = await create(soup);
    await connect(isOnline);
    const lists = { recipe_ingredients: garlic.map((one) => ({ ...one, position: 0 })) };
    // Plays the other device: new_lists replaces the ingredients, and the fresh lists_version
    // makes the recipe held by the test outdated.
    await database.asPlatform((sql) =>
      sql('update recipes set new_lists = $2, lists_version = gen_random_uuid() where id = $1', [
        recipe.id,
        JSON.stringify(lists),
      ]),
    );
    // Based on the soup's old lists, so it must end as a conflict. In the merge both sides have
    // dropped leek and water, which leaves garlic from one and salt from the other.
    await update({ recipe, changes: { ...columns, ingredients: salt } });
    await connect(true);

    await expect.poll(() => useOfflineStore.getState().conflicts).toHaveLength(1);
    const { conflicts, resolveConflict } = useOfflineStore.getState();
    for (const { id } of conflicts) await resolveConflict(id, choice);
    await expect.poll(() => useOfflineStore.getState().pending).toBe(0);
    expect(await storedBook()).toMatchObject([{ title: 'Sopa', ingredients }]);
  },
);

// The columns are the stored list, the common earlier one, the user's own and the result. In the
// second row the user has moved 3 to the front and the other device has added 'new': 3 1 2 new. In
// the first row only the other device has changed the order, so its order wins.
test.each([
  ['their order stays', '3 2 1', '1 2 3', '1 2 3 new', '3 2 1 new'],
  ['the user’s own order stays', '1 2 3 new', '1 2 3', '3 1 2', '3 1 2 new'],
  ['both have added salt', 'Salt:1 Salt:2', 'Salt:1', 'Salt:1 Salt:3', 'Salt:1 Salt:2 Salt:3'],
  ['both have added the same', 'Salt Tea', 'Salt', 'Salt Tea', 'Salt Tea'],
])('lines merge sensibly: %s', async (_, stored, before, own, merged) => {
  const lines = (text: string) =>
    text.split(' ').map((line) => {
      // 'Salt:1' becomes salt with the amount 1, and 'Tea' gets an empty amount.
      const [name, amount = ''] = line.split(':');
      return { name, amount };
    });
  // Calls the database function itself, as the merge happens there and not in the client.
  const [answer] = await database.asPlatform((sql) =>
    sql<{ list: unknown }>('select private.merge_recipe_list($1, $2, $3) as list', [
      JSON.stringify(lines(stored)),
      JSON.stringify(lines(before)),
      JSON.stringify(lines(own)),
    ]),
  );
  expect(answer?.list).toMatchObject(lines(merged));
});

test('merged lists keep the lines of both devices, also through a second queued edit', async () => {
  const lines = (text: string) =>
    text.split(', ').map((line) => {
      const [name = '', amount = ''] = line.split(' ');
      return { name, amount };
    });
  const steps = (text: string) => text.split(', ').map((instruction) => ({ instruction }));
  // The common starting point. Sal stands in it twice, so lines can't be matched by name alone.
  const recipe = await create({
    ingredients: lines('Puerro 2, Agua 1, Sal 1, Pan 1, Sal 2, Nata 1'),
    prep_steps: steps('Cortar, Hervir, Servir'),
    tags: ['vegan', 'quick'],
  });
  // Fills the cache, from which the second edit below takes its recipe while offline.
  await queryClient.fetchQuery(bookQuery());
  // The other device adds Apio and Perejil, changes Agua and the first Sal, and drops Nata. It
  // also changes the second step and swaps the tag vegan for spicy.
  const byOther = {
    recipe_ingredients: lines('Apio 1, Puerro 2, Agua 2, Sal 4, Pan 1, Sal 2, Perejil 1').map(
      (line, position) => ({ ...line, position }),
    ),
    recipe_steps: ['Cortar', 'Hervir 9 min', 'Servir'].map((text, position) => ({
      text,
      position,
    })),
    recipe_tags: [{ tag: 'quick' }, { tag: 'spicy' }],
  };
  const edit = { new_lists: byOther, lists_version: crypto.randomUUID() };
  await user.client.from('recipes').update(edit).eq('id', recipe.id).throwOnError();

  await connect(false);
  // Meanwhile the user changes Agua and the second Sal, drops Pan and adds Ajo, a step's wording
  // and a tag.
  const changes = {
    ingredients: lines('Puerro 2, Agua 3, Sal 1, Sal 5, Nata 1, Ajo 1'),
    prep_steps: steps('Cortar, Hervir, Servir frío'),
    tags: ['vegan', 'quick', 'low_carb'],
  };
  await update({ recipe, changes });
  // The cache already shows the first edit, and the second replaces its first line, Puerro, with
  // Cebolla. Both edits wait in the queue but must raise a single conflict.
  for (const edited of cachedBook()) {
    const ingredients = [...edited.ingredients.with(0, { name: 'Cebolla', amount: '1' })];
    await update({ recipe: edited, changes: { ingredients } });
  }

  await connect(true);
  await expect.poll(() => useOfflineStore.getState().conflicts).toHaveLength(1);
  const { conflicts, resolveConflict } = useOfflineStore.getState();
  for (const { id } of conflicts) await resolveConflict(id, 'merge');
  await expect.poll(() => useOfflineStore.getState().pending).toBe(0);

  // Lines deleted on either side are gone, and lines added on either side are kept. Agua was
  // changed by both, and the user's 3 wins over the other device's 2; Sal 4 and Sal 5 each come
  // from one side.
  expect(await storedBook()).toMatchObject([
    {
      ingredients: lines('Apio 1, Cebolla 1, Agua 3, Sal 4, Sal 5, Perejil 1, Ajo 1'),
      prep_steps: steps('Cortar, Hervir 9 min, Servir frío'),
      tags: ['quick', 'spicy', 'low_carb'],
    },
  ]);
});

test('edits of different fields merge without a question', async () => {
  // The test goes on using this object after the title and protein have changed on the server, so
  // the edit must send just its own fields.
  const recipe = await create(soup);
  await database.asPlatform((sql) => sql(`update recipes set title = 'Caldo', protein_g = 4`));
  await update({ recipe, changes: { ingredients: salt, carbs_g: 9 } });
  const macros = { protein: 4, carbs: 9 };
  expect(await storedBook()).toMatchObject([{ title: 'Caldo', ingredients: salt, macros }]);
});

test('new lists whose answer is lost are no conflict with themselves', async () => {
  const recipe = await create(soup);
  const { fetch } = globalThis;
  // Every PATCH reaches the server, but its answer is thrown away. The client has to recognise its
  // own change there without ever seeing a successful reply.
  vi.stubGlobal('fetch', async (address: string | URL, request?: RequestInit) => {
    const response = await fetch(address, request);
    if (request?.method === 'PATCH') throw new TypeError('Failed to fetch');
    return response;
  });
  await update({ recipe, changes: { ingredients: salt } });
  await expect.poll(useOfflineStore.getState).toMatchObject({ pending: 0, conflicts: [] });
  expect(await storedBook()).toMatchObject([{ ingredients: salt }]);
});

test('nobody replaces the lists of another’s recipe', async () => {
  const recipe = await create(soup);
  // The edit is tried from a second account; the test then signs in as the owner again to read the
  // book.
  await signIn(await createUser(`thief${user.id.slice(0, 8)}`));
  await expect(update({ recipe, changes: { ingredients: [] } })).rejects.toThrow();
  await signIn(user);
  expect(await storedBook()).toMatchObject([soup]);
});

test('a new recipe is stored whole and once, or not at all', async () => {
  // The id is chosen beforehand so that all three attempts mean the same recipe.
  const attempt = { ...soup, id: crypto.randomUUID() };
  await expect(create({ ...attempt, prep_steps: burnt })).rejects.toThrow('check constraint');
  expect(await storedBook()).toEqual([]);

  await create(attempt);
  // Creating again with the same id updates the recipe that exists. The comparison of updated_at
  // shows that the returned version is the stored one.
  const { updated_at } = await create({ ...attempt, ingredients: salt });
  expect(await storedBook()).toMatchObject([{ ...soup, ingredients: salt, updated_at }]);
});

test('whoever makes a new recipe, it is whole when the page is closed after one request', async () => {
  const recipe = await create(soup);
  // The deleted recipe supplies the undo below, and the copy has to be made from the object in
  // hand, as its row is gone.
  const deleted = await remove(recipe);
  // Taken once before the loop, so that each replacement wraps the real fetch and not the
  // previous, already failing one.
  const { fetch } = globalThis;
  for (const make of [
    () => create(soup),
    () => duplicate(recipe),
    () => restore(deleted),
    () => importBook([soup, soup]),
  ]) {
    let writes = 0;
    vi.stubGlobal('fetch', async (address: string | URL, request?: RequestInit) => {
      // Reads pass. The first write passes too, since writes is still 0, and each later one fails,
      // as if the page had been closed.
      if ((request?.method ?? 'GET') !== 'GET' && writes++) throw new TypeError('Failed to fetch');
      return fetch(address, request);
    });
    await make();
  }
  // One each from create, duplicate and restore, and two from the import, make five whole recipes.
  expect(await storedBook()).toMatchObject([soup, soup, soup, soup, soup]);
});

test('offline, a recipe is written, edited twice, deleted and brought back', async () => {
  // Without this the cache would have no book for the offline changes to appear in.
  await queryClient.fetchQuery(bookQuery());
  await connect(false);
  await create({ ...soup, protein_g: 4 });
  // The first edit replaces lists and the second changes fields, so the queue has to combine both
  // kinds with the creation before them.
  for (const changes of [
    { ingredients: salt, tags: [] },
    { title: 'Caldo', carbs_g: 9 },
  ]) {
    for (const recipe of cachedBook()) await update({ recipe, changes });
  }
  for (const recipe of cachedBook()) await restore(await remove(recipe));

  // The 4 comes from the creation and the 9 from the second edit; neither may overwrite the other.
  const macros = { protein: 4, carbs: 9 };
  const expected = [{ ...soup, title: 'Caldo', ingredients: salt, tags: [], macros }];
  expect(cachedBook()).toMatchObject(expected);
  await connect(true);
  await expect.poll(storedBook).toMatchObject(expected);
});

// The flags say whether there is a connection during the deletion and during the undo. In the last
// row the queued deletion can be sent before it is undone.
test.each([
  ['online', true, true],
  ['offline', false, false],
  ['after reconnecting', false, true],
])(
  'undoing a deletion keeps what another device had added, and the photo: %s',
  async (_, isOnline, isOnlineAfter) => {
    const recipe = await create({ ...soup, image_path: await upload(photo) });
    // The recipe object in hand doesn't know this tag, so an undo that rebuilt the recipe from
    // that object would lose it.
    await user.client.from('recipe_tags').insert({ recipe_id: recipe.id, tag: 'quick' });
    const before = await storedBook();
    await connect(isOnline);
    const deleted = await remove(recipe);
    if (isOnline) expect(await storedBook()).toEqual([]);

    await connect(isOnlineAfter);
    await restore(deleted);
    await connect(true);
    await expect.poll(() => useOfflineStore.getState().pending).toBe(0);
    // The two version fields may change with the undo; everything else, the id included, must be
    // equal to the state before.
    const versions = { updated_at: expect.anything(), lists_version: expect.anything() };
    expect(await storedBook()).toEqual(before.map((one) => ({ ...one, ...versions })));
    expect(await photos()).toEqual([recipe.image_path]);
  },
);

test('an undo brings back another device’s lists when the deletion’s answer was lost, and nothing it has deleted', async () => {
  await create(soup);
  await queryClient.fetchQuery(bookQuery());
  // Reads the cache at each call, because the shown recipe changes as the test goes on.
  const shown = () => cachedBook()[0] ?? expect.unreachable();
  const { id } = shown();
  const new_lists = { recipe_ingredients: [{ position: 0, name: 'Sal', amount: 'pizca' }] };
  await user.client.from('recipes').update({ new_lists }).eq('id', id).throwOnError();
  // The answer to this edit has the later version of the recipe, but not its lists.
  await update({ recipe: shown(), changes: { title: 'Caldo' } });
  // The deletion is carried out but its answer never arrives, so the undo can't take the lists
  // from there. They must still come back as salt, not as the soup's old ones.
  const stop = loseAnswers('DELETE', 'recipes');
  const deleted = await remove(shown());
  stop();
  await restore(deleted);
  expect(await storedBook()).toMatchObject([{ ...soup, title: 'Caldo', ingredients: salt }]);

  await connect(false);
  const again = await remove(deleted);
  // Another device deletes the recipe while this one is offline with a deletion and an undo
  // waiting. The undo shows locally, but it must not create the recipe anew after reconnecting.
  await database.asPlatform((sql) => sql('delete from recipes'));
  await restore(again);
  expect(cachedBook()).toMatchObject([{ title: 'Caldo' }]);
  await connect(true);
  expect(await storedBook()).toEqual([]);
});

test('a photo goes only when no stored recipe needs it', async () => {
  const recipe = await create({ ...soup, image_path: await upload(photo), is_favorite: true });
  // The name is made from the user's id, digits and word characters, and the ending fits the image
  // type, since the file's own name offers none.
  expect(recipe.image_path).toMatch(/^[\w-]+\/\d+_\w+\.png$/);
  const copy = await duplicate(recipe);
  expect(copy).toMatchObject({ ...soup, is_favorite: false });

  // The new photo is uploaded before the edit is tried, so a refused edit leaves it behind without
  // a recipe.
  const edit = { recipe, changes: { image_path: await upload(photo) } };
  refuse('PATCH', 'recipes');
  await expect(update(edit)).rejects.toThrow('Refused');
  refuse('DELETE', 'recipes');
  await expect(deleteAll()).rejects.toThrow('Refused');
  // The three are the original's, the copy's own and the one uploaded for the edit. Nothing may be
  // deleted after a refusal, as the stored recipes still point to their photos.
  expect(await photos()).toHaveLength(3);

  await update(edit);
  // The same edit now succeeds, and the photo it replaced is no longer needed. Its removal may
  // come after the answer, hence the polling.
  await expect.poll(photos).not.toContain(recipe.image_path);
  await deleteAll();
  expect([await storedBook(), await photos()]).toEqual([[], []]);
});

test('an import adds every recipe with its own lists and in order, or none', async () => {
  // Each title and step carries its number, so a list attached to the wrong recipe or a change of
  // order would show.
  const entries = Array.from({ length: 130 }, (_, n) => ({
    ...soup,
    title: `Sopa ${n}`,
    prep_steps: [{ instruction: `Hervir ${n}` }],
  }));
  // The refused step is in entry 120 of 130; the entries before it must not stay behind either.
  const spoilt = entries.with(120, { ...soup, title: 'Sopa', prep_steps: burnt });
  await expect(importBook(spoilt)).rejects.toThrow('refused');
  expect(await storedBook()).toEqual([]);

  expect(await importBook(entries)).toBe(130);
  expect(buildRecipeBookFile(await storedBook()).recipes).toMatchObject(entries);
});

/** Leaves one approved recipe of somebody else's in the community. */
async function approvedSoup() {
  // Removes publications left by earlier tests, so that the approval below affects this soup only
  // and searches find nothing else.
  await database.asPlatform((sql) => sql('delete from recipe_publications'));
  // The soup has to belong to someone else. The test's own user is signed in again before the
  // publication's id is returned.
  await signIn(await createUser(`cook${user.id.slice(0, 8)}`));
  const id = await publish(await create({ ...soup, category: 'dinner' }));
  await database.asPlatform((sql) => sql(`update recipe_publications set status = 'approved'`));
  await signIn(user);
  return id;
}

test('a generated plan names only recipes of the book, and copies the community’s once', async () => {
  const source = await approvedSoup();
  const weeks = ['2026-03-02', '2026-03-09'];
  const plan = async (withCommunity: boolean) =>
    generate({ weeks, book: await storedBook(), withCommunity, filters: [], diet: 'omnivore' });
  // Collapses the repeated days into one row for each meal and recipe, sorted by meal: breakfast,
  // dinner, lunch, snack.
  const planned = () =>
    stored('distinct meal_type, recipe_id', 'recipe_meal_plans', 'meal_type').then((slots) =>
      slots.map(({ recipe_id }) => recipe_id),
    );
  // With an empty book and no community there is nothing to plan, which is reported as false.
  expect(await plan(false)).toBe(false);

  const { id: toast } = await create({ title: 'Tostada', category: 'breakfast' });
  const { id: rice } = await create({ title: 'Arroz', category: 'lunch' });
  // A snack placed by hand: generating covers breakfast, lunch and dinner and must leave it alone.
  await assign({ dayOfWeek: 0, mealType: 'snack', recipeId: toast });
  await plan(true);
  // The second run must use the copy made by the first. The book's own recipes have no dinner, so
  // the soup is needed both times.
  await plan(true);
  const [copy, ...own] = await storedBook();
  expect(copy).toMatchObject({ ...soup, source_public_id: source });
  expect(own).toHaveLength(2);
  expect(await planned()).toEqual([toast, copy?.id, rice, toast]);
  // Two weeks of 21 meals and the one snack make 43, so the second run has replaced the first
  // one's slots.
  expect(await stored('id', 'recipe_meal_plans')).toHaveLength(43);
});

test('a slot of the plan that another device has filled is replaced or cleared only when that was seen', async () => {
  const [toast, rice] = [await create({ title: 'Tostada' }), await create({ title: 'Arroz' })];
  const place = { dayOfWeek: 0, mealType: 'lunch' } as const;
  expect(await assign({ ...place, recipeId: toast.id })).toBeNull();
  // Names no seenId, so the slot's present recipe counts as unseen: it is returned and the slot
  // stays as it is. With the toast's id as seenId the same choice goes through.
  const choice = { ...place, recipeId: rice.id };
  expect(await assign(choice)).toEqual({ id: toast.id, title: 'Tostada' });
  expect(await stored('recipe_id', 'recipe_meal_plans')).toEqual([{ recipe_id: toast.id }]);
  expect(await assign({ ...choice, seenId: toast.id })).toBeNull();
  expect(await stored('recipe_id', 'recipe_meal_plans')).toEqual([{ recipe_id: rice.id }]);

  const [slot] = (await stored('*', 'recipe_meal_plans')) as unknown as MealSlot[];
  // The slot as a device would know it that still believes the toast is there. Clearing it returns
  // the current slot, and only clearing with that one deletes it.
  const old = { ...(slot as MealSlot), week_start: '2026-03-02', recipe_id: toast.id };
  const unseen = await clearSlot(old);
  expect(unseen).toMatchObject({ recipe: { title: 'Arroz' } });
  expect(await stored('id', 'recipe_meal_plans')).toHaveLength(1);
  expect(await clearSlot(unseen as MealSlot)).toBeNull();
  expect(await stored('id', 'recipe_meal_plans')).toEqual([]);
});

test('a meal ticked on two devices raises no question', async () => {
  const { id: recipeId } = await create(soup);
  await assign({ dayOfWeek: 0, mealType: 'lunch', recipeId });
  // Loads the day into the cache before the other device ticks the meal, so this device still
  // holds it as not completed.
  const { result } = mount(() => useTodayMealPlan('2026-03-02'));
  await vi.waitFor(() => expect(result.current.data).toHaveLength(1));
  const slotId = result.current.data?.[0]?.id ?? '';
  // The completion time differs from the one this device will send, but both mean the same tick.
  await user.client
    .from('recipe_meal_plans')
    .update({ is_completed: true, completed_at: '2026-03-02T12:00:00Z' })
    .eq('id', slotId)
    .throwOnError();
  await tick({ slotId, isCompleted: true });
  await expect.poll(useOfflineStore.getState).toMatchObject({ pending: 0, conflicts: [] });
});

test.each([true, false])(
  'clearing the day keeps what another device has just planned; online: %s',
  async (isOnline) => {
    const [toast, rice] = [await create({ title: 'Tostada' }), await create({ title: 'Arroz' })];
    const plan = (mealType: MealType, { id }: Recipe, seenId?: string) =>
      assign({ dayOfWeek: 0, mealType, recipeId: id, seenId });
    await plan('breakfast', toast);
    await plan('lunch', toast);
    // What this device has on its screen: toast for breakfast and lunch. The two changes after it
    // stay unseen.
    const seen = await stored<MealSlot>('*', 'recipe_meal_plans');
    await plan('lunch', rice, toast.id);
    await plan('dinner', toast);

    await connect(isOnline);
    // Only breakfast is still as it was seen and goes. Lunch has another recipe by now, and dinner
    // was not in the list.
    await clearDay(seen);
    await connect(true);
    await expect
      .poll(() => stored('meal_type, recipe_id', 'recipe_meal_plans'))
      .toEqual([
        { meal_type: 'lunch', recipe_id: rice.id },
        { meal_type: 'dinner', recipe_id: toast.id },
      ]);
  },
);

test('the community is searched without regard to accents and capitals', async () => {
  const id = await approvedSoup();
  await database.asPlatform((sql) => sql(`update recipe_publications set title = 'Puré de ñame'`));
  // The last search has a dot where the title has a letter: it must count as a plain character,
  // not as a pattern, and find nothing.
  const found = await Promise.all(
    ['PURE', 'purè de name', 'p.re'].map((search) => readCommunity(user.id, search)),
  );
  expect(found.map((recipes) => recipes.map((recipe) => recipe.id))).toEqual([[id], [id], []]);
});

test('quick taps on the heart take turns, and a refused one is taken back', async () => {
  const id = await approvedSoup();
  // Watches the own like and the count together, as a tap has to change both and a refusal has to
  // take both back.
  const { result } = mount(() => [
    useMyPublicLikes().data?.has(id),
    usePublicRecipes().data?.[0]?.likes_count,
  ]);
  await expect.poll(() => result.current).toEqual([false, 0]);
  // The second tap must see the result of the first and remove the like. If both started from the
  // same state, a like would remain.
  await Promise.all([like(id), like(id)]);
  expect(await stored('id', 'recipe_publication_likes')).toEqual([]);

  await like(id);
  // The recipe is liked at this point, so the next tap sends a DELETE; once that is refused, the
  // heart and the count of 1 must return.
  refuse('DELETE', 'recipe_publication_likes');
  await expect(like(id)).rejects.toThrow('Refused');
  await expect.poll(() => result.current).toEqual([true, 1]);
});
