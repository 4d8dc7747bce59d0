/*
 * Describes a benchmark of the self-care page for a user with five years of entries. The seed
 * fills the tables for that user, content locates one of the seeded habits, and interact adds a
 * glass, ticks a habit, changes the day and types into the journal.
 */
import type { Bench } from '@tests/bench';

export default {
  preferences: { selfcare_onboarding: true },
  // It is one statement, in which the later inserts draw on the days and on the ids that the
  // habits insert returns. The series starts at -1, which is tomorrow, so a browser whose date is
  // ahead of the database still finds entries. It makes 1827 days and thus 18270 habit logs, two
  // in three of them completed.
  seed: ({ user, sql }) =>
    sql(
      `with days as (
         select current_date - n as date, n from generate_series(-1, 5 * 365) n
       ), habits as (
         insert into public.selfcare_habits (user_id, title, position)
         select $1, 'Rutina ' || n, n from generate_series(1, 10) n returning id, position
       ), water as (
         insert into public.selfcare_water_logs (user_id, date, glasses)
         select $1, date, 2 + n % 7 from days
       ), sleep as (
         insert into public.selfcare_daily_entries (user_id, date, sleep_hours)
         select $1, date, 6 + n % 3 from days
       ), journal as (
         insert into public.selfcare_journal_entries (user_id, date, mood, energy_level, reflection_text)
         select $1, date, 'good', 3, repeat('Un buen día. ', 20) from days
       ), meals as (
         insert into public.selfcare_meals (user_id, meal_date, type, content)
         select $1, date, type, 'Plato ' || n from days, unnest('{breakfast,lunch,dinner}'::text[]) type
       )
       insert into public.selfcare_habit_logs (user_id, habit_id, date, completed)
       select $1, id, date, (n + position) % 3 > 0 from days, habits`,
      [user.id],
    ),
  rows: [
    {
      name: 'self-care, five years with 10 habits',
      path: '/selfcare',
      content: (page) => page.getByRole('checkbox', { name: /^Rutina 10/ }),
      async interact(page) {
        await page.getByRole('button', { name: '+1 Vaso' }).click();
        await page.getByRole('checkbox').first().click();
        await page.getByRole('group').getByRole('button').first().click();
        // Exact, as the name would otherwise match a button such as Editar comida too.
        await page.getByRole('button', { name: 'Editar', exact: true }).click();
        await page.getByLabel('Reflexión libre').pressSequentially('Dormí bien');
      },
    },
  ],
} satisfies Bench;
