/*
 * Checks the calendar's write hooks end to end: a test writes through a wrapped hook, reads the
 * list from a mounted `useCalendarEvents`, and reads the rows back with `stored`. In between it
 * cuts the connection, loses answers, or changes rows as a second device would. List and rows are
 * then compared, because a write made offline shows in the list first and reaches the server after
 * `connect(true)`. The query client and the offline store are module-wide, so tests clear the
 * cache themselves where a cold start matters.
 */
import { expect, test, vi } from 'vitest';
import { isMissingRow, queryClient } from '@/core/data';
import { useOfflineStore } from '@/core/offline';
import {
  connect,
  database,
  loseAnswers,
  mount,
  refuse,
  userPerTest,
  write,
} from '@/core/testing/services';
import { useCreateCalendar, useEnsureCalendar } from '../data/calendars';
import { useSaveCycleLog } from '../data/cycle';
import { useCalendarEvents } from '../data/entries';
import {
  restoreEvent,
  useCreateEvent,
  useDeleteEvent,
  useDeleteOccurrence,
  useMoveEntry,
  useUpdateEvent,
} from '../data/events';
import { useFindReplacedNote, useUpdateTrackingLog, useUpsertTrackingLog } from '../data/habitLogs';
import type { CalendarEntry, EventRow } from '../rules/entry';

const createCalendar = write(useCreateCalendar);
const ensureCalendar = write(useEnsureCalendar);
const createEvent = write(useCreateEvent);
const move = write(useMoveEntry);
const updateEvent = write(useUpdateEvent);
const deleteOccurrence = write(useDeleteOccurrence);
const deleteEvent = write(useDeleteEvent);
const mark = write(useUpsertTrackingLog);
const findReplacedNote = write(useFindReplacedNote);
const updateLog = write(useUpdateTrackingLog);
const saveCycleLog = write(useSaveCycleLog);

const { user, stored } = userPerTest();
/**
 * Lists and queued writes settle at no fixed moment, so checks on them poll for up to 20 seconds
 * instead of reading once.
 */
const eventually = <Value>(read: () => Value) => expect.poll(read, { timeout: 20_000 });
// One test can poll several times, and a single poll may take 20 seconds, which is longer than
// Vitest's default limit for a whole test.
vi.setConfig({ testTimeout: 60_000 });

/**
 * Gives a test a new calendar and a mounted list that has already loaded.
 */
async function openCalendar(type: string) {
  const calendarId = crypto.randomUUID();
  await createCalendar({ id: calendarId, name: 'Casa', color: 'teal', type });
  const { result, unmount } = mount(useCalendarEvents);
  // An empty array, unlike `undefined`, shows that the first load is over. Without this wait a
  // test could go offline before the list has any data.
  await eventually(() => result.current.data).toEqual([]);
  // Cuts off the year, so '2025-03-03' becomes '03-03', and sorts, so the order of the list
  // doesn't matter. It gives `undefined` as long as there is no data.
  const days = () => result.current.data?.map(({ date }) => date.slice(5)).sort();
  return { calendarId, result, days, unmount };
}

/**
 * Month index 2 is March, and 3 March 2025 is a Monday. Weekly steps up to 25 March give the 3rd,
 * 10th, 17th and 24th; the 31st falls outside.
 */
const series = (calendar_id: string) => ({
  id: crypto.randomUUID(),
  calendar_id,
  title: 'Yoga',
  start_time: new Date(2025, 2, 3, 9).toISOString(),
  is_recurring: true,
  recurrence_frequency: 'weekly',
  recurrence_until: '2025-03-25',
});

test('two devices that don’t know of one another make the same first calendar', async () => {
  // `$1` fills both `id` and `user_id`, so this calendar has the user's own id. The offline event
  // below points to that same id, which is why both devices must end up with one row.
  const makeElsewhere = (name: string) =>
    database.asPlatform((sql) =>
      sql('insert into calendars (id, user_id, name, is_default) values ($1, $1, $2, true)', [
        user.id,
        name,
      ]),
    );
  await connect(false);
  await ensureCalendar('Mi Calendario');
  const event = {
    id: crypto.randomUUID(),
    calendar_id: user.id,
    title: 'Yoga',
    date: '2025-03-03',
  };
  await createEvent(event);
  await makeElsewhere('My Calendar');
  await connect(true);
  // Nothing pending means the queue has been worked off. The calendar made elsewhere keeps its
  // name, and the event written offline still finds its calendar.
  await eventually(() => useOfflineStore.getState().pending).toBe(0);
  expect(await stored('name', 'calendars')).toEqual([{ name: 'My Calendar' }]);
  expect(await stored('title', 'calendar_events')).toEqual([{ title: 'Yoga' }]);

  // With an empty cache and a refused read, this device can't tell whether a calendar exists. The
  // call may fail, hence the empty `catch`, but it must not rename or double the stored row.
  queryClient.clear();
  const repair = refuse('GET', 'calendars');
  await ensureCalendar('Mi Calendario').catch(() => {});
  repair();
  expect(await stored('name', 'calendars')).toEqual([{ name: 'My Calendar' }]);
});

test('offline, a new series is expanded, moved, thinned out, deleted and brought back', async () => {
  const { calendarId, days, unmount } = await openCalendar('event');
  const event = series(calendarId);
  await connect(false);
  await createEvent(event);
  await eventually(days).toEqual(['03-03', '03-10', '03-17', '03-24']);
  // Starting on Tuesday the 4th turns the series into the 4th, 11th, 18th and 25th. Taking out the
  // 11th and 18th leaves two days, and the 25th shows that `recurrence_until` is inclusive.
  await updateEvent({ id: event.id, start_time: new Date(2025, 2, 4, 9).toISOString() });
  await deleteOccurrence({ id: event.id, day: '2025-03-11' });
  await deleteOccurrence({ id: event.id, day: '2025-03-18' });
  await eventually(days).toEqual(['03-04', '03-25']);

  // The deletion resolves to a copy of the event, which is what `restoreEvent` needs to bring it
  // back with its exceptions.
  const copy = await deleteEvent(event.id);
  await eventually(days).toEqual([]);
  expect(await restoreEvent(copy as EventRow)).toBe(true);
  await eventually(days).toEqual(['03-04', '03-25']);

  await connect(true);
  await eventually(() => stored('id, recurrence_exceptions', 'calendar_events')).toEqual([
    { id: event.id, recurrence_exceptions: ['2025-03-11', '2025-03-18'] },
  ]);
  unmount();
});

test.each(['online', 'offline', 'without answers'])(
  '%s, an appointment that is moved alone leaves its series in the same step',
  async (line) => {
    const { calendarId, days, unmount } = await openCalendar('event');
    const event = series(calendarId);
    await createEvent(event);
    if (line === 'offline') await connect(false);
    // The last argument is how many answers still arrive: with 0 the creations below get none,
    // while 9 leaves room for them.
    const stop = loseAnswers('POST', 'calendar_events', line === 'without answers' ? 0 : 9);
    // `instead_of` ties the new event to the day it replaces, so one write both adds 11 March and
    // takes 10 March out of the series.
    const own = {
      id: crypto.randomUUID(),
      calendar_id: calendarId,
      title: 'Yoga',
      start_time: new Date(2025, 2, 11, 9).toISOString(),
      instead_of: { series: event.id, day: '2025-03-10' },
    };
    await createEvent(own);
    await eventually(days).toEqual(['03-03', '03-11', '03-17', '03-24']);
    // Another press of the same button.
    await createEvent(own);
    // Deleting the moved appointment doesn't bring 10 March back: the exception belongs to the
    // series and outlives the event that caused it.
    await deleteEvent(own.id);
    await eventually(days).toEqual(['03-03', '03-17', '03-24']);
    stop();
    await connect(true);
    await eventually(() => stored('recurrence_exceptions, instead_of', 'calendar_events')).toEqual([
      { recurrence_exceptions: ['2025-03-10'], instead_of: null },
    ]);
    await eventually(days).toEqual(['03-03', '03-17', '03-24']);
    unmount();
  },
);

test.each([false, true])(
  'undoing an offline deletion keeps what another device has changed; reconnected before: %s',
  async (isReconnected) => {
    const { calendarId, result, unmount } = await openCalendar('event');
    const event = { ...series(calendarId), is_recurring: false };
    await createEvent(event);
    await connect(false);
    // The copy still has the title 'Yoga', as the other device's change comes afterwards.
    // Restoring must not write that older title over 'Theirs'.
    const copy = await deleteEvent(event.id);
    await database.asPlatform((sql) => sql(`update calendar_events set title = 'Theirs'`));
    // With `false` the undo happens while still offline; with `true` the connection is back before
    // it.
    await connect(isReconnected);
    expect(await restoreEvent(copy as EventRow)).toBe(true);
    await connect(true);
    await eventually(() => result.current.data).toMatchObject([{ title: 'Theirs' }]);
    expect(await stored('title', 'calendar_events')).toEqual([{ title: 'Theirs' }]);
    unmount();
  },
);

test.each([0, 1])(
  'an undo brings back what another device had stored, though the deletion got only %i answers',
  async (answered) => {
    const { calendarId, result, unmount } = await openCalendar('event');
    const event = { ...series(calendarId), is_recurring: false };
    await createEvent(event);
    await database.asPlatform((sql) => sql(`update calendar_events set title = 'Theirs'`));
    // Takes the whole row, so the undo fails the test if it loses or alters even one column. The
    // list here may still know the event as 'Yoga'.
    const before = await stored('*', 'calendar_events');
    const stop = loseAnswers('DELETE', 'calendar_events', answered);
    const copy = await deleteEvent(event.id);
    stop();
    expect(await restoreEvent(copy as EventRow)).toBe(true);
    await eventually(() => result.current.data).toMatchObject([{ title: 'Theirs' }]);
    expect(await stored('*', 'calendar_events')).toEqual(before);
    unmount();
  },
);

test('an undo of a deletion that was never sent revives nothing that another device has deleted', async () => {
  const { calendarId, result, unmount } = await openCalendar('event');
  const event = { ...series(calendarId), is_recurring: false };
  await createEvent(event);
  await connect(false);
  const copy = await deleteEvent(event.id);
  await database.asPlatform((sql) => sql('delete from calendar_events'));
  expect(await restoreEvent(copy as EventRow)).toBe(true);
  await eventually(() => result.current.data).toHaveLength(1);
  // Deletion and undo cancel each other out: the event is back in the list, yet nothing waits to
  // be sent. So reconnecting can't insert the row again.
  expect(useOfflineStore.getState().pending).toBe(0);

  await connect(true);
  await eventually(() => result.current.data).toEqual([]);
  expect(await stored('id', 'calendar_events')).toEqual([]);
  unmount();
});

test('deleting an occurrence keeps the exceptions of another device, or is refused', async () => {
  const { calendarId, unmount } = await openCalendar('event');
  const event = series(calendarId);
  await createEvent(event);
  // Writes past the hooks, so the device isn't told of 10 March. The next deletion has to add the
  // 17th to the stored list instead of replacing it.
  await user.client
    .from('calendar_events')
    .update({ recurrence_exceptions: ['2025-03-10'] })
    .eq('id', event.id);
  await deleteOccurrence({ id: event.id, day: '2025-03-17' });

  // Without a mounted list or cache, and offline, the exceptions already stored are unknown. The
  // call must reject, since a list holding only the 24th would drop the other two.
  unmount();
  queryClient.clear();
  await connect(false);
  await expect(deleteOccurrence({ id: event.id, day: '2025-03-24' })).rejects.toThrow();
  await connect(true);
  expect(await stored('recurrence_exceptions', 'calendar_events')).toEqual([
    { recurrence_exceptions: ['2025-03-10', '2025-03-17'] },
  ]);
});

test('an event moves only from where it was seen, and one that was deleted elsewhere leaves the list', async () => {
  const { calendarId, result, days, unmount } = await openCalendar('event');
  const hour = (time: number) => new Date(2025, 2, 3, time).toISOString();
  const events = ['Cita', 'Cena'].map((title, at) => ({
    id: crypto.randomUUID(),
    calendar_id: calendarId,
    title,
    start_time: hour(10 + at),
  }));
  for (const event of events) await createEvent(event);
  await eventually(days).toHaveLength(2);
  const entryOf = (title: string) =>
    result.current.data?.find((entry) => entry.title === title) as CalendarEntry;
  // Both entries are taken before the other device acts, so they carry the old times, 10:00 and
  // 11:00, into the moves below.
  const [visit, dinner] = [entryOf('Cita'), entryOf('Cena')];

  const elsewhere = () => user.client.from('calendar_events');
  await elsewhere()
    .update({ start_time: hour(15) })
    .eq('title', 'Cita');
  await elsewhere().delete().eq('title', 'Cena');
  // The row is gone, so the move rejects and the entry leaves the list as well.
  await expect(move({ entry: dinner, day: '2025-03-04' })).rejects.toSatisfy(isMissingRow);
  await eventually(days).toEqual(['03-03']);
  // The entry was seen at 10:00 but is stored at 15:00. The move resolves, is recorded as a
  // conflict and leaves the row alone, while the list goes on showing the 4th.
  await move({ entry: visit, day: '2025-03-04' });
  await eventually(() => useOfflineStore.getState().conflicts).toHaveLength(1);
  expect(await stored('start_time', 'calendar_events')).toEqual([
    { start_time: new Date(hour(15)) },
  ]);
  await eventually(days).toEqual(['03-04']);
  unmount();
});

test('a habit has one log a day, on the screen and on the server', async () => {
  const { calendarId: calendar_id, result, days, unmount } = await openCalendar('tracking');
  const elsewhere = {
    user_id: user.id,
    calendar_id,
    date: '2025-03-03',
    value: 0,
    notes: 'Lluvia',
  };
  await user.client.from('calendar_tracking_logs').insert(elsewhere);
  // The day already has a log from elsewhere. Marking it must change that row's value and leave
  // 'Lluvia' in place, as the rows read at the end show.
  await mark({ calendar_id, date: '2025-03-03', value: 1 });

  await connect(false);
  await mark({ calendar_id, date: '2025-03-03', value: 0 });
  await mark({ calendar_id, date: '2025-03-04', value: 1 });
  await mark({ calendar_id, date: '2025-03-05', value: 1, notes: 'Ayer' });
  await eventually(days).toEqual(['03-03', '03-04', '03-05']);
  const id = String(result.current.data?.find(({ notes }) => notes === 'Ayer')?.id);
  // Moves the log of the 5th onto the 4th, which has one already. The moved log takes its place,
  // so two days remain instead of two logs on one day.
  await updateLog({ id, date: '2025-03-04' });
  await eventually(days).toEqual(['03-03', '03-04']);

  await connect(true);
  await eventually(() => stored('value, notes', 'calendar_tracking_logs', 'date')).toEqual([
    { value: 0, notes: 'Lluvia' },
    { value: 1, notes: 'Ayer' },
  ]);
  // Asks which stored note a save would overwrite. On the 3rd, 'Lluvia' is at stake when another
  // log moves there or a new note is given, but not when an empty note comes without a move. The
  // 4th holds the moved log itself and the 5th is empty, so both give null.
  const replaced = (day: string, notes: string, moved?: string) =>
    findReplacedNote({ calendar_id, date: `2025-03-${day}`, notes, id: moved });
  expect([
    await replaced('03', '', id),
    await replaced('03', 'Sol'),
    await replaced('03', ''),
    await replaced('04', 'Sol', id),
    await replaced('05', 'Sol', id),
  ]).toEqual(['Lluvia', 'Lluvia', null, null, null]);
  unmount();
});

test('a cycle log keeps what another device has written in its other fields', async () => {
  const elsewhere = { date: '2025-03-10', flow_level: 'spotting', notes: 'Reposo' };
  await user.client.from('app_menstrual_logs').insert({ user_id: user.id, ...elsewhere });
  // Only the mood is sent; flow level and notes must stay as the other device wrote them.
  await saveCycleLog({ date: '2025-03-10', mood: 'tired' });
  // A new row without a flow level gets 'medium', and the spaces around the note are trimmed.
  await saveCycleLog({ date: '2025-03-11', notes: ' Mejor ' });
  expect(await stored('flow_level, mood, notes', 'app_menstrual_logs', 'date')).toEqual([
    { flow_level: 'spotting', mood: 'tired', notes: 'Reposo' },
    { flow_level: 'medium', mood: null, notes: 'Mejor' },
  ]);
});

test('the stored start of the cycle is the first day of the latest period', async () => {
  // Each step holds the day logged, its flow, the start expected afterwards and, in some, a start
  // typed beforehand. The steps build on one another, so their order matters. Spotting on 04-05
  // starts no period, while 04-06 pulls the start back from 04-07 until that date has been typed.
  const steps = [
    ['03-10', 'medium', '03-10'],
    ['03-11', 'heavy', '03-10'],
    ['02-10', 'heavy', '03-10'],
    ['04-05', 'spotting', '03-10'],
    ['04-07', 'light', '04-07'],
    // Logged afterwards.
    ['04-06', 'light', '04-06'],
    // After 04-07 was typed in the settings.
    ['04-08', 'light', '04-07', '04-07'],
    ['04-06', 'heavy', '04-07'],
    ['04-05', 'light', '04-07'],
    ['05-03', 'light', '05-03'],
    // After the day on which the period had begun was typed.
    ['06-28', 'light', '06-24', '06-24'],
  ];
  // A log far in the future stays in place during all steps and must not be taken for the latest
  // period.
  await saveCycleLog({ date: '2999-01-01', flow_level: 'light' });
  for (const [day, flow_level, start, typed] of steps) {
    // The typed date is stored before the log is saved, so the save has to respect it: 06-28 keeps
    // the typed 06-24 as its start.
    if (typed) {
      const settings = user.client.from('app_menstrual_settings');
      await settings.update({ last_period_date: `2025-${typed}` }).eq('user_id', user.id);
    }
    await saveCycleLog({ date: `2025-${day}`, flow_level });
    // The cast to text compares plain dates, with no time zone involved.
    expect(
      await stored('last_period_date::text', 'app_menstrual_settings', 'user_id'),
      `after ${day}`,
    ).toEqual([{ last_period_date: `2025-${start}` }]);
  }
});
