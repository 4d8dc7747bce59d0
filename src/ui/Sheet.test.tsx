// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { TranslationProvider } from '@/core/texts';
import { FilterChip } from './FilterChip';
import { SaveButton } from './SaveButton';
import { SearchInput } from './SearchInput';
import { Sheet } from './Sheet';
import { TextInput } from './TextInput';

afterEach(cleanup);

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
  button('open').focus();
  fireEvent.click(button('open'));
  return screen.getByRole('dialog', { name: 'Account' });
}

test('keeps the focus inside and gives it back to what opened it', () => {
  const sheet = openSheet();
  expect(document.activeElement).toBe(sheet);

  button('Save it').focus();
  fireEvent.keyDown(button('Save it'), { key: 'Tab' });
  expect(document.activeElement).toBe(button('Cerrar'));
  fireEvent.keyDown(button('Cerrar'), { key: 'Tab', shiftKey: true });
  expect(document.activeElement).toBe(button('Save it'));
  // Behind the last stop, as a text that has taken over the focus may stand.
  screen.getByText('All saved').focus();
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
  expect(document.activeElement).toBe(button('more'));

  const backdrop = document.querySelector('.dialog-backdrop');
  if (backdrop) fireEvent.click(backdrop);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('saves once however often it is pressed, and keeps what was typed when that fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const refusals: ((reason: Error) => void)[] = [];
  openSheet(() => new Promise((_, refuse) => refusals.push(refuse)));
  const name = screen.getByLabelText<HTMLInputElement>('Name');
  fireEvent.change(name, { target: { value: 'Savings' } });

  const save = button('Save it');
  act(() => {
    save.click();
    save.click();
  });
  expect(refusals).toHaveLength(1);
  expect(save.getAttribute('aria-disabled')).toBe('true');

  await act(async () => refusals[0]?.(new Error('refused')));
  expect(screen.getByRole('alert').textContent).toContain('No se pudo guardar');
  expect(name.value).toBe('Savings');

  fireEvent.click(button('Save it'));
  expect(refusals).toHaveLength(2);
});

function Editor({ canSave = true, onClose }: { canSave?: boolean; onClose: () => void }) {
  const [isMonthly, setMonthly] = useState(false);
  const [search, setSearch] = useState('');
  const [step, setStep] = useState(1);
  return (
    <Sheet title="Rule" onClose={onClose}>
      <SearchInput placeholder="Search" value={search} onChange={setSearch} />
      <TextInput label="Name" defaultValue="" />
      <FilterChip label="Monthly" active={isMonthly} onPress={() => setMonthly(!isMonthly)} />
      {!search && <FilterChip label="Yearly" active={false} onPress={() => {}} />}
      <output>{step}</output>
      {canSave && <SaveButton onPress={() => setStep(step + 1)} />}
    </Sheet>
  );
}

const type = (label: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value: 'Rent' } });
const press = (selector: string) =>
  fireEvent.click(document.querySelector(selector) ?? document.body);
const pressBeside = () => press('.dialog-backdrop');
const pressEscape = () => fireEvent.keyDown(document.body, { key: 'Escape' });

test.each([
  ['typed text', () => type('Name')],
  ['a choice', () => fireEvent.click(button('Monthly'))],
])('%s isn’t thrown away by accident', async (_, enter) => {
  const close = vi.fn();
  render(<Editor onClose={close} />, { wrapper: TranslationProvider });
  enter();
  pressBeside();
  expect(screen.queryByText('¿Cerrar sin guardar?')).toBeNull();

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
  ['a choice was taken back', true, () => button('Monthly').click()],
  [
    'only a search was typed, which has filtered its chips',
    true,
    () => {
      screen.getByLabelText('Search').click();
      type('Search');
    },
  ],
  ['only the next step was opened', true, () => press('[type=submit]')],
  ['it has nothing to save', false, () => type('Name')],
])('a sheet closes at once if %s', (_, canSave, enter) => {
  const close = vi.fn();
  render(<Editor canSave={canSave} onClose={close} />, { wrapper: TranslationProvider });
  act(enter);
  act(enter);
  pressEscape();
  pressBeside();
  expect(close).toHaveBeenCalledTimes(2);
});
