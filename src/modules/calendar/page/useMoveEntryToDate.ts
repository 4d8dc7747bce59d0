import type { DayKey } from '@/core/dates';
import { reasonFor } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { useMoveEntry } from '../data/events';
import type { CalendarEntry } from '../rules/entry';

/** Answers a drop. Anything can be dragged onto the page, so only the id of a known entry counts. */
export function useMoveEntryToDate(entries: CalendarEntry[] | undefined) {
  const { t } = useTranslation();
  const move = useMoveEntry();
  return (id: string, day: DayKey) => {
    const entry = entries?.find((one) => one.id === id);
    if (!entry || entry.date === day) return;
    move
      .mutateAsync({ entry, day })
      .catch((error) => showError(t(reasonFor(error) ?? 'calendarPage.moveFailed')));
  };
}
