/*
 * Fills the database with users and support conversations, and describes two console pages to
 * measure against them. For each page, `content` locates what shows that the data has arrived, and
 * `interact` is what is then done on it. The regular expressions rely on the names and subjects
 * made in `seed`.
 */
import type { Bench } from '@tests/bench';

export default {
  // The order matters: the later statements read `public.app_users`, whose rows exist only once
  // the accounts have been inserted.
  async seed({ sql }) {
    await sql(
      `insert into auth.users (id, email, raw_user_meta_data)
       select gen_random_uuid(), 'persona' || n || '@example.org',
         jsonb_build_object('name', 'Persona ' || n, 'username', 'persona' || n)
       from generate_series(1, 5000) n`,
    );
    // Spreads the sign-up dates over 700 days, as one insert would give them nearly the same
    // moment.
    await sql(
      `update public.app_users set created_at = now() - random() * interval '700 days'
       where email like 'persona%'`,
    );
    // Gives 2,000 of the 5,000 users a conversation, each with a description of 320 characters.
    await sql(
      `insert into public.support_chats (user_id, subject, type, description, contact_name)
       select id, 'Consulta de ' || full_name, 'chat', repeat('Necesito ayuda. ', 20), full_name
       from public.app_users where email like 'persona%' limit 2000`,
    );
  },
  rows: [
    {
      name: 'console, 5,000 users',
      path: '/admin',
      staff: true,
      content: (page) => page.getByText(/^persona\d+@/),
      // Still matches many rows: 12, 120 to 129 and 1200 to 1299 make 111 of the seeded addresses.
      interact: (page) =>
        page.getByRole('main').getByRole('textbox').pressSequentially('persona12'),
    },
    {
      name: 'support desk, 2,000 conversations',
      path: '/admin?tab=support',
      staff: true,
      content: (page) => page.getByText(/^Consulta de Persona/),
      async interact(page) {
        await page.getByRole('main').getByRole('textbox').pressSequentially('persona 1');
        await page
          .getByRole('button', { name: /^Consulta de/ })
          .first()
          .click();
        // Waits for a button of the opened conversation, so the interaction covers loading it and
        // not just the click.
        await page.getByRole('button', { name: 'Asignármelo' }).waitFor();
      },
    },
  ],
} satisfies Bench;
