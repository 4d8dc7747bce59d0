// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showInAppNotification, showToast, useNotificationStore } from '@/core/notices';
import { loadTexts, TranslationProvider } from '@/core/texts';
import { NotificationIsland } from './NotificationIsland';
import { ToastHost } from './ToastHost';

/**
 * Holds the listener that the mocked `openFeed` receives, so that a test can report a change as
 * the server would. Until a component opens the feed, it does nothing.
 */
const feed = vi.hoisted(() => ({ tell: (_change: object) => {} }));
vi.mock('@/core/data/feeds', () => ({
  openFeed: (_name: string, _watched: object, onChange: typeof feed.tell) => {
    feed.tell = onChange;
    return () => {};
  },
}));

beforeEach(async () => {
  // Texts and card are loaded while the real timers still run. Afterwards time moves only through
  // `pass`.
  await Promise.all([loadTexts('es', 'user'), import('./IslandCard')]);
  vi.useFakeTimers();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * The async variant also lets promises settle between timers, and `act` applies the state changes
 * that follow.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('a toast takes the place of the former and stays for its own time', async () => {
  render(<ToastHost />);
  const undo = vi.fn();
  act(() => showToast({ message: 'Uno' }));
  await pass(2000);
  act(() =>
    showToast({ message: 'Dos', duration: 0, action: { label: 'Deshacer', onClick: undo } }),
  );
  expect(screen.queryByText('Uno')).toBeNull();
  // Now 4900 ms have passed since the first toast. Had its timer survived the replacement, it
  // would have run out at 3000 ms and taken the second toast along.
  await pass(2900);
  fireEvent.click(screen.getByRole('button', { name: 'Deshacer' }));
  expect(undo).toHaveBeenCalledOnce();
  // Using the action also closes the toast.
  expect(screen.queryByText('Dos')).toBeNull();

  // Without a duration of its own, a toast is gone after 3000 ms.
  act(() => showToast({ message: 'Tres' }));
  await pass(3000);
  expect(screen.queryByText('Tres')).toBeNull();
});

const renderIsland = () =>
  render(
    <TranslationProvider>
      <MemoryRouter>
        <NotificationIsland />
      </MemoryRouter>
    </TranslationProvider>,
  );

test('a new announcement is told at once only while it is active and due', async () => {
  renderIsland();
  const commit_timestamp = '2026-03-10T11:59:58Z';
  // Rows are active and have an empty message unless the test says otherwise.
  const add = (row: object) =>
    act(async () => feed.tell({ commit_timestamp, new: { message: '', is_active: true, ...row } }));
  await add({ title: 'Borrador', is_active: false });
  // This one starts 62 seconds after the commit and is held back, while `Ahora`, starting 2
  // seconds after it, is already told.
  await add({ title: 'Luego', starts_at: '2026-03-10T12:01:00+00:00' });
  await add({ title: 'Ya no', ends_at: '2026-03-10T11:00:00+00:00' });
  await add({ title: 'Ahora', starts_at: '2026-03-10T12:00:00+00:00' });
  await add({ title: 'Siempre', starts_at: null });
  await pass(0);
  expect(screen.getByRole('region').getAttribute('aria-label')).toBe('Ahora');
  // Of five rows only `Ahora` and `Siempre` pass: the first is shown and the other is counted as
  // waiting.
  expect(screen.getByText('+1')).toBeTruthy();
});

test('notices of one moment are all shown, one after another, and kept', async () => {
  renderIsland();
  await act(async () => {
    // A notice without any content is neither shown nor kept, as the three titles in the store
    // confirm.
    showInAppNotification({});
    for (const title of ['Uno', 'Dos', 'Tres']) {
      // `urgent` has no entry in `islandStyles`, yet such a notice must still appear.
      showInAppNotification({ title, category: 'urgent' });
    }
  });
  const shown = () => screen.getByRole('region').getAttribute('aria-label');
  await pass(0);
  expect(shown()).toBe('Uno');
  expect(screen.getByText('+2')).toBeTruthy();
  // The store keeps the newest first, whereas the island shows the oldest first.
  expect(useNotificationStore.getState().notifications.map(({ title }) => title)).toEqual([
    'Tres',
    'Dos',
    'Uno',
  ]);

  await pass(8500);
  expect(shown()).toBe('Dos');
  // The pointer stops the countdown: even 20 seconds later the second notice is still there.
  fireEvent.pointerEnter(screen.getByRole('region'));
  await pass(20_000);
  expect(shown()).toBe('Dos');
  fireEvent.click(screen.getByTitle('Cerrar'));
  expect(shown()).toBe('Tres');
  // No pointerleave was fired, but the pause ended with the closed notice, so the last one runs
  // out after its 8 seconds.
  await pass(8000);
  expect(screen.queryByRole('region')).toBeNull();
});
