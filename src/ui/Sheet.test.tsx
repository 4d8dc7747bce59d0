// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { TranslationProvider } from '@/core/texts';
import { DialogFrame } from './dialog/DialogFrame';
import { FilterChip } from './FilterChip';
import { OptionPicker } from './OptionPicker';
import { SaveButton } from './SaveButton';
import { SearchInput } from './SearchInput';
import { Sheet } from './Sheet';
import { TextInput } from './TextInput';

// Queries search the whole document, so a sheet left mounted would turn up in the next test.
afterEach(cleanup);

/**
 * The second sheet is a sibling of the first, not its child, so two independent sheets can be open
 * at once.
 */
function Page({ onSave = () => {} }: { onSave?: () => unknown }) {
  const [open, setOpen] = useState(false);
  const [sub, setSub] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        open
      </button>
      {open && (
        <Sheet title="Account" onClose={() => setOpen(false)}>
          <TextInput label="Name" defaultValue="" />
          <button type="button" onClick={() => setSub(true)}>
            more
          </button>
          <SaveButton onPress={onSave}>Save it</SaveButton>
          <p tabIndex={-1}>All saved</p>
        </Sheet>
      )}
      {sub && (
        <Sheet title="Above" onClose={() => setSub(false)}>
          text
        </Sheet>
      )}
    </>
  );
}

const button = (name: string) => screen.getByRole('button', { name });

function openSheet(onSave?: () => unknown) {
  render(<Page onSave={onSave} />, { wrapper: TranslationProvider });
  // `fireEvent.click` doesn't move the focus as a real press does. Without this line the sheet
  // would have no opener to give the focus back to.
  button('open').focus();
  fireEvent.click(button('open'));
  return screen.getByRole('dialog', { name: 'Account' });
}

test('keeps the focus inside and gives it back to what opened it', () => {
  const sheet = openSheet();
  expect(document.activeElement).toBe(sheet);

  // The interface texts are Spanish here: 'Cerrar' is the close button in the header and the first
  // stop, 'Save it' the last. jsdom doesn't move the focus on Tab by itself, so a change comes
  // from the dialog's own handling.
  button('Save it').focus();
  fireEvent.keyDown(button('Save it'), { key: 'Tab' });
  expect(document.activeElement).toBe(button('Cerrar'));
  fireEvent.keyDown(button('Cerrar'), { key: 'Tab', shiftKey: true });
  expect(document.activeElement).toBe(button('Save it'));
  // Behind the last stop, as a text that has taken over the focus may stand.
  screen.getByText('All saved').focus();
  // With `tabIndex={-1}` the paragraph can hold the focus without being a stop. Tab must wrap from
  // there too, not leave the sheet.
  fireEvent.keyDown(screen.getByText('All saved'), { key: 'Tab' });
  expect(document.activeElement).toBe(button('Cerrar'));

  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(document.activeElement).toBe(button('open'));
});

test('an opener that is gone leaves the focus to what stood around it', () => {
  const page = (isStarted: boolean, isDone: boolean) => (
    <>
      <button type="button">elsewhere</button>
      <section>
        <button type="button">details</button>
        <p>{!isDone && <button type="button">start</button>}</p>
      </section>
      {isStarted && (
        <Sheet title="Workout" onClose={() => {}}>
          text
        </Sheet>
      )}
    </>
  );
  const { rerender } = render(page(false, false), { wrapper: TranslationProvider });
  button('start').focus();
  // The opener goes in the second step, while the sheet is open, and the sheet in the third. The
  // paragraph around 'start' is then empty, so the focus goes to 'details' in the same section,
  // not to 'elsewhere', which comes first in the document but lies outside.
  for (const [isStarted, isDone] of [
    [true, false],
    [true, true],
    [false, true],
  ] as const)
    rerender(page(isStarted, isDone));
  expect(document.activeElement).toBe(button('details'));
});

test('a sheet that takes the place of another gives the focus back to what opened the first', () => {
  const page = (step?: 'Details' | 'Editor') => (
    <>
      <button type="button">event</button>
      {step && (
        <Sheet key={step} title={step} onClose={() => {}}>
          <button type="button">edit</button>
        </Sheet>
      )}
    </>
  );
  const { rerender } = render(page(), { wrapper: TranslationProvider });
  button('event').focus();
  rerender(page('Details'));
  button('edit').focus();
  // The new key unmounts one sheet and mounts the other in the same render. 'edit', which has the
  // focus, goes with the first, so the second must take over that sheet's opener instead of what
  // was focused last.
  rerender(page('Editor'));
  rerender(page());
  expect(document.activeElement).toBe(button('event'));
});

test('Escape closes only the topmost sheet, a press outside the one under it', () => {
  openSheet();
  button('more').focus();
  fireEvent.click(button('more'));
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(screen.queryByRole('dialog', { name: 'Above' })).toBeNull();
  // 'more' lies in the first sheet, so this also shows that Escape left that one open.
  expect(document.activeElement).toBe(button('more'));

  // With 'Above' gone, this is the backdrop of 'Account'. If there were none, nothing would be
  // pressed and the expectation below would fail.
  const backdrop = document.querySelector('.dialog-backdrop');
  if (backdrop) fireEvent.click(backdrop);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('saves once however often it is pressed, and keeps what was typed when that fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Holds the reject function of each save, so its length counts the saves started, and the test
  // decides when one fails.
  const refusals: ((reason: Error) => void)[] = [];
  openSheet(() => new Promise((_, refuse) => refusals.push(refuse)));
  const name = screen.getByLabelText<HTMLInputElement>('Name');
  fireEvent.change(name, { target: { value: 'Savings' } });

  const save = button('Save it');
  // Inside one `act`, what the first click changes isn't rendered before the second. A guard that
  // relied on the rendered state alone would let both through.
  act(() => {
    save.click();
    save.click();
  });
  expect(refusals).toHaveLength(1);
  expect(save.getAttribute('aria-disabled')).toBe('true');

  // The async `act` lets the rejection be handled and rendered before the alert is looked up.
  await act(async () => refusals[0]?.(new Error('refused')));
  expect(screen.getByRole('alert').textContent).toContain('No se pudo guardar');
  expect(name.value).toBe('Savings');

  // A failure must free the button again, so this press starts a second save.
  fireEvent.click(button('Save it'));
  expect(refusals).toHaveLength(2);
});

/**
 * Offers one control for each kind of change the tests tell apart: a text, a chip, a list that
 * grows or shrinks, and a search. `canSave` takes away the save button, and with it the reason to
 * ask before closing.
 */
function Editor({ canSave = true, onClose }: { canSave?: boolean; onClose: () => void }) {
  const [isMonthly, setMonthly] = useState(false);
  const [days, setDays] = useState(['Monday', 'Tuesday']);
  const [search, setSearch] = useState('');
  return (
    <Sheet title="Rule" onClose={onClose}>
      <SearchInput placeholder="Search" value={search} onChange={setSearch} />
      <TextInput label="Name" defaultValue="" />
      <FilterChip label="Monthly" active={isMonthly} onPress={() => setMonthly(!isMonthly)} />
      <ul>
        {days.map((day) => (
          <li key={day}>{day}</li>
        ))}
      </ul>
      <button type="button" onClick={() => setDays(days.slice(1))}>
        fewer
      </button>
      <button type="button" onClick={() => setDays([...days, `Day ${days.length}`])}>
        more
      </button>
      {canSave && <SaveButton onPress={() => {}} />}
    </Sheet>
  );
}

const type = (label: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value: 'Rent' } });
const pressBeside = () =>
  fireEvent.click(document.querySelector('.dialog-backdrop') ?? document.body);
const pressEscape = () => fireEvent.keyDown(document.body, { key: 'Escape' });

test.each([
  ['typed text', () => type('Name')],
  ['an added item', () => fireEvent.click(button('more'))],
])('%s isn’t thrown away by accident', async (_, enter) => {
  const close = vi.fn();
  render(<Editor onClose={close} />, { wrapper: TranslationProvider });
  enter();
  // A press outside is simply ignored once there is input: it neither closes the sheet nor asks.
  // Escape and the browser's back button do ask.
  pressBeside();
  expect(screen.queryByText('¿Cerrar sin guardar?')).toBeNull();

  // Going back uses up a history entry, so staying has to restore it. The second `back()` shows
  // that this works more than once.
  for (const leave of [pressEscape, () => window.history.back(), () => window.history.back()]) {
    leave();
    fireEvent.click(await screen.findByRole('button', { name: 'Seguir editando' }));
    // The question's entry leaves the history in its own time.
    await expect.poll(() => window.history.state).toEqual({ modalOpen: true });
    await new Promise((resolve) => setTimeout(resolve, 30));
  }
  expect(close).not.toHaveBeenCalled();
  pressEscape();
  fireEvent.click(await screen.findByRole('button', { name: 'Descartar' }));
  expect(close).toHaveBeenCalledOnce();
});

test.each([
  ['nothing was entered', true, () => {}],
  ['a chip was pressed', true, () => button('Monthly').click()],
  ['items were removed', true, () => button('fewer').click()],
  ['only a search was typed', true, () => type('Search')],
  ['it has nothing to save', false, () => type('Name')],
])('a sheet closes at once if %s', (_, canSave, enter) => {
  const close = vi.fn();
  render(<Editor canSave={canSave} onClose={close} />, { wrapper: TranslationProvider });
  // `click()` on an element isn't wrapped in `act` as `fireEvent` is; without this one, Escape
  // could come before the change is rendered.
  act(enter);
  pressEscape();
  pressBeside();
  // `close` is a mock that unmounts nothing, so the sheet is still there for the press outside:
  // one call for each way of closing.
  expect(close).toHaveBeenCalledTimes(2);
});

/**
 * Unlike `Editor`, this has a submit button of its own instead of a `SaveButton`, and stays open
 * after the form is sent.
 */
function Folder({ onClose }: { onClose: () => void }) {
  const [name, setName] = useState('');
  return (
    <DialogFrame placement="sheet" label="Folder" onClose={onClose}>
      <form
        onSubmit={(event) => {
          event.preventDefault();
          // Emptying the field stands for a finished save, after which there is nothing left to
          // lose.
          setName('');
        }}
      >
        <OptionPicker
          value="link"
          onChange={() => {}}
          options={[{ value: 'link', label: 'Link' }]}
        />
        <TextInput label="Name" value={name} onChange={({ target }) => setName(target.value)} />
        <button type="submit">add</button>
      </form>
    </DialogFrame>
  );
}

test('a form that stays after its save counts only while a text stands in it', async () => {
  const close = vi.fn();
  render(<Folder onClose={close} />, { wrapper: TranslationProvider });
  type('Name');
  pressEscape();
  fireEvent.click(await screen.findByRole('button', { name: 'Seguir editando' }));
  expect(close).not.toHaveBeenCalled();

  // The field has been edited by now, so a lasting mark for "changed" would still bring up the
  // question. That Escape closes at once shows that the present text counts.
  fireEvent.click(button('add'));
  pressEscape();
  expect(close).toHaveBeenCalledOnce();
});
