/*
 * Shows one day of the weekly routine beside its metrics and targets, and opens the sheets that
 * belong to them. The date drives the page: the plan is looked up in the loaded week by weekday,
 * the status and progress in maps by day key. Buttons and page requests go through the same
 * `open`, so a single sheet state decides which dialog is visible. Those that ask for a certain
 * day set the date as well, because the sheets receive the selected day.
 */
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { addDays, toDayKey } from '@/core/dates';
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useAddButton, usePageRequest } from '@/ui/chrome/pageRequests';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { DateSelector } from '@/ui/DateSelector';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { QueryFallback } from '@/ui/ListState';
import { lazySheet } from '@/ui/lazySheet';
import { PillButton } from '@/ui/PillButton';
import { useToday } from '@/ui/useClock';
import { useSheet } from '@/ui/useSheet';
import { useFitnessDayProgress, useFitnessDayStatuses } from './data/days';
import { useWeeklyRoutine } from './data/routine';
import { usePerformanceMonitor } from './data/usePerformanceMonitor';
import { dayUnderWay } from './data/workoutSession';
import { DailyTargetsSection } from './page/DailyTargetsSection';
import { DayExercises } from './page/DayExercises';
import { FitnessSheets, type OpenSheet } from './page/FitnessSheets';
import { Loading } from './page/parts';
import { TodayFocusCard } from './page/TodayFocusCard';
import { UnsentNote } from './page/UnsentNote';
import { useWeightReminder } from './page/useWeightReminder';
import { FitnessMetricsCard } from './progress/FitnessMetricsCard';
import { WEEKDAYS, weekdayOf } from './rules/week';

/**
 * The calendar's module is imported on demand, and the function hands over its named export.
 */
const FullCalendarModal = lazySheet(
  async () => (await import('@/ui/FullCalendarModal')).FullCalendarModal,
);

export default function FitnessPage() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const today = useToday();
  // Until a day is picked, a page that stays open overnight moves on with the calendar.
  const [picked, setPicked] = useState<Date>();
  // Runs on mount and again when the day changes. A day that is already picked wins over
  // `dayUnderWay`, and if neither gives one the page stays on the current date.
  useEffect(() => setPicked((day) => day ?? dayUnderWay(today)), [today]);
  // With nothing picked this is a new object on each render, so compare it by its day key and not
  // by identity.
  const date = picked ?? new Date();
  // Today is stored as no pick at all. Choosing March 10 on March 10 lets the page show March 11
  // after midnight, whereas choosing March 9 keeps it on March 9.
  const setDate = (day: Date) => setPicked(toDayKey(day) === today ? undefined : day);
  const [sheet, open, close] = useSheet<OpenSheet>();
  const isFirstRun = usePreferencesStore(({ preferences }) => !preferences.fitness_onboarding);
  const routine = useWeeklyRoutine();
  // Until the statuses arrive the map is empty, so no day counts as done.
  const statuses = useFitnessDayStatuses().data ?? {};
  const progress = useFitnessDayProgress().data ?? {};

  const week = routine.data;
  // Stays undefined until the week has loaded, and the exercises then give way to the query's
  // fallback. `isFuture` compares the keys as text, which relies on their sorting by date.
  const selected = week && {
    date,
    plan: week[weekdayOf(date)],
    isDone: statuses[toDayKey(date)] === 'done',
    isFuture: toDayKey(date) > today,
  };
  // The week is checked first, so one that is already loaded can be edited even if a later refetch
  // has failed. Without it, the user learns whether it is still loading or couldn't be loaded.
  const editDay = () => {
    if (week) open({ name: 'editor' });
    else if (routine.isLoading) showToast({ message: t('fitness.loadingRoutine'), icon: 'info' });
    else showFailure(t('common.loadError'), routine.error);
  };

  usePerformanceMonitor();
  useAddButton(editDay);
  // The reminder is held back while another sheet is open or the onboarding isn't done, as opening
  // it would replace that sheet.
  useWeightReminder(!sheet && !isFirstRun, () => open({ name: 'weight' }));
  usePageRequest('openAIRoutinesModal', () => open({ name: 'generate' }));
  usePageRequest('openActiveWorkout', () => open({ name: 'workout' }));
  usePageRequest('openRoutine', () => {
    setDate(new Date());
    open({ name: 'details' });
  });
  usePageRequest(
    'openRoutineId',
    async (id) => {
      // Gives -1 when no day has the id. An undefined argument falls back to the loaded week, so a
      // refetch without data also ends in -1.
      const find = (days = week) => WEEKDAYS.findIndex((name) => days?.[name].id === id);
      // The search asks the server, which may know a day that the cached week doesn't.
      const weekday = find() < 0 ? find((await routine.refetch()).data) : find();
      // Neither the loaded week nor the server's answer has the routine, so the date and the sheet
      // stay as they are.
      if (weekday < 0) return;
      const now = new Date();
      // Goes to the next day with that weekday, today included. On a Wednesday, 3, a routine for
      // Monday, 1, gives (1 - 3 + 7) % 7 = 5 days ahead. Without the 7 the remainder would be -2
      // and lead into the past. `WEEKDAYS` must begin with Sunday, as `getDay` does.
      setDate(addDays(now, (weekday - now.getDay() + 7) % 7));
      open({ name: 'details' });
    },
    { ready: Boolean(week) && !routine.isFetching },
  );

  return (
    <>
      <TopAppBar title={t('dashboard.moduleFitness')} />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-4 lg:grid-cols-2">
        <div className="flex min-w-0 flex-col gap-4">
          <div className="flex flex-wrap items-center">
            <PillButton onClick={() => setDate(new Date())}>{t('calendar.today')}</PillButton>
            <PillButton
              tone="plain"
              icon="calendar_month"
              className="px-2!"
              onClick={() => open({ name: 'month' })}
            >
              {t('calendar.viewFullMonth')}
            </PillButton>
            <HeaderActionButton
              icon="settings"
              label={t('fitnessPage.settings')}
              onPress={() => void navigate('/settings/fitness')}
              className="ml-auto"
            />
          </div>
          <DateSelector
            value={date}
            onDateChange={setDate}
            dateStatuses={statuses}
            dateProgress={progress}
          />
          <UnsentNote />
          <FitnessMetricsCard
            selectedDate={date}
            statuses={statuses}
            progress={progress}
            onOpenWeightLog={() => open({ name: 'weight' })}
            onOpen1RM={() => open({ name: 'oneRepMax' })}
          />
          {selected && (
            <TodayFocusCard
              day={selected}
              onOpenDetails={() => open({ name: 'details' })}
              onStartWorkout={() => open({ name: 'workout' })}
            />
          )}
        </div>
        <div className="flex min-w-0 flex-col gap-6">
          {selected ? (
            <DayExercises
              day={selected}
              onEdit={editDay}
              onSelect={(exercise) => open({ name: 'exercise', exercise })}
            />
          ) : (
            <QueryFallback
              query={routine}
              loading={<Loading>{t('fitness.loadingRoutine')}</Loading>}
            />
          )}
          <DailyTargetsSection onEdit={(target) => open({ name: 'target', target })} />
        </div>
      </main>
      <BottomNav />
      <FitnessSheets
        isFirstRun={isFirstRun}
        sheet={sheet}
        open={open}
        close={close}
        week={week}
        day={selected}
      />
      <FullCalendarModal
        isOpen={sheet?.name === 'month'}
        onClose={close}
        selectedDate={date}
        onDateSelect={setDate}
        dateStatuses={statuses}
      />
    </>
  );
}
