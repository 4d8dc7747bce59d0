// @vitest-environment jsdom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { loadTexts, TranslationProvider } from '@/core/texts';
import IslandCard from './IslandCard';
import { useIsland } from './island';

/**
 * The `key` gives each notice a new card, so the expanded state of one doesn't carry over to the
 * next.
 */
function Island() {
  const shown = useIsland((island) => island.shown);
  return shown && <IslandCard key={shown.id} entry={shown} />;
}

// The buttons are found by their Spanish labels, so these texts have to be loaded before the
// render.
beforeEach(() => loadTexts('es', 'user'));

test('a notice that was expanded leaves all the same, and the next one follows', () => {
  // Installed before the render, so that the timers which the card starts are the fake ones.
  vi.useFakeTimers();
  render(
    <TranslationProvider>
      <Island />
    </TranslationProvider>,
    { wrapper: MemoryRouter },
  );
  const { announce } = useIsland.getState();
  // The second notice is announced while the first is shown, so it has to wait its turn.
  act(() => {
    announce({ title: 'One', body: 'A long text' }, '');
    announce({ title: 'Two' }, '');
  });
  const expand = screen.getByRole('button', { name: 'Expandir' });
  // A finger leaves the button before the browser moves the focus to it.
  fireEvent.pointerEnter(expand);
  // The order is the point: the focus comes after the pointer has left, so no further leave event
  // follows that could restart the notice's departure.
  fireEvent.pointerLeave(expand);
  expand.focus();
  fireEvent.click(expand);
  expect(screen.getByRole('button', { name: 'Colapsar' })).toBeDefined();
  act(() => void vi.advanceTimersByTime(5000));
  expect(screen.getByRole('region', { name: 'Two' })).toBeDefined();

  // With the keyboard.
  const next = screen.getByRole('button', { name: 'Expandir' });
  next.focus();
  // A simulated key press doesn't cause a click as Enter does in a browser, so the click is sent
  // separately.
  fireEvent.keyDown(next, { key: 'Enter' });
  fireEvent.click(next);
  act(() => void vi.advanceTimersByTime(5000));
  // Both notices have had their turn, so nothing is left to show.
  expect(useIsland.getState().shown).toBeNull();
});
