/*
 * Measures the calendar page with a large account: `seed` fills the tables for one user, `content`
 * tells when entries are on the screen, and `interact` steps through both views and opens the
 * metrics.
 */
import type { Page } from '@playwright/test';
import type { Bench } from '@tests/bench';

/**
 * Going forward and back ends on the starting period, so the next view begins from the same date.
 */
async function stepTwice(page: Page, view: string) {
  await page.getByRole('radio', { name: view }).check();
  await page.getByRole('button', { name: 'Siguiente' }).click();
  await page.getByRole('button', { name: 'Anterior' }).click();
}

export default {
  preferences: { calendar_onboarding: true, calendar_view: 'weekly' },
  async seed({ user, sql }) {
    // The first 100 events are weekly series, starting 8 days apart in pairs, so that their
    // weekdays vary: from 90 days ahead to 310 days ago. The others are single, two a day, back to
    // 1,410 days ago.
    await sql(
      `with calendar as (
         insert into public.calendars (user_id, name, color) values ($1, 'Agenda', 'blue') returning id
       )
       insert into public.calendar_events (
         user_id, calendar_id, title, timezone, start_time, end_time, is_recurring, recurrence_frequency
       )
       select $1, calendar.id, 'Cita ' || n, 'Europe/Madrid', start, start + interval '1 hour',
         n <= 100, case when n <= 100 then 'weekly' end
       from calendar, generate_series(1, 3000) n,
         lateral (select current_date + 90 - n / 2 * (case when n <= 100 then 8 else 1 end)
           + (7 + n % 12) * interval '1 hour' as start) starts`,
      [user.id],
    );
    // Five habits with 1,826 days each make the 9,130 marks. Each ninth day gets the value 0,
    // which breaks the streaks.
    await sql(
      `with habit as (
         insert into public.calendars (user_id, name, color, type)
         select $1, 'Hábito ' || color, color, 'tracking'
         from unnest(array['red', 'amber', 'green', 'sky', 'violet']) color
         returning id
       )
       insert into public.calendar_tracking_logs (user_id, calendar_id, date, value)
       select $1, habit.id, current_date - n, sign(n % 9) from habit, generate_series(1, 1826) n`,
      [user.id],
    );
  },
  rows: [
    {
      name: 'calendar, 3,000 events and 9,130 marks',
      path: '/calendar',
      content: (page) => page.getByText(/^Cita \d/),
      async interact(page) {
        await stepTwice(page, 'Mensual');
        await stepTwice(page, 'Semanal');
        await page.getByRole('button', { name: 'Métricas' }).click();
        await page.getByText('Racha Máxima Histórica').waitFor();
      },
    },
  ],
} satisfies Bench;
