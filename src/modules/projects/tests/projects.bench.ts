/*
 * Measures the projects page with many rows, once for each of its three views. The seed fills the
 * account in a single statement, then each row opens the page, waits on `content` and runs its
 * interaction. The rows depend on their order, since each ends by switching the view.
 */
import type { Page } from '@playwright/test';
import type { Bench } from '@tests/bench';

/**
 * Goes through the settings page and back, so it must start on the projects page.
 */
async function switchView(page: Page, name: string) {
  await page.getByRole('button', { name: 'Ajustes de Proyectos' }).click();
  await page.getByRole('radio', { name }).check();
  await page.getByRole('button', { name: 'Atrás' }).click();
}

/**
 * The digit keeps the pattern from matching other labels that begin with 'Proyecto'.
 */
const content = (page: Page) => page.getByText(/^Proyecto \d/);

// The view is a preference of the account, so each row leaves it as the next one needs it.
export default {
  // Odd projects get 13 tasks and even ones 12, so 200 × 13 + 200 × 12 makes 5,000. SQL arrays
  // start at 1, hence the 1 + before each remainder.
  seed: ({ user, sql }) =>
    sql(
      `with project as (
         insert into public.dev_projects (user_id, title, description, created_at)
         select $1, 'Proyecto ' || n, 'Notas ' || n, now() - n * interval '1 hour'
         from generate_series(1, 400) n returning id, title
       )
       insert into public.dev_project_tasks (user_id, project_id, title, position, stage, priority)
       select $1, project.id, 'Tarea ' || n, n,
         (array['backlog', 'todo', 'in_progress', 'review', 'done'])[1 + n % 5],
         (array['urgent_important', 'not_urgent_important', 'urgent_not_important',
           'not_urgent_not_important'])[1 + n % 4]
       from project, generate_series(1, 12 + split_part(project.title, ' ', 2)::int % 2) n`,
      [user.id],
    ),
  rows: [
    {
      name: 'projects, 400 with 5,000 tasks',
      path: '/projects',
      content,
      async interact(page) {
        await page
          .getByRole('button', { name: /^Subtareas/ })
          .first()
          .click();
        // Without `exact`, the name would also match 'Tarea 10' to 'Tarea 13'.
        await page.getByRole('checkbox', { name: 'Tarea 1', exact: true }).click();
        await page.getByRole('button', { name: '400 proyectos' }).click();
        await page.getByRole('dialog').getByRole('textbox').pressSequentially('yecto 12');
        await page.getByRole('button', { name: 'Cerrar' }).click();
        await switchView(page, 'Tablero Kanban');
      },
    },
    {
      name: 'projects, kanban board',
      path: '/projects',
      content,
      async interact(page) {
        await page.getByRole('button', { name: 'Fase' }).first().click();
        await page.getByRole('button', { name: 'Revisión' }).click();
        await switchView(page, 'Matriz Eisenhower');
      },
    },
    {
      name: 'projects, matrix',
      path: '/projects',
      content,
      async interact(page) {
        await page.getByRole('checkbox').first().click();
        await switchView(page, 'Lista Detallada');
      },
    },
  ],
} satisfies Bench;
