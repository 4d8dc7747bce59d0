/*
 * Seeds one chat of 1,000 lines, alternating between the customer and a staff member, then opens
 * it, waits for the newest line and sends another.
 */
import type { Bench } from '@tests/bench';

/**
 * Fixed, because the path below needs it before the seed runs.
 */
const CHAT = '5b1f0c52-8a3e-4d67-9f21-7c4e6d0a9b13';

export default {
  async seed({ user, sql, services }) {
    const staff = await services.createUser('bench_support');
    await sql(
      `insert into public.support_chats (id, user_id, subject, type) values ($1, $2, 'Larga', 'chat')`,
      [CHAT, user.id],
    );
    await sql(
      `insert into public.support_messages (chat_id, sender_id, message, created_at)
       select $1, case when n % 2 = 0 then $2 else $3 end::uuid,
         'Línea ' || n || repeat(' y algo más', n % 9), now() - (1001 - n) * interval '1 minute'
       from generate_series(1, 1000) n`,
      [CHAT, user.id, staff.id],
    );
  },
  rows: [
    {
      name: 'support, a conversation of 1,000 lines',
      path: `/support-chat/${CHAT}`,
      // Anchored at the start only, since padding follows the number.
      content: (page) => page.getByText(/^Línea 1000/),
      async interact(page) {
        await page.locator('input').pressSequentially('Muchas gracias');
        await page.keyboard.press('Enter');
        await page.getByText('Muchas gracias').last().waitFor();
      },
    },
  ],
} satisfies Bench;
