/*
 * Turns the page's one open-sheet value into the matching sheet, or into nothing. The three sheets
 * are imported on demand together with their texts, so the page doesn't carry them from the start.
 * Rows and query results come in as props; the component keeps no state of its own and hands close
 * on to the sheet.
 */
import type { UseQueryResult } from '@tanstack/react-query';
import type { DayKey } from '@/core/dates';
import { useTranslation, withTexts } from '@/core/texts';
import { QueryFallback } from '@/ui/ListState';
import { lazySheet } from '@/ui/lazySheet';
import { Sheet } from '@/ui/Sheet';
import type { CloseSheet } from '@/ui/useSheet';
import type { CycleLog } from '../rules/cycle';
import type { Calendar, CalendarEntry } from '../rules/entry';

const EventEditorModal = lazySheet(
  async () =>
    (await withTexts(import('../editors/EventEditorModal'), 'addEventModal')).EventEditorModal,
);
const EventDetailsModal = lazySheet(
  async () =>
    (await withTexts(import('./EventDetailsModal'), 'addEventModal', 'eventDetails'))
      .EventDetailsModal,
);
const CycleDailyLogModal = lazySheet(
  async () =>
    (await withTexts(import('../editors/CycleDailyLogModal'), 'calendarInsights', 'menstrual'))
      .CycleDailyLogModal,
);

/**
 * The name decides which other fields exist. Only the editor may come without an entry, which is
 * how a new event starts.
 */
export type OpenSheet =
  | { name: 'editor'; entry?: CalendarEntry }
  | { name: 'editor' | 'details'; entry: CalendarEntry }
  | { name: 'cycleLog'; day: DayKey };

interface CalendarSheetsProps {
  sheet: OpenSheet | undefined;
  close: CloseSheet;
  entries: CalendarEntry[] | undefined;
  calendars: Calendar[] | undefined;
  cycleLogs: UseQueryResult<CycleLog[]>;
  selectedDay: DayKey;
}

/** The sheet that is open over the page. An editor waits for the rows that it starts from. */
export function CalendarSheets({
  sheet,
  close,
  entries,
  calendars,
  cycleLogs,
  selectedDay,
}: CalendarSheetsProps) {
  const { t } = useTranslation();
  switch (sheet?.name) {
    case 'editor':
      if (!calendars) return null;
      // The key remounts the editor when the entry changes, so the form state of one event can't
      // carry over into another.
      return (
        <EventEditorModal
          key={sheet.entry?.id}
          entry={sheet.entry}
          calendars={calendars}
          day={selectedDay}
          onClose={close}
        />
      );
    case 'details':
      return (
        <EventDetailsModal
          key={sheet.entry.id}
          // A link opens the cached entry, which the refetch may correct.
          entry={entries?.find(({ id }) => id === sheet.entry.id) ?? sheet.entry}
          calendars={calendars ?? []}
          onClose={close}
        />
      );
    case 'cycleLog': {
      // Loading shows nothing, while a query that ended without data still opens a sheet, so that
      // the user sees the state and can close it.
      if (cycleLogs.isLoading) return null;
      if (!cycleLogs.data) {
        return (
          <Sheet title={t('menstrual.dailyLogTitle')} onClose={close}>
            <QueryFallback query={cycleLogs} />
          </Sheet>
        );
      }
      // A day without a log is a normal case: the form then gets undefined.
      const log = cycleLogs.data.find(({ date }) => date === sheet.day);
      return <CycleDailyLogModal day={sheet.day} log={log} onClose={close} />;
    }
    default:
      return null;
  }
}
