/*
 * Checks how stored events and academic rows become entries on the calendar, how a form turns back
 * into stored columns, and how overlapping blocks are laid out. Cases that depend on the device
 * set its time zone first, then expand an event and compare the resulting days and times. The
 * editing tests go full circle: entry to form, form to columns, columns to entries again. The zone
 * is global state, so it is restored after each test.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { loadTexts, translate as t } from '@/core/texts';
import { timeText } from '../views/entryParts';
import { type AcademicRows, academicEntries } from './academicEntries';
import { type Calendar, type CalendarEntry, type EventRow, endText, isAllDay } from './entry';
import {
  type EventFormData,
  eventColumns,
  formOf,
  movedTo,
  newForm,
  seriesForm,
  startingOn,
} from './eventForm';
import { eventEntries, movedAlong } from './ownEntries';
import { layoutOverlappingEvents } from './weekLayout';
import { zonedTimeToInstant } from './zones';

const BOGOTA = 'America/Bogota';
const MADRID = 'Europe/Madrid';
const AUCKLAND = 'Pacific/Auckland';

await loadTexts('es', 'calendar');

/**
 * Dates read their local zone from TZ, so this has to run before the entries are expanded.
 */
const deviceIn = (zone: string) => vi.stubEnv('TZ', zone);
afterEach(() => vi.unstubAllEnvs());

const calendars = [{ id: 'c', name: 'Casa', color: 'teal' }] as Calendar[];
/**
 * Fills in an id, a known calendar and a title, which a case can override. The last argument is
 * the day that an event without a start falls on.
 */
const expand = (...events: Partial<EventRow>[]) =>
  eventEntries(
    events.map((event) => ({ id: 'e', calendar_id: 'c', title: 'Cita', ...event }) as EventRow),
    calendars,
    '2025-06-01',
  );
const shown = (entry: CalendarEntry) =>
  `${entry.id} ${entry.date}${isAllDay(entry) ? '' : ` ${entry.time} ${entry.ampm}`}`;
const weekly = { is_recurring: true, recurrence_frequency: 'weekly' };
const defaults = { title: 'Nuevo', color: 'teal', date: '2025-06-01' };

test.each([
  ['2025-03-05T09:00:00', BOGOTA, '2025-03-05T14:00:00.000Z'],
  ['2025-03-30T01:59:00', MADRID, '2025-03-30T00:59:00.000Z'],
  // Skipped by the clocks, then shown twice.
  ['2025-03-30T02:30:00', MADRID, '2025-03-30T01:30:00.000Z'],
  ['2025-10-26T02:30:00', MADRID, '2025-10-26T00:30:00.000Z'],
  ['2025-04-06T03:00:00', AUCKLAND, '2025-04-05T15:00:00.000Z'],
  ['2025-03-05T00:00:00', 'Asia/Kathmandu', '2025-03-04T18:15:00.000Z'],
  ['2025-01-05T09:00:00', 'Europe/London', '2025-01-05T09:00:00.000Z'],
  ['2025-03-05T09:00:00+01:00', BOGOTA, '2025-03-05T08:00:00.000Z'],
])('%s in %s is %s', (text, timeZone, instant) => {
  // An hour that the clocks skip moves forward: 02:30 on 30 March becomes 01:30 UTC, which is
  // 03:30 in Madrid. An hour shown twice takes its first pass. A text with an offset of its own
  // ignores the zone, as the last row shows.
  expect(zonedTimeToInstant(text, { timeZone }).toISOString()).toBe(instant);
});

describe('events', () => {
  // Noon in Madrid is 11:00 UTC on 25 March and 10:00 UTC in April, so Bogotá sees 06:00 and then
  // 05:00. Auckland changes its own clocks on 6 April, which moves the last one from 11 PM to 10
  // PM.
  const meeting = {
    ...weekly,
    timezone: MADRID,
    start_time: '2025-03-25T12:00:00+01:00',
    recurrence_until: '2025-04-08',
  };
  test.each([
    [MADRID, ['e 2025-03-25 12:00 PM', 'e-r1 2025-04-01 12:00 PM', 'e-r2 2025-04-08 12:00 PM']],
    [BOGOTA, ['e 2025-03-25 06:00 AM', 'e-r1 2025-04-01 05:00 AM', 'e-r2 2025-04-08 05:00 AM']],
    [AUCKLAND, ['e 2025-03-26 12:00 AM', 'e-r1 2025-04-01 11:00 PM', 'e-r2 2025-04-08 10:00 PM']],
  ])('a series at noon in Madrid, across the changes of the clocks, seen in %s', (zone, all) => {
    deviceIn(zone);
    expect(expand(meeting).map(shown)).toEqual(all);
  });

  test.each([BOGOTA, MADRID, AUCKLAND])('all-day events keep their days in %s', (zone) => {
    deviceIn(zone);
    const form = { ...newForm('c', '2025-03-29'), is_all_day: true, timezone: MADRID };
    const trip = eventColumns({ ...form, end_date: '2025-03-30' }, defaults);
    expect(expand(eventColumns(form, defaults), trip).map(shown)).toEqual([
      'e 2025-03-29',
      'e-d0 2025-03-29',
      'e-d1 2025-03-30',
    ]);
    // The weekend had only 47 hours, and the one in October has 49.
    const autumn = { ...trip, ...movedTo(trip, '2025-10-25') };
    // Moved into the 49-hour weekend and out of it again, the trip must still cover two days,
    // neither more nor fewer.
    expect(expand({ ...autumn, ...movedTo(autumn, '2025-11-01') }).map(shown)).toEqual([
      'e-d0 2025-11-01',
      'e-d1 2025-11-02',
    ]);
  });

  // At this instant it is already 1 February in Madrid, at 04:00, and in Auckland, at 16:00; the
  // monthly cases rely on that.
  const start_time = '2025-01-31T22:00:00-05:00';
  const monthly = { is_recurring: true, recurrence_frequency: 'monthly' };
  test.each<[string, Partial<EventRow>, string[]]>([
    [
      'over midnight',
      { end_time: '2025-02-01T01:00:00-05:00' },
      ['e-d0 2025-01-31 10:00 PM', 'e-d1 2025-02-01'],
    ],
    [
      'an exception',
      { ...weekly, recurrence_until: '2025-02-14', recurrence_exceptions: ['2025-02-07'] },
      ['e 2025-01-31 10:00 PM', 'e-r2 2025-02-14 10:00 PM'],
    ],
    ['an unknown zone', { is_recurring: true, timezone: 'Mars/Base' }, ['e 2025-01-31 10:00 PM']],
    [
      'from 07:00 back to 01:00 in Madrid',
      { start_time: '2025-01-31T07:00:00+01:00', end_time: '2025-01-31T01:00:00+01:00' },
      ['e 2025-01-31 01:00 AM'],
    ],
    ['no start', { start_time: null }, ['e 2025-06-01']],
    ['an unreadable start', { ...weekly, start_time: 'soon' }, []],
    ['a deleted calendar', { calendar_id: 'gone' }, []],
  ])('%s', (_, event, entries) => {
    deviceIn(BOGOTA);
    // The case is spread last, so it can replace even the start. An occurrence left out keeps its
    // number: without e-r1 the next is still e-r2.
    expect(expand({ start_time, ...event }).map(shown)).toEqual(entries);
  });

  test.each([
    [BOGOTA, ['01-31', '02-28', '03-31', '04-30', '05-31']],
    // It begins in the evening, which is the next day there.
    [MADRID, ['02-01', '03-01', '04-01', '05-01', '06-01']],
    [AUCKLAND, ['02-01', '03-01', '04-01', '05-01', '06-01']],
  ])('a monthly series from the 31st in Bogotá, seen in %s', (zone, days) => {
    deviceIn(zone);
    const series = { ...monthly, start_time, timezone: BOGOTA, recurrence_until: '2025-05-31' };
    // The short February doesn't stick: March has its 31st again. The end on 31 May counts in the
    // series' zone, so 1 June still appears in Madrid and Auckland.
    expect(expand(series).map(({ date }) => date.slice(5))).toEqual(days);
  });

  test('a monthly series from 29 February ends after a year, on the 28th', () => {
    deviceIn(MADRID);
    const entries = expand({ ...monthly, start_time: '2024-02-29T09:00:00+01:00' });
    // The first one and twelve more: without recurrence_until the series runs for a year, and the
    // last falls in a February without a 29th.
    expect(entries).toHaveLength(13);
    expect(entries.map(({ date }) => date).filter((day) => !day.endsWith('-29'))).toEqual([
      '2025-02-28',
    ]);
  });

  test.each([
    [weekly, 53],
    [{ ...monthly, start_time: '2025-01-15T12:00:00Z' }, 13],
    [{ ...weekly, recurrence_until: '2035-01-01' }, 100],
    [{ end_time: '2035-01-01T00:00:00Z' }, 100],
  ])('%o gives %i entries', (event, count) => {
    // Without an end date a weekly series has its first day and 52 more. Long spans stop at 100
    // entries, whether they repeat or simply last for years.
    expect(expand({ start_time, ...event })).toHaveLength(count);
  });

  test('every day of an event fills the form with the stored instants, in its own zone', () => {
    deviceIn(AUCKLAND);
    // In Madrid this runs from 28 March 18:00 to 30 March 09:30. In Auckland it begins on the 29th
    // at 06:00, so the device shows two days, yet the form of each must say the 28th.
    const stored = { start_time: '2025-03-28T17:00:00.000Z', end_time: '2025-03-30T07:30:00.000Z' };
    const forms = expand({ ...stored, timezone: MADRID }).map(formOf);
    expect(forms).toHaveLength(2);
    for (const form of forms) {
      expect(form).toMatchObject({ date: '2025-03-28', start_time: '18:00', end_time: '09:30' });
      expect(eventColumns(form, defaults)).toMatchObject(stored);
    }
  });

  test('a moved event lands on the day of the device, also when its own zone has another one', () => {
    deviceIn(BOGOTA);
    const call = {
      timezone: MADRID,
      start_time: '2025-03-05T01:00:00+01:00',
      end_time: '2025-03-05T01:45:00+01:00',
    };
    const [moved] = expand({ ...call, ...movedTo(call, '2025-04-04') });
    // The call keeps 01:00 in Madrid, which in Bogotá is 19:00 of the day before in early March
    // but 18:00 in April. To be seen on 4 April it has to start on the 5th in Madrid; its end is
    // 18:45 on the device.
    expect(moved).toMatchObject({ date: '2025-04-04', time: '06:00', endMinute: 18 * 60 + 45 });
  });

  // 17:30 in Bogotá is 23:30 in Madrid until the clocks change there, on 30 March, and then past midnight.
  test.each(['2025-03-29', '2025-03-30', '2025-03-31'])('a call moved to %s stays there', (day) => {
    deviceIn(MADRID);
    const call = { timezone: BOGOTA, start_time: '2025-03-05T17:30:00-05:00' };
    // On 30 March no 17:30 in Bogotá fits the day in Madrid: that of the 29th is 23:30 on the
    // 29th, that of the 30th is 00:30 on the 31st. Only the day is compared here, not the hour.
    expect(expand({ ...call, ...movedTo(call, day) })).toMatchObject([{ date: day }]);
  });

  test.each([
    [MADRID, '2025-04-02'],
    [BOGOTA, '2025-04-02'],
    // Stored by a device in Bogotá, before exceptions were days of the event's zone.
    [BOGOTA, '2025-04-01'],
  ])('seen in %s, a series at one in the morning in Madrid lacks %s', (zone, exception) => {
    deviceIn(zone);
    const start_time = '2025-03-26T01:00:00+01:00';
    const series = { ...weekly, timezone: MADRID, start_time, recurrence_until: '2025-04-09' };
    const ids = expand({ ...series, recurrence_exceptions: [exception] }).map(({ id }) => id);
    expect(ids).toEqual(['e', 'e-r2']);
    // Bogotá shows this occurrence on 1 April, but its occurrenceDay is 2 April there too, since
    // it counts in the series' zone.
    expect(expand(series)[1]?.occurrenceDay).toBe('2025-04-02');
  });

  // Madrid changes its clocks on 30 March.
  test.each([
    ['weekly', '03-19', 1, {}, ['03-19', '03-26', '04-09']],
    ['weekly', '03-19', 1, { date: '2025-03-27' }, ['03-20', '03-27', '04-10']],
    ['weekly', '03-19', 3, { date: '2025-03-31' }, ['03-10', '03-17', '03-31']],
    ['weekly', '03-19', 3, { isRecurring: false }, ['04-09']],
    ['monthly', '01-31', 1, {}, ['01-31', '02-28', '04-30']],
    ['monthly', '01-31', 1, { date: '2025-03-01' }, ['02-01', '03-01', '05-01']],
    ['monthly', '01-31', 3, { date: '2025-04-10' }, ['01-10', '02-10', '04-10']],
    ['monthly', '02-28', 1, { date: '2025-03-31' }, ['02-28', '03-31', '05-31']],
  ])(
    'a %s series from %s, after its appointment %i was edited: %o',
    (frequency, first, at, edit, days) => {
      deviceIn(BOGOTA);
      const rule = { is_recurring: true, recurrence_frequency: frequency, timezone: MADRID };
      const [start_time, end_time] = ['T18:00', 'T19:30'].map((time) =>
        zonedTimeToInstant(`2025-${first}${time}:00`, { timeZone: MADRID }).toISOString(),
      );
      const whole = { ...rule, start_time, end_time, recurrence_until: '2025-05-31' };
      // The fourth occurrence becomes the end and the third an exception. Weekly from 03-19, that
      // leaves 03-19, 03-26 and 04-09.
      const [, , third, last] = expand(whole);
      const series = {
        ...whole,
        recurrence_until: String(last?.occurrenceDay),
        recurrence_exceptions: [String(third?.occurrenceDay)],
      } as EventRow;
      // Without the exception the index counts the full series, so 3 is the last appointment.
      const opened = expand({ ...series, recurrence_exceptions: [] })[at] as CalendarEntry;
      const form = { ...formOf(opened), ...edit };
      const changed = eventColumns(seriesForm(form, opened), defaults);
      const move = { opened: opened.occurrenceDay, moved: form.date };
      // The end and the gap must move with the rest: the appointment of 03-26 put on 03-27 gives
      // 03-20, 03-27 and 04-10, still without the third one, now 04-03.
      const entries = expand({ ...series, ...changed, ...movedAlong(series, changed, move) });
      expect(entries.map(({ occurrenceDay, date }) => (occurrenceDay ?? date).slice(5))).toEqual(
        days,
      );
      // The form shows Madrid's time, so it says 18:00 on both sides of the clock change, though
      // Bogotá sees 12:00 and then 11:00.
      expect(new Set(entries.map((entry) => formOf(entry).start_time))).toEqual(new Set(['18:00']));
      // Alone, it keeps its own hour and length.
      const { start, end } = { start: opened.startMinute, end: opened.endMinute };
      const alone = eventColumns({ ...formOf(opened), isRecurring: false }, defaults);
      expect(expand(alone)).toMatchObject([
        { date: opened.date, startMinute: start, endMinute: end },
      ]);
    },
  );

  test.each([
    ['weekly', '2025-02-12', '2025-04-16', 'monthly', ['02-16', '03-16', '04-16']],
    ['weekly', '2025-02-03', '2025-03-31', 'monthly', ['03-31', '04-30']],
    [
      'monthly',
      '2025-03-31',
      '2025-04-30',
      'weekly',
      ['04-02', '04-09', '04-16', '04-23', '04-30'],
    ],
  ])(
    'a %s series from %s, whose appointment on %s was made %s',
    (before, first, day, now, days) => {
      // The edited appointment keeps its day, and the new rhythm is laid back from it, but not
      // before the old start: weekly back from 04-30 ends at 04-02, since 03-26 lies before 03-31.
      deviceIn(BOGOTA);
      const start_time = `${first}T09:00:00-05:00`;
      const rule = { is_recurring: true, recurrence_until: '2025-04-30' };
      const series = { ...rule, recurrence_frequency: before, start_time } as EventRow;
      const opened = expand(series).find(({ date }) => date === day) as CalendarEntry;
      const form = { ...formOf(opened), recurringFrequency: now };
      const changed = eventColumns(seriesForm(form, opened), defaults);
      const entries = expand({ ...series, ...changed, ...movedAlong(series, changed) });
      expect(entries.map(({ date }) => date.slice(5))).toEqual(days);
    },
  );

  test('alone, an appointment takes one day, also where the end of its series was entered as its own', () => {
    deviceIn(BOGOTA);
    const [start_time, end_time] = ['2025-03-05T09:00:00-05:00', '2025-06-25T11:00:00-05:00'];
    // The end lies sixteen weeks after the start. Only its hour counts for an occurrence, so the
    // second one runs from 09:00 to 11:00 on 12 March.
    const opened = expand({ ...weekly, start_time, end_time })[1] as CalendarEntry;
    const alone = eventColumns({ ...formOf(opened), isRecurring: false }, defaults);
    expect(
      [opened, ...expand(alone)].map((entry) => `${entry.date} ${timeText(entry, t)}`),
    ).toEqual(Array(2).fill('2025-03-12 09:00 AM – 11:00 AM'));
  });

  const wall = (text: string, timeZone: string) =>
    zonedTimeToInstant(text, { timeZone }).toISOString();

  // 2025-03-30 and 2025-10-26 have 23 and 25 hours in Madrid, 2025-04-06 has 25 in Auckland.
  test.each([
    ['until midnight', MADRID, '03-29T22:00 03-30T00:00', ['29 10:00 PM – 12:00 AM']],
    ['until midnight, in October', MADRID, '10-26T22:00 10-27T00:00', ['26 10:00 PM – 12:00 AM']],
    [
      'until midnight, typed on one day',
      BOGOTA,
      '01-31T22:00 01-31T00:00',
      ['31 10:00 PM – 12:00 AM'],
    ],
    [
      'a night',
      AUCKLAND,
      '04-05T22:00 04-06T06:00',
      ['05 10:00 PM – 06:00 AM', '06 Hasta 06:00 AM'],
    ],
    [
      'a trip',
      MADRID,
      '02-28T09:00 03-02T17:00',
      ['28 09:00 AM', '01 Todo el día', '02 Hasta 05:00 PM'],
    ],
    ['two days', BOGOTA, '01-31T09:00 02-01T17:00', ['31 09:00 AM', '01 Hasta 05:00 PM']],
    [
      'a trip without an hour for its end',
      MADRID,
      '03-28T10:00 03-30T23:59:59',
      ['28 10:00 AM', '29 Todo el día', '30 Todo el día'],
    ],
    ['a day and a midnight', BOGOTA, '01-30T22:00 02-01T00:00', ['30 10:00 PM', '31 Todo el día']],
    ['without an end', AUCKLAND, '04-06T18:00 04-06T18:00', ['06 06:00 PM']],
  ])('%s, in %s', (_, zone, span, days) => {
    deviceIn(zone);
    const [start_time, end_time] = span.split(' ').map((one) => wall(`2025-${one}`, zone));
    const texts = expand({ start_time, end_time, timezone: zone }).map(
      (entry) => `${entry.date.slice(8)} ${timeText(entry, t)}`,
    );
    // An end at midnight belongs to the day before and opens no new one; typed on the day of the
    // start, it means the midnight after it. An end equal to the start counts as none.
    expect(texts).toEqual(days);
  });

  test('an occurrence ends where the clocks of its zone put it, and not at the first one’s hour', () => {
    deviceIn(BOGOTA);
    const [start_time, end_time] = ['16:00', '17:00'].map((at) =>
      wall(`2025-03-25T${at}:00`, MADRID),
    );
    const series = { ...weekly, timezone: MADRID, start_time, end_time };
    const hours = expand({ ...series, recurrence_until: '2025-04-01' }).map(
      (entry) => `${entry.time} ${endText(entry)}`,
    );
    expect(hours).toEqual(['10:00 11:00 AM', '09:00 10:00 AM']);
  });

  test('a shift of 24 hours has an end, and an event without a length none', () => {
    deviceIn(BOGOTA);
    const start_time = '2025-03-05T09:00:00-05:00';
    const entries = ['2025-03-06T14:00:00Z', '2025-03-05T14:00:00Z'].map(
      (end_time) => expand({ start_time, end_time, timezone: BOGOTA })[0] as CalendarEntry,
    );
    // Both ends have the clock time of the start, so the minute alone can't tell them apart: a
    // full day gives 540, no length gives undefined.
    expect(entries.map(({ endMinute }) => endMinute)).toEqual([9 * 60, undefined]);
    expect(entries.map((entry) => formOf(entry).end_time)).toEqual(['09:00', '']);
  });

  test('the end follows a start that is typed or moved back, unless it is on a later day', () => {
    const lastDayAfter = (form: EventFormData, ...typed: string[]) => {
      // Writes into the form that was passed in, so each typed date builds on the one before. That
      // is why trip is copied from form before the first call.
      for (const date of typed) Object.assign(form, startingOn(date, form));
      return form.end_date;
    };
    const form = newForm('c', '2025-12-26');
    const trip = { ...form, end_date: '2025-12-28' };
    // A half-typed year such as 0002 and an emptied field must not break the rule: the one-day
    // event still ends on its start, the trip still on the 28th.
    expect(lastDayAfter(form, '0002-12-26', '', '2026-12-26', '2025-12-06')).toBe('2025-12-06');
    expect(lastDayAfter(trip, '0002-12-27', '2025-12-27')).toBe('2025-12-28');
  });
});

test('deadlines and weekly classes, without the dated sessions or archived semesters', () => {
  deviceIn(BOGOTA);
  const term = { start_date: '2025-02-28', end_date: '2025-03-12' };
  const schedule = [{ day: 3, startTime: '09:00', endTime: '11:00', classroom: 'B2' }];
  // Listed twice in the sessions below, yet it must give one slot only.
  const monday = { subject_id: 'art', day_of_week: 1, start_time: '14:00:00' };
  const rows = {
    semesters: [
      { id: 'now', ...term },
      { id: 'old', ...term, is_archived: true },
    ],
    subjects: [
      { id: 'law', name: 'Derecho', semester_id: 'now', color: 'blue', schedule },
      { id: 'art', name: 'Arte', semester_id: 'now', schedule: [] },
      { id: 'past', name: 'Latín', semester_id: 'old', schedule },
    ],
    sessions: [monday, monday, { subject_id: 'art', start_time: '2025-03-04T15:00:00Z' }],
    projects: [
      { id: 'p1', title: 'Parcial', type: 'exam', due_date: '2025-03-01' },
      {
        id: 'p2',
        title: 'Ensayo',
        subject_id: 'law',
        due_date: '2025-03-02',
        due_time: '14:30:00',
      },
      { id: 'p3', title: 'Sin fecha' },
    ],
  } as unknown as AcademicRows;
  // The order is checked as well, deadlines before classes, and so are the colours: the essay
  // takes the blue of its subject, the exam and the art class get the defaults.
  const entries = academicEntries(rows, { exam: 'Examen', assignment: 'Tarea', class: 'Clase' });
  expect(entries.map((entry) => `${shown(entry)} ${entry.title} ${entry.color}`)).toEqual([
    'p1 2025-03-01 [Examen] Parcial bg-error',
    'p2 2025-03-02 2:30 PM [Tarea] Ensayo blue',
    'class-law-0-0 2025-03-05 9:00 AM Derecho blue',
    'class-law-0-1 2025-03-12 9:00 AM Derecho blue',
    'class-art-0-0 2025-03-03 2:00 PM Arte bg-primary',
    'class-art-0-1 2025-03-10 2:00 PM Arte bg-primary',
  ]);
});

test.each([
  ['overlapping', '630-690 600-660', '600+45 645+45'],
  ['crowded', '540-555 540-555 540-555', '540+28 568+28 596+28'],
  ['touching', '540-600 600-660', '540+60 600+60'],
  ['chained by a long one', '480-720 490-520 600-660', '480+80 560+80 640+80'],
  ['ending on a later day', '1320-60', '1320+60'],
  ['late', '1320-1440', '1320+120'],
])('the blocks of %s events', (_, minutes, blocks) => {
  const entries = minutes.split(' ').map((span) => {
    const [startMinute, endMinute] = span.split('-').map(Number);
    return { startMinute, endMinute };
  });
  // Overlapping events share the time that they cover together: 600 to 690 is 90 minutes, so two
  // blocks get 45 each. Three events within 15 minutes would get 5 each, and 28 is expected
  // instead. Events that only touch don't share.
  const laidOut = layoutOverlappingEvents(entries).map(({ top, height }) => `${top}+${height}`);
  expect(laidOut.join(' ')).toBe(blocks);
});
