// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { loadTexts, TranslationProvider } from '@/core/texts';
import { type ScheduleSlot, WEEKDAYS } from '../rules/schedule';
import { ScheduleEditor } from '../subjects/ScheduleEditor';

beforeAll(() => Promise.all(['academic', 'academicPage'].map((name) => loadTexts('es', name))));
afterEach(cleanup);

/**
 * The default times are also those the editor suggests, so an added suggestion equals `slot(1)`.
 */
const slot = (day: number, location = '') => ({
  day,
  startTime: '08:00',
  endTime: '10:00',
  location,
});
/**
 * Returns a step instead of acting at once: the table of cases is built before anything is
 * rendered, so the field can only be looked up when the step runs.
 */
const fill = (label: string, value: string) => () =>
  fireEvent.change(screen.getByLabelText(label), { target: { value } });
/**
 * The options' values are positions in `WEEKDAYS`, not the day numbers themselves.
 */
const day = (number: (typeof WEEKDAYS)[number]) => fill('Día', String(WEEKDAYS.indexOf(number)));
const press =
  (name: string, at = 0) =>
  () =>
    fireEvent.click(screen.getAllByRole('button', { name })[at] as HTMLElement);
/**
 * The spaces are deliberate: a single slot keeps them as typed, while applying the place to all
 * days trims them to `B2`.
 */
const place = fill('Lugar / Aula', ' B2 ');
const applyPlace = press('Aplicar este lugar a todos los días');

interface FormProps {
  before: ScheduleSlot[];
  report: (slots: ScheduleSlot[]) => void;
}

/**
 * Keeps the slots in state as a real parent would, so each step acts on the result of the one
 * before.
 */
function Form({ before, report }: FormProps) {
  const [slots, setSlots] = useState(before);
  const change = (next: ScheduleSlot[]) => {
    setSlots(next);
    report(next);
  };
  return <ScheduleEditor slots={slots} onChange={change} />;
}

// Each case gives a title, the slots at the start, the steps and the slots expected at the end.
// Adding a slot for day 4 leaves a suggestion for day 5, and typing 09:00 there is enough to make
// it count.
test.each<[string, ScheduleSlot[], (() => void)[], ScheduleSlot[]]>([
  ['an untouched suggestion', [], [], []],
  ['a suggestion that was added', [], [press('Añadir bloque')], [slot(1)]],
  ['what was typed', [], [day(4), place], [slot(4, ' B2 ')]],
  [
    'what was typed after another',
    [],
    [day(4), press('Añadir bloque'), fill('Inicio', '09:00')],
    [slot(4), { ...slot(5), startTime: '09:00' }],
  ],
  ['nothing that was removed', [], [day(4), press('Eliminar')], []],
  [
    'edits, also those left for another slot',
    [slot(1), slot(2), slot(3)],
    [press('Editar'), place, press('Editar'), day(5), press('Cancelar')],
    [slot(1, ' B2 '), slot(2), slot(3)],
  ],
  [
    'a place for all, and no new slot',
    [slot(1), slot(2)],
    [place, applyPlace],
    [slot(1, 'B2'), slot(2, 'B2')],
  ],
  [
    'a place for all, the new slot included',
    [slot(1)],
    [day(4), place, applyPlace],
    [slot(1, 'B2'), slot(4, 'B2')],
  ],
  [
    'a place for all after the edit is cancelled',
    [slot(1), slot(2)],
    [press('Editar'), day(6), place, applyPlace, press('Cancelar')],
    [slot(1, 'B2'), slot(2, 'B2')],
  ],
])('a schedule holds %s', async (_, before, steps, after) => {
  // Starts with the given slots, so a case in which the editor reports nothing compares against
  // them.
  let slots = before;
  const report = (changed: ScheduleSlot[]) => {
    slots = changed;
  };
  render(<Form before={before} report={report} />, { wrapper: TranslationProvider });
  await screen.findByLabelText('Día');
  for (const step of steps) step();
  expect(slots).toEqual(after);
});
