/*
 * Describes one benchmark of the dashboard with all data: the event count that marks its content,
 * then three clicks that must run in this order.
 */
import type { Bench } from '@tests/bench';

export default {
  needsAllData: true,
  rows: [
    {
      name: "dashboard, every module's data",
      path: '/dashboard',
      content: (page) => page.getByText(/^\d+ eventos?$/),
      async interact(page) {
        await page.getByRole('button', { name: 'Iniciar Día' }).click();
        await page.getByRole('button', { name: 'Marcar completado' }).first().click();
        await page.getByRole('tab', { name: /^Pendientes/ }).click();
      },
    },
  ],
} satisfies Bench;
