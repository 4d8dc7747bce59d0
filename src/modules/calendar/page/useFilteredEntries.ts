import { useMemo, useState } from 'react';
import { addDays, toDayKey } from '@/core/dates';
import { useCalendarPreferences } from '../data/preferences';
import { type EntriesByDay, groupByDay } from '../rules/days';
import { type Calendar, type CalendarEntry, isHabit } from '../rules/entry';
import { isDone } from '../rules/metrics';

/** The entries of the calendars that are neither hidden nor filtered out, and the filter's state. */
export function useFilteredEntries(
  entries: CalendarEntry[] | undefined,
  allCalendars: Calendar[] | undefined,
) {
  const hidden = useCalendarPreferences()?.hidden;
  /** Calendar ids; none means all. */
  const [active, setActive] = useState<string[]>([]);

  const { days, hasAcademic } = useMemo(() => {
    const shown = (entries ?? []).filter(
      ({ calendar_id: id }) => !hidden?.includes(id) && (!active.length || active.includes(id)),
    );
    return { days: groupByDay(shown), hasAcademic: shown.some((entry) => entry.isAcademic) };
  }, [entries, hidden, active]);
  const marks = useMemo(
    () => groupByDay(entries?.filter((entry) => entry.isTracking) ?? []),
    [entries],
  );

  const calendars = (allCalendars ?? []).filter(({ id }) => !hidden?.includes(id));
  const habits = calendars.filter(isHabit);
  const isTrackingFilter =
    active.length > 0 && active.every((id) => habits.some((habit) => habit.id === id));
  return { days, marks, calendars, habits, hasAcademic, isTrackingFilter, active, setActive };
}

/** For the day strip: the colour of the last habit done on each of its days. */
export function stripColors(days: EntriesByDay, centre: Date): Record<string, string> {
  const done = [-3, -2, -1, 0, 1, 2, 3]
    .flatMap((offset) => days.get(toDayKey(addDays(centre, offset))) ?? [])
    .filter((entry) => entry.isTracking && isDone(entry));
  return Object.fromEntries(done.map(({ date, color }) => [date, color ?? '']));
}
