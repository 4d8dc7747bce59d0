// @vitest-environment jsdom
import {
  act,
  cleanup,
  fireEvent,
  render,
  renderHook,
  screen,
  waitFor,
} from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { Menu } from './Menu';
import { ProgressBar } from './Progress';
import { SaveButton } from './SaveButton';
import { Sheet } from './Sheet';
import { Swap } from './Swap';
import { Tabs } from './Tabs';
import { useCountdown, useToday } from './useClock';
import { useSheet } from './useSheet';

// Some tests end with a sheet still open, so unmounting has to be followed by a wait until history
// has dropped its `modalOpen` mark; otherwise a late step back could reach into the next test.
// Real timers return first because `waitFor` polls with them.
afterEach(async () => {
  vi.useRealTimers();
  cleanup();
  await waitFor(() => expect(history.state?.modalOpen).toBeUndefined());
});

const press = (name: string) => fireEvent.click(screen.getByText(name));
/**
 * Keys go to whatever has the focus at that moment, so a test that presses several in a row also
 * checks that the focus moved.
 */
const key = (name: string) => fireEvent.keyDown(document.activeElement as Element, { key: name });
const focused = () => document.activeElement?.textContent;
/**
 * Gives null when no dialog has that name, which lets the same helper check for open and closed.
 */
const dialog = (name: string) => screen.queryByRole('dialog', { name });

/**
 * The picker is a sibling of the editor, not its child, so both can be open at once, though the
 * picker is opened from a menu inside the editor. The `close` that follows a save is the one from
 * the render in which the button was pressed.
 */
function Page({ save = async () => {} }: { save?: () => Promise<void> }) {
  const [isEditing, edit, close] = useSheet();
  const [isPicking, pick, closePicker] = useSheet();
  return (
    <>
      <button type="button" onClick={() => edit(true)}>
        new
      </button>
      {isEditing && (
        <Sheet title="Editor" onClose={close}>
          <Menu
            label="More"
            items={[
              { label: 'pick', onPress: () => pick(true) },
              { label: 'off', disabled: true, onPress: () => {} },
              { label: 'last', onPress: () => {} },
            ]}
          />
          <SaveButton onPress={() => save().then(close)}>save</SaveButton>
        </Sheet>
      )}
      {isPicking && (
        <Sheet title="Picker" onClose={closePicker}>
          days
        </Sheet>
      )}
    </>
  );
}

// `answers` holds one resolver for each press of save, in order. The first belongs to the editor
// that Escape closed, and its answer comes when a second editor is open, which must stay.
test('a save that answers late leaves a sheet that was opened since', async () => {
  const answers: (() => void)[] = [];
  render(<Page save={() => new Promise((answer) => answers.push(answer))} />);
  press('new');
  press('save');
  key('Escape');
  press('new');
  // The awaited `act` lets the `then(close)` behind the promise run before the check.
  await act(async () => answers[0]?.());
  expect(dialog('Editor')).not.toBeNull();

  // This save was pressed in the sheet that is open now, so its answer does close it.
  fireEvent.click(screen.getByRole('button', { name: 'save' }));
  await act(async () => answers[1]?.());
  expect(dialog('Editor')).toBeNull();
});

test('Back closes one sheet at a time, and the focus returns to the menu that opened it', async () => {
  render(<Page />);
  press('new');
  fireEvent.click(screen.getByLabelText('More'));
  press('pick');
  // Going back is asynchronous, so the result has to be waited for. The menu item that was pressed
  // is gone by then, and the focus goes to the button of its menu.
  history.back();
  await waitFor(() => expect(dialog('Picker')).toBeNull());
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'More' }));
  history.back();
  await waitFor(() => expect(dialog('Editor')).toBeNull());
});

test.each(['Escape', 'Tab'])(
  'arrows skip disabled items, and %s closes only the menu',
  (closing) => {
    render(<Page />);
    press('new');
    fireEvent.click(screen.getByLabelText('More'));
    // The menu opens on "pick". Down skips "off" and reaches "last", Down again wraps to "pick",
    // Up wraps back to "last", then Home and End go to the two ends.
    const visited = ['ArrowDown', 'ArrowDown', 'ArrowUp', 'Home', 'End'].map((name) => {
      key(name);
      return focused();
    });
    expect(visited).toEqual(['last', 'pick', 'last', 'pick', 'last']);
    key(closing);
    expect(screen.queryByRole('menu')).toBeNull();
    // The button stands inside the editor, so finding it also shows that the sheet is still open.
    expect(document.activeElement).toBe(screen.getByRole('button', { name: 'More' }));
  },
);

function Tabbed() {
  const [tab, setTab] = useState('a');
  const tabs = ['a', 'b', 'c'].map((value) => ({ value, label: value }));
  return (
    <Tabs label="View" tabs={tabs} value={tab} onChange={setTab}>
      <Swap id={tab}>panel {tab}</Swap>
    </Tabs>
  );
}

// Left from the first tab wraps to the last. For a moment the panel already bears the name of "c"
// while it still shows the content of "a", and `findByText` waits for the exchange.
test('arrows go round the tabs, and the old panel leaves before the new one enters', async () => {
  render(<Tabbed />);
  screen.getByText('a').focus();
  key('ArrowLeft');
  expect(focused()).toBe('c');
  expect(screen.getByRole('tabpanel', { name: 'c' }).textContent).toBe('panel a');
  await screen.findByText('panel c');
});

// The value is a whole percentage held between 0 and 100: 1 of 4 gives 25, 9 of 4 would be 225 and
// stops at 100. A maximum of zero and a value that is no number both give 0 instead of reaching
// the attribute as `Infinity` or `NaN`.
test.each([
  [1, 4, '25'],
  [9, 4, '100'],
  [-1, 4, '0'],
  [3, 0, '0'],
  [Number.NaN, 4, '0'],
])('progress of %d in %d is %s', (value, max, percent) => {
  render(<ProgressBar label="Goal" value={value} max={max} />);
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe(percent);
});

const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
/**
 * Moves the clock without running any timer, as on a sleeping device; the event is then the sole
 * sign that time has passed.
 */
const sleepFor = (ms: number) => {
  vi.setSystemTime(Date.now() + ms);
  fireEvent(document, new Event('visibilitychange'));
};

// Month 11 is December, so 30 seconds are left of the year. The first change comes from a timer,
// the second, a full day of 86,400,000 ms later, from the page becoming visible.
test('today changes at midnight, also when the device slept through it', () => {
  vi.useFakeTimers({ now: new Date(2025, 11, 31, 23, 59, 30) });
  const { result } = renderHook(useToday);
  pass(30_000);
  expect(result.current).toBe('2026-01-01');
  sleepFor(86_400_000);
  expect(result.current).toBe('2026-01-02');
});

// Of 60 seconds, 10.5 pass before the pause and 0.5 after it, which leaves 49; the 99 seconds in
// between don't count. The sleep then overshoots the end by far, and five more seconds of timers
// must not call `done` again.
test('a countdown pauses, follows the clock and ends once', () => {
  vi.useFakeTimers();
  const done = vi.fn();
  const { result } = renderHook(() => useCountdown(60, done));
  act(() => result.current.start());
  pass(10_500);
  act(() => result.current.pause());
  pass(99_000);
  act(() => result.current.start());
  pass(500);
  expect(result.current.secondsLeft).toBe(49);
  sleepFor(120_000);
  pass(5000);
  expect(result.current).toMatchObject({ secondsLeft: 0, isRunning: false });
  expect(done).toHaveBeenCalledOnce();
});
