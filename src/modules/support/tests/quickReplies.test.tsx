// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { loadTexts, TranslationProvider } from '@/core/texts';
import { QuickReplies } from '../thread/QuickReplies';

const showToast = vi.fn();
// The listener is added once for the file and stays, so the mock behind it is cleared after a
// test, not replaced.
addEventListener('show-toast', (event) => showToast((event as CustomEvent).detail));
await loadTexts('es', 'support');

const KEY = 'support_quick_replies';
const twenty = Array.from({ length: 20 }, (_, n) => `Texto ${n}`);

afterEach(() => {
  cleanup();
  vi.clearAllMocks();
});

// Each case gives the raw stored string, the draft, the list expected afterwards and whether it
// counts as saved. Broken JSON starts an empty list, and entries that are no usable text are
// dropped. Saving is case-sensitive: "Hola" joins "hola".
test.each([
  ['over garbage', '{', ' Hola ', ['Hola'], true],
  ['beside what is no template', '[1, " ", "hola"]', 'Hola', ['hola', 'Hola'], true],
  ['that is in a full list', JSON.stringify(twenty), 'Texto 3', twenty, true],
  ['as the twenty-first', JSON.stringify(twenty), 'Hola', twenty, false],
])('saving a template %s', async (_, stored, draft, after, isSaved) => {
  localStorage.setItem(KEY, stored);
  render(<QuickReplies draft={draft} onUse={() => {}} />, { wrapper: TranslationProvider });
  fireEvent.click(await screen.findByRole('button', { name: 'Plantilla' }));

  const icon = isSaved ? 'bookmark_added' : 'warning';
  // The error text is fetched before its toast is shown, so the toast has to be waited for.
  await vi.waitFor(() =>
    expect(showToast).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ icon })),
  );
  expect(screen.queryByText('Guardada') !== null).toBe(isSaved);
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toEqual(after);
});
