import { useMemo } from 'react';
import { defineQuery, refresh, type TableName, useUserMutation, useUserQuery } from '@/core/data';
import { ownRows } from '@/core/data/ownRows';
import type { DayKey } from '@/core/dates';
import { oldestFirst } from '@/core/lists';
import { rowsOf } from '@/core/offline/operation';
import { applyToRows } from '@/core/offline/optimistic';
import { useTranslation } from '@/core/texts';
import { useToday } from '@/ui/useClock';
import { academicEntries } from '../rules/academicEntries';
import type { Calendar, EventRow } from '../rules/entry';
import { eventEntries, logEntries } from '../rules/ownEntries';

// The cache holds plain rows and the entries are derived from them, so that a queued write is
// expanded like a stored row.

export const calendarRows = ownRows('calendars');
export const eventRows = ownRows('calendar_events');
export const logRows = ownRows('calendar_tracking_logs');
export const deadlineRows = ownRows('academic_projects');

export const calendarsQuery = defineQuery('calendars', (userId) => calendarRows.list(userId));
export const eventsQuery = defineQuery('calendar_events', (userId) => eventRows.list(userId), {
  // While an entry that leaves its series is queued, the list shows both of its effects.
  applyWrite: (events, write) => {
    const rows = applyToRows(events, write);
    const left = leftSeries(rows, rowsOf(write)[0]?.instead_of);
    return left ? rows.map((row) => (row.id === left.id ? { ...row, ...left } : row)) : rows;
  },
  listsRows: true,
});
export const logsQuery = defineQuery('calendar_tracking_logs', (userId) =>
  logRows.list(userId, (query) => query.order('created_at')),
);

/** The series that a new entry of its own leaves, without that day, as the database stores it. */
export function leftSeries(events: readonly EventRow[], insteadOf: unknown) {
  const { series, day } = (insteadOf ?? {}) as { series?: string; day?: DayKey };
  const row = events.find(({ id }) => id === series);
  const days = row?.recurrence_exceptions ?? [];
  return row && day && !days.includes(day)
    ? { id: row.id, recurrence_exceptions: [...days, day] }
    : undefined;
}

/** After each write, also a refused one, the calendar shows what is stored. */
export const useEntryMutation = <Input, Result>(
  write: (userId: string, input: Input) => Promise<Result>,
) =>
  useUserMutation((userId, input: Input) =>
    write(userId, input).finally(() =>
      refresh(['calendars', 'calendar_events', 'calendar_tracking_logs']),
    ),
  );

/** The academic module refreshes the calendar under this name. */
const dependsOn: TableName[] = ['calendar_events'];

const deadlinesQuery = defineQuery('calendar_deadlines', (userId) => deadlineRows.list(userId), {
  table: 'academic_projects',
  dependsOn,
});
const subjectsQuery = defineQuery(
  'calendar_subjects',
  (userId) => ownRows('academic_subjects').list(userId),
  { table: 'academic_subjects', dependsOn },
);
const semestersQuery = defineQuery(
  'calendar_semesters',
  (userId) => ownRows('academic_semesters').list(userId),
  { table: 'academic_semesters', dependsOn },
);
const sessionsQuery = defineQuery(
  'calendar_class_sessions',
  (userId) => ownRows('academic_class_sessions').list(userId, (all) => all.gte('day_of_week', 0)),
  {
    table: 'academic_class_sessions',
    dependsOn,
    matches: (row) => typeof row.day_of_week === 'number',
  },
);

export const useCalendars = () => useUserQuery(calendarsQuery(), { select: oldestFirst<Calendar> });

function useAcademicEntries() {
  const { t } = useTranslation();
  const queries = [
    useUserQuery(deadlinesQuery()),
    useUserQuery(subjectsQuery()),
    useUserQuery(semestersQuery()),
    useUserQuery(sessionsQuery()),
  ] as const;
  const [{ data: projects }, { data: subjects }, { data: semesters }, { data: sessions }] = queries;
  const exam = t('calendar.examLabel');
  const assignment = t('calendar.academicLabel');
  const lesson = t('calendar.classLabel');
  const entries = useMemo(
    () =>
      academicEntries(
        {
          projects: projects ?? [],
          subjects: subjects ?? [],
          semesters: semesters ?? [],
          sessions: sessions ?? [],
        },
        { exam, assignment, class: lesson },
      ),
    [projects, subjects, semesters, sessions, exam, assignment, lesson],
  );
  return { entries, queries };
}

/**
 * Every dated entry, unsorted: own events, logs, deadlines, classes. `data` is undefined until the user's
 * own rows are there; academic rows that can't be read are left out. The result fits `QueryFallback`.
 * The labels of academic entries come from the `calendar` catalogue.
 */
export function useCalendarEvents() {
  const today = useToday();
  const own = [useCalendars(), useUserQuery(eventsQuery()), useUserQuery(logsQuery())] as const;
  const [{ data: calendars }, { data: eventList }, { data: logList }] = own;
  const academic = useAcademicEntries();

  const events = useMemo(
    () => calendars && eventList && eventEntries(eventList, calendars, today),
    [calendars, eventList, today],
  );
  const logs = useMemo(
    () => calendars && logList && logEntries(logList, calendars),
    [calendars, logList],
  );
  const data = useMemo(
    () => logs && events?.concat(logs, academic.entries),
    [events, logs, academic.entries],
  );

  const all = [...own, ...academic.queries];
  const missing = own.filter((query) => !query.data);
  const isError = missing.some((query) => query.isError);
  return {
    data,
    isLoading: !isError && missing.some((query) => query.isLoading),
    isPending: !isError && !data,
    /** Only without cached rows: a refetch that fails keeps them. */
    isError,
    isFetching: all.some((query) => query.isFetching),
    fetchStatus: missing[0]?.fetchStatus ?? 'idle',
    refetch: () => Promise.all(all.map((query) => query.refetch())),
  };
}
