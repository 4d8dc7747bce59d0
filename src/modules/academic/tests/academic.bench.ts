/*
 * Describes the benchmark of the academic page: the rows to store for a user, the text that shows
 * that the page is there, and a walk through its tabs. The texts that the walk looks for are the
 * names that the seed gives, so the two must change together.
 */
import type { Bench } from '@tests/bench';

/**
 * Marks the first run as done, so that the page opens on its content.
 */
export default {
  preferences: { academic_onboarding: true },
  // Builds 10 semesters with 6 subjects each, 60 in all, with 5 grades for each subject. Together
  // with 400 projects and 500 resources these are the 1,200 rows. The projects and resources are
  // dealt out by n % 60 to the subjects numbered 0 to 59. Nothing reads from grade or project, but
  // PostgreSQL runs each inserting part of a with statement to its end. The milliseconds added to
  // created_at give the semesters a clear order.
  seed: ({ user, sql }) =>
    sql(
      `with semester as (
         insert into public.academic_semesters (user_id, name, start_date, end_date, created_at)
         select $1, 'Semestre ' || n, current_date - 30, current_date + 82, now() + n * interval '1 ms'
         from generate_series(1, 10) n returning id
       ), subject as (
         insert into public.academic_subjects (user_id, semester_id, name, color, schedule)
         select $1, id, 'Asignatura ' || n, 'bg-teal-500',
           jsonb_build_array(jsonb_build_object('day', n, 'startTime', '08:00', 'endTime', '10:00'))
         from semester, generate_series(1, 6) n returning id
       ), numbered as (
         select id, row_number() over () - 1 as at from subject
       ), grade as (
         insert into public.academic_grades (user_id, subject_id, title, weight, average)
         select $1, id, 'Corte ' || n, 20, n from subject, generate_series(1, 5) n
       ), project as (
         insert into public.academic_projects (user_id, subject_id, title, due_date)
         select $1, id, 'Trabajo ' || n, current_date + n % 90 - 20
         from generate_series(1, 400) n join numbered on at = n % 60
       )
       insert into public.academic_resources (user_id, subject_id, title, type, url)
       select $1, id, 'Recurso ' || n, 'link', 'https://example.org/' || n
       from generate_series(1, 500) n join numbered on at = n % 60`,
      [user.id],
    ),
  rows: [
    {
      name: 'academic, 60 subjects and 1,200 rows',
      path: '/academic',
      // Each semester has a subject of this name, so it appears whichever one is open.
      content: (page) => page.getByText('Asignatura 6'),
      async interact(page) {
        // Each pair is a tab and the start of a button's name on it; the first such button opens a
        // dialog.
        const visits = [
          ['Trabajos', /^Trabajo \d/],
          ['Calificaciones', /^Asignatura 1/],
          ['Recursos', /^Asignatura 1/],
        ] as const;
        for (const [tab, name] of visits) {
          await page.getByRole('tab', { name: tab }).click();
          await page.getByRole('button', { name }).first().click();
          await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click();
        }
        // Sends one key at a time, unlike fill, so the page handles eight changes. The text is
        // found inside names such as Recurso 12 and Recurso 120.
        await page.getByRole('textbox').pressSequentially('curso 12');
      },
    },
  ],
} satisfies Bench;
