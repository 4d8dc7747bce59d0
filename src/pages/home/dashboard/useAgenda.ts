/*
 * Gathers the calendar, workout and meal queries and builds the agenda of the given day from them.
 * It returns the calendar query whole, so that a view can show its state.
 */
import { useTranslation } from '@/core/texts';
import { useCalendarEvents } from '@/modules/calendar';
import { useFitnessWeeklyRoutine } from '@/modules/fitness';
import { useTodayMealPlan } from '@/modules/recipes';
import { useToday } from '@/ui/useClock';
import { buildDayEvents } from './agenda';

/** A source that fails or is switched off takes only its own entries away. */
export function useAgenda(day: Date, canOpen: (path: string) => boolean) {
  const { t } = useTranslation();
  const today = useToday();
  const calendar = useCalendarEvents();
  const routine = useFitnessWeeklyRoutine().data;
  const meals = useTodayMealPlan().data;
  const all = buildDayEvents(day, today, { entries: calendar.data, routine, meals }, t);
  // Entries that lead to a page the user can't open are dropped after the merge, whichever source
  // they came from.
  return { calendar, entries: all.filter(({ target }) => canOpen(target.path)) };
}

export type Agenda = ReturnType<typeof useAgenda>;
