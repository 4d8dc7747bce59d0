// @vitest-environment jsdom
import { cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useModalBackHandler } from './useModalBackHandler';

function Dialog({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  useModalBackHandler(isOpen, onClose);
  return null;
}

/** The history works in its own time, a step after the other, however busy the machine is. */
async function settle() {
  // Closing waits for a timer, then for the step back and its `popstate`, so a single turn may be
  // too few.
  for (let turn = 0; turn < 6; turn++) await new Promise((resolve) => setTimeout(resolve, 5));
}

let page = 0;
beforeEach(() => {
  window.history.pushState({ page: ++page }, '', `/page/${page}`);
});
// The hook's counters belong to its module and outlive a test, so a pending step back has to
// arrive before the next test begins.
afterEach(async () => {
  cleanup();
  await settle();
});

const at = () => window.history.state;

test('Back closes the dialog and leaves the page where it was', async () => {
  const close = vi.fn();
  const { rerender } = render(<Dialog isOpen onClose={close} />);
  expect(at()).toEqual({ modalOpen: true });
  window.history.back();
  await settle();
  expect(close).toHaveBeenCalledOnce();
  // The mock closes nothing, so the dialog, still open, was given a new entry during the wait.
  // Closing it now has to take that one off too.
  rerender(<Dialog isOpen={false} onClose={close} />);
  await settle();
  expect(at()).toEqual({ page });
  expect(window.location.pathname).toBe(`/page/${page}`);
});

test('its own button takes the extra entry off again, each time', async () => {
  const close = vi.fn();
  const { rerender } = render(<Dialog isOpen={false} onClose={close} />);
  for (const isOpen of [true, false, true, false]) {
    rerender(<Dialog isOpen={isOpen} onClose={close} />);
    await settle();
    expect(at()).toEqual(isOpen ? { modalOpen: true } : { page });
  }
  // The hook's own step back also fires `popstate`, which must not pass for a press of Back.
  expect(close).not.toHaveBeenCalled();
});

test('a dialog that takes the place of another stays open', async () => {
  const close = vi.fn();
  const { rerender } = render(<Dialog key="one" isOpen onClose={close} />);
  // Another key unmounts the first dialog and mounts the second in the same update, before the
  // delayed tidying compares entries with open dialogs.
  rerender(<Dialog key="two" isOpen onClose={close} />);
  await settle();
  expect(close).not.toHaveBeenCalled();
  expect(at()).toEqual({ modalOpen: true });
});

// Back uses up one of the two entries and the tidying removes the other. The first close already
// rerenders both dialogs as closed, yet the second must still be called.
test('one Back closes two open dialogs and no entry stays behind', async () => {
  const closeAll = vi.fn(() => view.rerender(dialogs(false)));
  const dialogs = (isOpen: boolean) =>
    ['one', 'two'].map((name) => <Dialog key={name} isOpen={isOpen} onClose={closeAll} />);
  const view = render(dialogs(true));
  window.history.back();
  await settle();
  expect(closeAll).toHaveBeenCalledTimes(2);
  expect(at()).toEqual({ page });
});

test('going on to another page from a dialog is not undone', async () => {
  const { unmount } = render(<Dialog isOpen onClose={() => {}} />);
  // The new entry lacks `modalOpen`, which tells the tidying not to step back although an entry is
  // left over.
  window.history.pushState({ next: true }, '', '/next');
  unmount();
  await settle();
  expect(window.location.pathname).toBe('/next');
});
