/*
 * Measures the fitness page for a user with a long history. The seed stores one routine for all
 * seven weekdays and 1,000 finished workouts, and each row then opens the page, waits for its
 * content and performs one interaction. The exercise list feeds both the routine and the logs, so
 * the two refer to the same exercises.
 */
import type { Bench } from '@tests/bench';

const EXERCISES = [
  ['barbell-bench-press', 'Barbell Bench Press'],
  ['dumbbell-bench-press', 'Dumbbell Bench Press'],
  ['manual_1', 'Sentadilla'],
  ['manual_2', 'Remo'],
  ['manual_3', 'Peso muerto'],
].map(([exercise_id, name]) => ({ exercise_id, name, sets: 4, reps: 10, rest_seconds: 60 }));

/**
 * Five exercises with four sets make 20 logs a workout, hence 20,000 sets over the 1,000 workouts.
 */
const logs = EXERCISES.flatMap(({ exercise_id: exerciseId, name }) =>
  [0, 1, 2, 3].map((setIndex) => ({
    exerciseId,
    name,
    setIndex,
    weight: 60 + setIndex,
    reps: 8,
    completedAt: '2026-01-01T10:00:00.000Z',
  })),
);

export default {
  preferences: { fitness_onboarding: true, weight_log_interval_days: 0 },
  async seed({ user, sql }) {
    const p_days = [0, 1, 2, 3, 4, 5, 6].map((day_of_week) => ({
      day_of_week,
      is_rest: false,
      exercises: EXERCISES,
    }));
    await user.client.rpc('replace_weekly_routine', { p_days }).throwOnError();
    // Integer division spreads the dates: n = 1, 2, 3 gives 1, 3, 5, so the workouts lie 2, 4 and
    // 6 days back, and n = 1000 lies 1,801 days back. The quotient grows by 1 or 2 at each step,
    // so no date occurs twice. Today stays free, which leaves a workout to start.
    await sql(
      `insert into public.fitness_day_statuses (user_id, date, status, progress, workout_logs)
       select $1, current_date - 1 - n * 9 / 5, 'done', 1, $2::text::jsonb from generate_series(1, 1000) n`,
      [user.id, JSON.stringify(logs)],
    );
  },
  rows: [
    {
      name: 'fitness, 1,000 workouts: ticking sets',
      path: '/fitness',
      // The routine is seeded with the English name, so this text also shows that the page has put
      // the catalogue's Spanish name in its place.
      content: (page) => page.getByText('Press de banca con barra'),
      async interact(page) {
        await page.getByRole('button', { name: 'Comenzar' }).click();
        // Typed key by key, so the cost of every keystroke is part of the interaction, unlike with
        // `fill`.
        await page.getByLabel('Serie 1, kg').pressSequentially('62,5');
        for (const set of await page.getByRole('checkbox').all()) await set.click();
      },
    },
    {
      name: 'fitness, 1,000 workouts: library',
      path: '/fitness',
      content: (page) => page.getByText('Press de banca con barra'),
      async interact(page) {
        await page.getByRole('button', { name: 'Editar', exact: true }).click();
        await page.getByRole('button', { name: 'Añadir Ejercicio desde Biblioteca' }).click();
        await page.getByLabel('Buscar ejercicio...').pressSequentially('sentadilla');
        await page
          .getByRole('button', { name: /^Añadir Sentadilla/ })
          .first()
          .click();
      },
    },
    {
      name: 'fitness, 20,000 sets: one-rep max',
      path: '/fitness',
      content: (page) => page.getByText('Press de banca con barra'),
      async interact(page) {
        await page.getByRole('button', { name: 'Progresión 1RM' }).click();
        await page.getByRole('button', { name: 'Ver Gráfico', exact: true }).first().click();
        await page.getByRole('figure').waitFor();
      },
    },
  ],
} satisfies Bench;
