/*
 * Checks what visitors see without an account: the start page, the notices staff put on it, and
 * the legal documents. Settings and announcements are written straight to the database before the
 * page opens that shows them. They belong to the service and not to an account, so tests that
 * change what others would see take it away again. Clicks on downloads are followed the other way,
 * from the page into the audit log.
 */
import { expect, expectAccessible, test } from './fixtures.ts';
import { storeSetting } from './service.ts';

/**
 * Runs inside the browser when handed to `page.evaluate`, so it can't use variables of the test.
 */
const scrollTop = () => window.scrollY;

test('the start page leads in, answers questions and counts downloads', async ({
  page,
  context,
  services,
}) => {
  // Only the address for PC is given, which leaves one download announced as coming soon.
  await storeSetting(services, 'dynamic_links', JSON.stringify({ pc: '/favicon.svg?pc' }));
  await page.goto('/');
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Deja de saltar');
  await expect(page.getByRole('button', { name: 'Descargar .EXE' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Próximamente' })).toHaveCount(1);
  await expectAccessible(page);

  // The wait has to begin before the click, or the new tab could open unnoticed.
  const opened = context.waitForEvent('page');
  await page.getByRole('button', { name: 'Descargar .EXE' }).click();
  expect((await opened).url()).toContain('favicon.svg?pc');
  const countClicks = () =>
    services.database.asPlatform((sql) =>
      sql(`select details->>'platform' as platform from public.app_audit_logs
           where action = 'download_click'`),
    );
  // An array must match in length too: one click has to leave exactly one row, whoever else has
  // used this log.
  await expect.poll(countClicks).toMatchObject([{ platform: 'windows' }]);

  const answers = page.locator('#faq p:visible');
  // The second question closes the first, so one answer stays open. Pressing it again closes it,
  // and none is left.
  for (const [question, open] of [
    ['sin conexión', 1],
    ['privados', 1],
    ['privados', 0],
  ] as const) {
    await page.getByRole('button', { name: question }).click();
    await expect(answers).toHaveCount(open);
  }

  await page.getByRole('button', { name: 'Cambiar a tema claro' }).click();
  // The theme has to survive a reload, so it can't live in the page's memory alone.
  await page.reload();
  await expect(page.locator('html')).not.toHaveClass(/dark/);
  await expect(page.getByRole('button', { name: 'tema claro' })).toHaveAttribute(
    'aria-pressed',
    'true',
  );

  await page.getByRole('link', { name: 'Crear cuenta' }).click();
  await expect(page).toHaveURL('/signup');
  await page.getByRole('link', { name: 'Volver al Inicio' }).click();
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Deja de saltar');
  await page.getByRole('link', { name: 'Abrir App Web' }).click();
  await expect(page).toHaveURL('/login');
});

test('the start page shows what staff have to say, and gives way to the dashboard', async ({
  page,
  services,
  newUser,
  openAs,
}) => {
  const sql = (text: string) => services.database.asPlatform((run) => run(text));
  await storeSetting(services, 'maintenance_mode', true);
  // Twenty times 17 characters make 340, too long for one line of a banner.
  await sql(`insert into public.app_announcements (title, message, display_type)
     values ('Corte de luz', repeat('Volvemos pronto. ', 20), 'banner')`);
  await page.goto('/');
  // The whole application is loaded for it.
  await expect(page.getByText('Plataforma en Mantenimiento Programado')).toBeVisible({
    timeout: 30_000,
  });
  await expect(page.getByRole('heading', { name: 'Deja de saltar' })).toHaveCount(1);
  const message = page.getByRole('button', { name: 'Volvemos pronto' });
  await message.click();
  // A difference of 0 means that no text is cut off at the side once the message has been pressed.
  expect(await message.evaluate((text) => text.scrollWidth - text.clientWidth)).toBe(0);
  await page.getByRole('link', { name: 'Crear cuenta', exact: true }).first().click();
  await expect(page).toHaveURL(/\/signup$/);
  // Both have to go before the last part, which expects the application itself and not the
  // maintenance notice.
  await sql('delete from public.app_announcements');
  await storeSetting(services, 'maintenance_mode');

  await openAs(await newUser(), '/');
  await expect(page).not.toHaveURL(/\/$/);
  await expect(page.getByRole('heading', { name: 'Deja de saltar' })).toHaveCount(0);
});

test('legal documents in both languages, with their contents', async ({ page }) => {
  // The loop ends on the cookies page, and the link below leads from there to the terms.
  for (const path of ['terms', 'privacy', 'cookies']) {
    await page.goto(`/${path}`);
    await expect(page.getByRole('article').getByRole('heading', { level: 1 })).toBeVisible();
  }
  await expectAccessible(page);

  await page.getByRole('link', { name: 'Términos de Servicio' }).click();
  await page.getByRole('button', { name: /^Índice \(/ }).click();
  // The word boundary keeps #5 from matching #50 as well.
  await page.getByRole('button', { name: /#5\b/ }).click();
  await expect(page).toHaveURL(/#./);
  // An attribute selector takes any id, while `#id` would break on one that starts with a digit.
  const section = page.locator(`[id="${new URL(page.url()).hash.slice(1)}"]`);
  // Scrolling may take a while, so the position is polled. The section has to come to rest about
  // 90 pixels below the top: 87 is off by 3 and passes, 96 is off by 6 and doesn't. Without a box
  // the distance is 90, which fails too.
  await expect
    .poll(async () => Math.abs(((await section.boundingBox())?.y ?? 0) - 90))
    .toBeLessThan(5);
  await page.getByRole('button', { name: 'Subir al inicio' }).last().click();
  await expect.poll(() => page.evaluate(scrollTop)).toBe(0);

  await page.getByRole('combobox').selectOption('en');
  await expect(page.getByRole('heading', { name: 'Terms of Service' })).toBeVisible();
  await expect(page.getByRole('article')).toContainText('Last updated');
});

/**
 * Nothing in the second heading spells "pagos"; it shares only its number with the link "2.
 * Pagos". The filler of 1,400 characters in each section makes the page long enough to scroll.
 */
const ownTerms = [
  '# REGLAS',
  '[2. Pagos](#pagos) y [otra](javascript:alert(1))',
  ...Array.from(
    { length: 9 },
    (_, place) => `## ${place + 1}. Punto ${place + 1}\n\n${'Texto. '.repeat(200)}`,
  ),
].join('\n\n');

test("the service's own text replaces ours, and an address leads into it", async ({
  page,
  services,
}) => {
  await storeSetting(services, 'legal_docs', { terms_es: ownTerms });
  // Capitals on purpose: the section is found all the same, and the address ends in the small
  // letters of the link.
  await page.goto('/terms#PAGOS');
  const section = page.getByRole('heading', { name: '2. Punto 2' });
  await expect(section).toBeInViewport();
  await expect(page).toHaveURL(/#pagos$/);
  // The link keeps its words but loses its script address.
  await expect(page.getByRole('link', { name: 'otra' })).toHaveAttribute('href', '');
  await storeSetting(services, 'legal_docs');
});
