// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useOfflineStore } from '@/core/offline';
import { loadTexts, TranslationProvider } from '@/core/texts';
import ConflictDialog from './ConflictDialog';
import { SyncStatusPill } from './SyncStatusPill';

/**
 * Taken before any test changes the store, so it holds the initial values and the real actions.
 */
const fresh = useOfflineStore.getState();

beforeEach(() => {
  // `true` replaces the whole state instead of merging, which also removes a mocked
  // `resolveConflict`.
  useOfflineStore.setState(fresh, true);
  vi.useFakeTimers();
  render(
    <TranslationProvider>
      <SyncStatusPill />
      <ConflictDialog />
    </TranslationProvider>,
  );
});

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Gives undefined when the status region has no element marked as shown, which is how an idle pill
 * reads.
 */
const shown = () => screen.getByRole('status').querySelector('[data-shown]')?.textContent;

// Waiting changes outrank probing: offline with one change, the pill names the change rather than
// the attempt to connect. Online, probing without changes reads as synchronising without a number.
// One change takes the singular, four the plural.
test.each([
  [{ online: true }, undefined],
  [{ online: false }, 'Sin conexión'],
  [{ online: false, probing: true }, 'Intentando conectar…'],
  [{ online: false, probing: true, pending: 1 }, 'Sin conexión · 1 cambio pendiente'],
  [{ online: false, pending: 4 }, 'Sin conexión · 4 cambios pendientes'],
  [{ online: true, probing: true, pending: 4 }, 'Sincronizando 4 cambios…'],
  [{ online: true, pending: 1 }, 'Sincronizando 1 cambio…'],
  [{ online: true, probing: true }, 'Sincronizando…'],
])('%j reads "%s"', (state, text) => {
  act(() => useOfflineStore.setState(state));
  expect(shown()).toBe(text);
});

test('what has arrived is said for a moment', () => {
  act(() => useOfflineStore.getState().setLastSyncAt(Date.now(), true));
  expect(shown()).toBe('Sincronizado');
  // The confirmation has to be gone after 3 seconds, with nothing else changing in the store.
  act(() => vi.advanceTimersByTime(3000));
  expect(shown()).toBeUndefined();
});

test('a conflict stays until the user has chosen', async () => {
  await act(() => loadTexts('es', 'modules'));
  const resolveConflict = vi.fn();
  // Only `minutes` should be offered for comparison. The title exists in the server's row alone
  // and serves as the heading, while `lists_version` and `color` must not appear although they
  // differ.
  const conflict = {
    id: 'op_1',
    table: 'recipe_steps',
    localRow: { minutes: 5, lists_version: crypto.randomUUID(), color: 'bg-red-500' },
    serverRow: { title: 'Hervir', minutes: 10, color: 'bg-blue-500' },
  };
  act(() => useOfflineStore.setState({ resolveConflict, conflicts: [conflict as never] }));
  const dialog = screen.getByRole('dialog', { name: 'Conflicto de Sincronización' });
  expect(dialog.textContent).toContain('"Recetas"');
  // The text runs together without spaces: `51. Conservar` is the local value 5 followed by the
  // first choice, numbered 1.
  expect(dialog.textContent).toContain('HervirEn el servidor: 10Tu edición: 51. Conservar');
  // Escape must not dismiss the dialog: the button is still found afterwards, and the only
  // recorded call is that of the click.
  fireEvent.keyDown(dialog, { key: 'Escape' });
  fireEvent.click(screen.getByRole('button', { name: 'Combinar' }));
  expect(resolveConflict.mock.calls).toEqual([['op_1', 'merge']]);
});
