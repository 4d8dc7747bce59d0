// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { signInAs } from '@/core/testing/tables';
import { TranslationProvider } from '@/core/texts';
import { Sheet } from '@/ui/Sheet';
import { KeepPage } from './KeepPage';

// The kept page is tied to the session as well as to the address, so the tests need a known user
// from the start.
beforeEach(() => signInAs('ana'));
afterEach(cleanup);

/**
 * Each call builds the same tree, so `rerender` updates it instead of mounting it anew. The input
 * is uncontrolled: what is typed lives in the element alone, and finding it again proves that the
 * element survived.
 */
const gate = (isShut: boolean, page = <input aria-label="Title" />) => (
  <TranslationProvider>
    <MemoryRouter>
      <KeepPage under={isShut && <h1>Closed</h1>}>{page}</KeepPage>
    </MemoryRouter>
  </TranslationProvider>
);
/**
 * A search by label also finds hidden fields, whereas a search by role skips them. The tests use
 * the first for "not rendered" and the second for "not visible".
 */
const titles = () => screen.queryAllByLabelText('Title') as HTMLInputElement[];

test('only a page that this session had open stays behind a gate', () => {
  const { rerender } = render(gate(true));
  expect(titles()).toHaveLength(0);
  rerender(gate(false));
  fireEvent.change(titles()[0] as HTMLElement, { target: { value: 'Lunch' } });

  rerender(gate(true));
  expect(screen.queryByRole('textbox')).toBeNull();
  rerender(gate(false));
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Lunch');

  rerender(gate(true));
  signInAs('bea');
  rerender(gate(true));
  expect(titles()).toHaveLength(0);
  // Coming back as the first user doesn't bring the page back. Its address was forgotten when the
  // other session was rendered, so the field is empty once the gate opens.
  signInAs('ana');
  rerender(gate(true));
  expect(titles()).toHaveLength(0);
  rerender(gate(false));
  expect(screen.getByRole('textbox')).toHaveProperty('value', '');
});

test('a page that one gate lets through while another is shut isn’t rendered before both are open', () => {
  // True means shut, for either gate.
  const gates = (outer: boolean, inner: boolean) =>
    gate(
      outer,
      <KeepPage under={inner && <h1>Loading</h1>}>{<input aria-label="Title" />}</KeepPage>,
    );
  const { rerender } = render(gates(false, true));
  rerender(gates(true, true));
  // The inner gate opens while the outer one is shut. The inner `KeepPage` is alive but covered,
  // and its page was never open, so it still must not render.
  rerender(gates(true, false));
  expect(titles()).toHaveLength(0);
  rerender(gates(false, false));
  expect(titles()).toHaveLength(1);
});

/**
 * Opens its sheet from inside that of `Form`, which gives two sheets with a fixed order.
 */
function Day() {
  const [isOpen, setOpen] = useState(false);
  return (
    <button type="button" onClick={() => setOpen(true)}>
      day
      {isOpen && (
        <Sheet title="Calendar" onClose={() => setOpen(false)}>
          days
        </Sheet>
      )}
    </button>
  );
}

function Form() {
  const [isOpen, setOpen] = useState(true);
  return (
    isOpen && (
      <Sheet title="Form" onClose={() => setOpen(false)}>
        <Day />
      </Sheet>
    )
  );
}

const sheets = () => screen.queryAllByRole('dialog');

test.each([
  ['Escape', () => fireEvent.keyDown(document.body, { key: 'Escape' })],
  ['Back', () => window.history.back()],
])('%s closes the topmost of the sheets that came back', async (_, close) => {
  const { rerender } = render(gate(false, <Form />));
  fireEvent.click(screen.getByRole('button', { name: 'day' }));
  rerender(gate(true, <Form />));
  expect(sheets()).toEqual([]);
  rerender(gate(false, <Form />));
  // Waits until the returned sheets have their history entry in place, since the "Back" case
  // relies on it.
  await expect.poll(() => window.history.state).toEqual({ modalOpen: true });
  // Both are open again. A `Form` mounted anew would show its own sheet only, because `Day` starts
  // closed.
  expect(sheets()).toHaveLength(2);
  close();
  // Polled, because `history.back()` takes effect later and not within the call.
  await expect.poll(() => sheets().length).toBe(1);
  screen.getByRole('dialog', { name: 'Form' });
});
