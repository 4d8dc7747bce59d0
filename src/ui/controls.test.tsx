// @vitest-environment jsdom
import {
  render as baseRender,
  cleanup,
  createEvent,
  fireEvent,
  screen,
} from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { TranslationProvider } from '@/core/texts';
import { CodeInput } from './CodeInput';
import { ConfirmationModal } from './ConfirmationModal';
import { DateSelector } from './DateSelector';
import { FilterChip } from './FilterChip';
import { Icon } from './Icon';
import { ignoreSecondPress } from './ignoreSecondPress';
import { MoneyInput } from './MoneyInput';
import { Toggle } from './Toggle';

// The tests share one document: a field "Saldo" left by one would make the lookup in the next
// ambiguous.
afterEach(cleanup);

const render = (node: ReactNode) => baseRender(node, { wrapper: TranslationProvider });
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });

test('a guarded confirmation waits for the word, and forgets it when closed', () => {
  const confirm = vi.fn();
  // Rendering the same component again keeps its state, so the empty word after reopening comes
  // from the closing itself, not from a fresh mount.
  const dialog = (isOpen: boolean) => (
    <ConfirmationModal
      isOpen={isOpen}
      onClose={() => {}}
      onConfirm={confirm}
      title="Delete"
      requireTypedWord="  ELIMINAR  "
    />
  );
  const { rerender } = render(dialog(true));
  const type = (value: string) =>
    fireEvent.change(screen.getByLabelText('Escribe "ELIMINAR" para confirmar'), {
      target: { value },
    });
  // Case and outer spaces don't count, in the required word as in the typed one; a space inside or
  // a letter too many does.
  for (const [text, disabled] of [
    ['', true],
    ['elimi nar', true],
    ['eliminars', true],
    [' eliminar ', false],
  ] as const) {
    type(text);
    expect(button('Eliminar').disabled).toBe(disabled);
  }
  fireEvent.click(button('Eliminar'));
  expect(confirm).toHaveBeenCalledOnce();
  // `isOpen` is still true: confirming leaves the closing to the caller.
  expect(screen.getByRole('dialog')).toBeTruthy();

  rerender(dialog(false));
  rerender(dialog(true));
  expect(button('Eliminar').disabled).toBe(true);
});

test('a switch follows its caller, or itself without one, and does not press its row', () => {
  const row = vi.fn();
  const change = vi.fn();
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a row that can be pressed
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same
    <div onClick={row}>
      <Toggle checked={false} onChange={change} ariaLabel="controlled" />
      <Toggle ariaLabel="own" />
    </div>,
  );
  // The first switch reports the press but stays off, since its `checked` never changes here; the
  // second has no `checked` and turns itself on.
  for (const [name, checked] of [
    ['controlled', 'false'],
    ['own', 'true'],
  ] as const) {
    const toggle = screen.getByRole('switch', { name });
    fireEvent.click(toggle);
    expect(toggle.getAttribute('aria-checked')).toBe(checked);
  }
  expect(change).toHaveBeenCalledExactlyOnceWith(true);
  expect(row).not.toHaveBeenCalled();
});

test('taking a filter off leaves the focus on its chip, which the second half of a double press doesn’t open', () => {
  const [open, clear] = [vi.fn(), vi.fn()];
  render(<FilterChip label="15 dic" active onPress={open} onClear={clear} clearLabel="Quitar" />);
  button('Quitar').focus();
  fireEvent.click(button('Quitar'));
  expect(clear).toHaveBeenCalledOnce();
  // `active` stays true here because the caller does nothing, so the focus has to move without new
  // props.
  expect(document.activeElement).toBe(button('15 dic'));
  // This click follows the first at once, as the second half of a double press would, and lands on
  // the chip that now has the focus.
  fireEvent.click(button('15 dic'));
  expect(open).not.toHaveBeenCalled();
});

test('the strip stays on the day its page holds', () => {
  const change = vi.fn();
  render(<DateSelector value={new Date(2026, 0, 31, 9)} onDateChange={change} />);
  // "Mar" is Tuesday: the day after 31 January 2026 is a Sunday, so the 3rd is 3 February, month
  // index 1. The hour of the value, 9, is kept.
  fireEvent.click(button('Mar 3'));
  expect(change).toHaveBeenCalledExactlyOnceWith(new Date(2026, 1, 3, 9));
  // `value` wasn't changed by the mock, so the 31st must still be the pressed day.
  expect(screen.getByRole('button', { pressed: true }).textContent).toContain('31');
  // The browser's own way back.
  fireEvent.keyDown(button('Mar 3'), { key: 'ArrowLeft', altKey: true });
  expect(change).toHaveBeenCalledOnce();
});

test('an amount shows what was understood, and refuses what wasn’t', () => {
  const change = vi.fn();
  render(<MoneyInput label="Saldo" value={1500} onChange={change} />);
  const field = screen.getByLabelText<HTMLInputElement>('Saldo');
  expect(field.value).toBe('1.500');
  fireEvent.change(field, { target: { value: '12.5' } });
  expect(field.value).toBe('12,5');
  // Text without an amount leaves the last understood value in place and raises an alert; the
  // caller hears nothing new, so its last call is still 12.5.
  fireEvent.change(field, { target: { value: 'mil' } });
  expect(field.value).toBe('12,5');
  expect(screen.getByRole('alert').textContent).toMatch('monto');
  expect(change).toHaveBeenLastCalledWith(12.5);
});

// "<" is Backspace and "←" moves the caret.
test.each([
  ['25,000', '25.000', 25_000],
  ["1'500.000,5", '1.500.000,5', 1_500_000.5],
  ['150000', '150.000', 150_000],
  ['12.50', '12,50', 12.5],
  ['1500<', '150', 150],
  ['0,125', '0,12', 0.12],
  ['1500←←←23', '123.500', 123_500],
])('the keys %s give %s', (keys, text, amount) => {
  const change = vi.fn();
  render(<MoneyInput label="Saldo" value={null} onChange={change} />);
  const field = screen.getByLabelText<HTMLInputElement>('Saldo');
  // The field rewrites its text after a key, so the caret is read anew each time. For `1500←←←23`
  // it stands behind the dot of `1.500`; the 2 makes `12.500` and the 3 `123.500`.
  for (const key of keys) {
    const caret = field.selectionStart ?? 0;
    if (key === '←') field.setSelectionRange(caret - 1, caret - 1);
    else if (key === '<') {
      field.setRangeText('', caret - 1, caret, 'end');
      // The input type tells deleting from typing: `1500<` leaves `1.50` in the field, which must
      // become 150, while a typed `12.50` is a decimal.
      fireEvent.input(field, { inputType: 'deleteContentBackward' });
    } else {
      field.setRangeText(key, caret, caret, 'end');
      fireEvent.input(field, { inputType: 'insertText', data: key });
    }
  }
  expect(field.value).toBe(text);
  expect(change).toHaveBeenLastCalledWith(amount);
});

test('an icon from a row loads, and an unknown one becomes a neutral sign', async () => {
  render(
    <>
      <Icon name="campaign" label="known" />
      <Icon name="no_such_thing" label="unknown" />
    </>,
  );
  const path = (name: string) => screen.getByRole('img', { name }).querySelector('path');
  // The drawings arrive asynchronously, so this waits up to ten seconds for a path before the two
  // are compared.
  await vi.waitFor(() => expect(path('unknown')).toBeTruthy(), 10_000);
  expect(path('known')?.getAttribute('d')).not.toBe(path('unknown')?.getAttribute('d'));
});

test('only the second half of a double press is ignored where a row goes at once', () => {
  const pressed = vi.fn();
  render(
    <>
      <button type="button" onClickCapture={ignoreSecondPress} onClick={pressed}>
        Remove
      </button>
      <button type="button" onClick={pressed}>
        Moved
      </button>
    </>,
  );
  // The rows are one sequence, and a click is judged by those before it, so their order and times
  // matter. A mouse click is told by its count in `detail`: 2 and 3 are dropped, a new 1 counts
  // even 100 ms later. Touch repeats 1, so time and place decide: 2200 is dropped after 2000, 2400
  // counts again, and 3200 counts because it is 60 px away. Clicks with `detail` 0, as the
  // keyboard makes them, both count. "Moved" has no guard of its own, yet must stay quiet right
  // after "Remove", as when the next row slides under the finger.
  for (const [name, pointerType, detail, timeStamp, clientX, isTaken] of [
    ['Remove', 'mouse', 1, 1000, 0, true],
    ['Remove', 'mouse', 2, 1100, 0, false],
    ['Moved', 'mouse', 3, 1200, 0, false],
    ['Remove', 'mouse', 1, 1300, 0, true],
    ['Remove', 'touch', 1, 2000, 0, true],
    ['Remove', 'touch', 1, 2200, 0, false],
    ['Remove', 'touch', 1, 2400, 0, true],
    ['Moved', 'touch', 1, 2600, 0, false],
    ['Moved', 'touch', 1, 2800, 0, true],
    ['Remove', 'touch', 1, 3000, 0, true],
    ['Moved', 'touch', 1, 3200, 60, true],
    ['Remove', '', 0, 3300, 0, true],
    ['Remove', '', 0, 3400, 0, true],
  ] as const) {
    const click = createEvent.click(button(name), { detail, clientX });
    for (const [key, value] of Object.entries({ pointerType, timeStamp })) {
      // `timeStamp` is read-only on an event; an own property hides it and gives the click a fixed
      // time.
      Object.defineProperty(click, key, { value });
    }
    // Cleared before each click, so the count below belongs to this one alone.
    pressed.mockClear();
    fireEvent(button(name), click);
    expect(pressed.mock.calls, `${pointerType} at ${timeStamp}`).toHaveLength(isTaken ? 1 : 0);
  }
});

test.each([
  { pasted: 'PIN: 654 321', code: '654321' },
  { pasted: '12ab34', code: '1234' },
  { pasted: 'nothing', code: undefined },
])('"$pasted", pasted over a full code', ({ pasted, code }) => {
  const change = vi.fn();
  render(<CodeInput ariaLabel="PIN" value="111111" onChange={change} />);
  fireEvent.paste(screen.getByLabelText('PIN'), { clipboardData: { getData: () => pasted } });
  // The digits of the paste replace the full code instead of being added to it, and may be fewer
  // than before (`1234`). A paste without digits must not call the caller at all, or it would wipe
  // the code.
  expect(change.mock.calls).toEqual(code ? [[code]] : []);
});
