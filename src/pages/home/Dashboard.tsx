/*
 * Puts the start page together around one day. The date selector and the month calendar both set
 * that day, and the focus card, the agenda and the routine sheet follow it. The visible modules
 * decide which paths may be opened, and the same check goes to the agenda, the quick actions and
 * the routine. A skeleton stands in while the calendar loads, but only for a limited time.
 */
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { daysBetween, parseDay, toDayKey } from '@/core/dates';
import { useTranslation, withTexts } from '@/core/texts';
import { useFitnessDayProgress, useFitnessDayStatuses } from '@/modules/fitness';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useVisibleModules } from '@/ui/chrome/modules';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { DateSelector } from '@/ui/DateSelector';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { lazySheet } from '@/ui/lazySheet';
import { useToday } from '@/ui/useClock';
import { useSheet } from '@/ui/useSheet';
import { DashboardPageSkeleton } from './DashboardPageSkeleton';
import { AgendaPanel } from './dashboard/AgendaPanel';
import { Announcements } from './dashboard/Announcements';
import { DailyFocusCard } from './dashboard/DailyFocusCard';
import { ModuleCards } from './dashboard/ModuleCards';
import { QuickActions } from './dashboard/QuickActions';
import { useAgenda } from './dashboard/useAgenda';
import type { RoutineFilter } from './routine/DayRoutineModal';

/** A calendar that takes longer holds back only the agenda. */
const SKELETON_MS = 1500;

/**
 * Loaded with its three groups of texts, so that it doesn't open with them still to come.
 */
const DayRoutineModal = lazySheet(
  async () =>
    (await withTexts(import('./routine/DayRoutineModal'), 'dayRoutine', 'fitness', 'recipes'))
      .DayRoutineModal,
);
const PinnedNavSettingsModal = lazySheet(
  async () =>
    (await withTexts(import('./dashboard/PinnedNavSettingsModal'), 'dashboardSettings'))
      .PinnedNavSettingsModal,
);
/**
 * Needs no texts of its own here, so the plain import is enough.
 */
const FullCalendarModal = lazySheet(
  async () => (await import('@/ui/FullCalendarModal')).FullCalendarModal,
);

export default function Dashboard() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const todayKey = useToday();
  // The fallback covers a key that can't be parsed and keeps `today` a date in any case.
  const today = parseDay(todayKey) ?? new Date();
  // Until a day is chosen, the page moves on with the date at midnight.
  const [chosenDay, chooseDay] = useState<Date>();
  // A chosen day stays put at midnight while `today` moves on, so the distance between them
  // changes then.
  const day = chosenDay ?? today;
  // Zero means today. As the key of the focus card it also makes the card start afresh when
  // another day is chosen or the date changes.
  const daysAhead = daysBetween(today, day);

  const modules = useVisibleModules();
  // Compares the whole path: a deeper address such as a page within a module doesn't match.
  const canOpen = (path: string) => modules.some((module) => module.path === path);
  const agenda = useAgenda(day, canOpen);
  // Gathered once because the date selector and the month calendar must mark the same days.
  const marks = {
    dateStatuses: useFitnessDayStatuses().data,
    dateProgress: useFitnessDayProgress().data,
  };

  // One value for all three sheets, so opening one closes another. The month calendar stays
  // rendered and gets `isOpen`; the other two are mounted only while open.
  const [sheet, open, close] = useSheet<'month' | 'routine' | 'pinned'>();
  // Kept here and not in the routine sheet, which is unmounted on closing and built anew for
  // another day; the filter outlives both.
  const [filter, setFilter] = useState<RoutineFilter>('all');
  // The pinned sheet is opened by a window event, so its sender needs no link to this page. The
  // listener must be removed with the page, or it would go on calling `open`.
  useEffect(() => {
    const openPinned = () => open('pinned');
    window.addEventListener('dashboard-settings-clicked', openPinned);
    return () => window.removeEventListener('dashboard-settings-clicked', openPinned);
  }, [open]);

  // Turns false once, 1500 ms after the page appears, and never back. A day chosen later can load
  // for as long as it likes without the skeleton returning.
  const [mayWait, setMayWait] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setMayWait(false), SKELETON_MS);
    return () => clearTimeout(timer);
  }, []);
  // Has to stay below all the hooks: returning earlier would change their number between renders,
  // which React doesn't allow.
  if (mayWait && agenda.calendar.isLoading) return <DashboardPageSkeleton />;

  return (
    <>
      <TopAppBar />
      <main className="page-column grid grid-cols-1 gap-5 py-4 lg:grid-cols-12 lg:grid-rows-[auto_1fr]">
        <div className="flex flex-col gap-4 lg:col-span-7">
          <div className="flex flex-wrap items-center gap-1">
            <h1 className="flex-1 text-2xl font-bold">{t('dashboard.summary')}</h1>
            <HeaderActionButton
              icon="calendar_month"
              label={t('calendar.viewFullMonth')}
              onPress={() => open('month')}
            />
            <HeaderActionButton
              icon="settings"
              label={t('dashboard.settings')}
              onPress={() => navigate('/settings')}
            />
          </div>
          <DateSelector value={day} onDateChange={chooseDay} {...marks} />
          <Announcements />
          <DailyFocusCard
            key={daysAhead}
            day={day}
            daysAhead={daysAhead}
            onClick={() => open('routine')}
          />
        </div>
        <AgendaPanel
          {...agenda}
          day={toDayKey(day)}
          isToday={daysAhead === 0}
          className="lg:col-span-5 lg:row-span-2 lg:min-h-125"
        />
        <div className="flex flex-col gap-5 lg:col-span-7">
          <QuickActions canOpen={canOpen} />
          <ModuleCards modules={modules} />
        </div>
      </main>
      <BottomNav />
      <FullCalendarModal
        isOpen={sheet === 'month'}
        selectedDate={day}
        onDateSelect={chooseDay}
        onClose={close}
        {...marks}
      />
      {sheet === 'pinned' && <PinnedNavSettingsModal onClose={close} />}
      {sheet === 'routine' && (
        <DayRoutineModal
          key={toDayKey(day)}
          selectedDate={day}
          daysAhead={daysAhead}
          dayEvents={agenda.entries}
          canOpen={canOpen}
          filter={filter}
          onFilter={setFilter}
          onClose={close}
        />
      )}
    </>
  );
}
