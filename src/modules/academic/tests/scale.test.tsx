/*
 * Drives the academic preferences form and checks the rows that end up in the tables. Each test
 * starts with `openSettings`, fires events at the rendered form and reads the result back through
 * `stored`. Writes made directly with `user.client` go past the page, so they stand for another
 * device. Saving is asynchronous, so the tests poll or wait for a visible sign before they compare
 * rows or take the next step.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { queryClient } from '@/core/data';
import { usePreferencesStore } from '@/core/preferences';
import { connect, userPerTest } from '@/core/testing/services';
import { loadTexts, TranslationProvider } from '@/core/texts';
import { PreferencesSection } from '../settings/PreferencesSection';

// Labels and buttons are found by their Spanish texts, so the catalogues must be loaded before a
// test renders.
for (const name of ['academicSettings', 'academicPage'] as const) await loadTexts('es', name);
afterEach(cleanup);

const { user, stored } = userPerTest();

const grades = () => stored('average::float', 'academic_grades');
/**
 * `->>` yields text, so values read from the preferences compare with strings, unlike the
 * averages.
 */
const scale = () =>
  stored("preferences ->> 'academic_grading_scale' as scale", 'app_user_preferences');

async function openSettings() {
  // The store is filled before the render, so the form starts from the stored values.
  await usePreferencesStore.getState().fetchPreferences(user.id);
  render(
    <QueryClientProvider client={queryClient}>
      <TranslationProvider>
        <PreferencesSection />
      </TranslationProvider>
    </QueryClientProvider>,
  );
}

test('a page that shows old credits saves only what is typed', async () => {
  await openSettings();
  const changes = [{ path: ['academic_approved_credits'], value: 52 }];
  // This happens after the page has opened, which leaves the form with the earlier approved
  // credits.
  await user.client.from('app_user_preferences').update({ changes }).eq('user_id', user.id);
  fireEvent.change(screen.getByLabelText(/carrera/i), { target: { value: '170' } });
  fireEvent.click(screen.getByRole('button', { name: 'Guardar' }));
  const credits = () =>
    stored(
      "preferences ->> 'academic_approved_credits' as approved, preferences ->> 'academic_total_career_credits' as total",
      'app_user_preferences',
    );
  // Had the form sent all of its fields, the approved credits would no longer be 52.
  await expect.poll(credits).toEqual([{ approved: '52', total: '170' }]);
});

test('the scale changes only with a connection, and never without the grades of other devices', async () => {
  await openSettings();
  const select = screen.getByRole<HTMLSelectElement>('combobox');
  const chosen = () => select.selectedOptions[0]?.text;
  const pick = (name: string) =>
    fireEvent.change(select, {
      target: { value: screen.getByRole<HTMLOptionElement>('option', { name }).value },
    });
  await vi.waitFor(() => expect(select.disabled).toBe(false));
  pick('0.0 - 10.0');
  await expect.poll(scale).toEqual([{ scale: '0.0 - 10.0' }]);
  await vi.waitFor(() => expect(chosen()).toBe('0.0 - 10.0'));

  await user.client.from('academic_grades').insert({ user_id: user.id, average: 8.6 });
  await connect(false);
  const told = vi.fn();
  window.addEventListener('show-toast', told, { once: true });
  // The pick is inside the retry, so it is repeated until the toast event arrives.
  await vi.waitFor(() => {
    pick('0 - 100');
    expect(told).toHaveBeenCalled();
  });
  expect(told.mock.calls[0]?.[0].detail.message).toMatch(/Esto necesita conexión/);
  await connect(true);
  // The refused change leaves both tables alone: the average is still 8.6 and the scale still ends
  // at 10.
  expect([await grades(), await scale()]).toEqual([[{ average: 8.6 }], [{ scale: '0.0 - 10.0' }]]);

  pick('0 - 100');
  fireEvent.click(await screen.findByRole('button', { name: 'Convertir notas' }));
  await vi.waitFor(() => expect(chosen()).toBe('0 - 100'));
  // The conversion includes the grade inserted past the page: 8.6 out of 10 becomes 86 out of 100.
  expect([await grades(), await scale()]).toEqual([[{ average: 86 }], [{ scale: '0 - 100' }]]);
});
