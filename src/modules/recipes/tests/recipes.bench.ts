/*
 * Measures the recipe book with 1,000 recipes, 333 of which have a photo. The seed uploads the
 * photos and then writes all rows in a single statement; the row below it opens the page, waits
 * for a recipe title and works through filter, search and servings.
 */
import type { Bench } from '@tests/bench';
import { PICTURE } from '@tests/picture';

export default {
  preferences: { recipes_onboarding: true },
  // Uploads n = 3, 6 … 999 to the same paths that the query stores in image_path where n % 3 = 0;
  // the two must change together.
  async seed({ user, sql }) {
    for (let n = 3; n <= 1000; n += 3) {
      await user.client.storage
        .from('recipe-images')
        .upload(`${user.id}/${n}.png`, PICTURE, { contentType: 'image/png' });
    }
    // The ids returned by the first insert feed the steps (positions 0 to 4) and the ingredients
    // (0 to 11).
    await sql(
      `with recipe as (
         insert into public.recipes (user_id, title, category, prep_time, image_path, created_at)
         select $1::uuid, 'Receta ' || n, (array['breakfast', 'lunch', 'dinner', 'dessert'])[1 + n % 4],
           '20 mins', case when n % 3 = 0 then $1::uuid || '/' || n || '.png' end,
           now() - n * interval '1 hour'
         from generate_series(1, 1000) n returning id
       ), steps as (
         insert into public.recipe_steps (recipe_id, position, text)
         select id, n, 'Mezclar y dejar reposar ' || n || ' minutos' from recipe, generate_series(0, 4) n
       )
       insert into public.recipe_ingredients (recipe_id, position, name, amount)
       select id, n, 'Ingrediente ' || left(md5(id::text || n), 2), n * 50 || ' g'
       from recipe, generate_series(0, 11) n`,
      [user.id],
    );
  },
  rows: [
    {
      name: 'recipes, 1,000 of 12 ingredients',
      path: '/recipes',
      content: (page) => page.getByText(/^Receta \d/),
      async interact(page) {
        await page.getByRole('button', { name: 'Filtros' }).click();
        await page.getByRole('button', { name: 'Cena', exact: true }).click();
        await page.getByRole('button', { name: 'Listo' }).click();
        // SQL arrays count from 1, so 'dinner' goes to n % 4 = 2. Of the titles with 'eta 12' that
        // leaves 122 and 126.
        await page.getByRole('textbox').pressSequentially('eta 12');
        await page.getByRole('button', { name: /^Receta 122/ }).click();
        await page.getByRole('button', { name: 'Más porciones' }).click();
      },
    },
  ],
} satisfies Bench;
