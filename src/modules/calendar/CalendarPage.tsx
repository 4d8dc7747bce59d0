/*
 * Shows the calendar in a daily, weekly or monthly view and connects it with the sheets, the
 * filter and requests from elsewhere in the app. Entries pass through the filter, and the filtered
 * days feed the views, while insights also get the unfiltered entries. The selected date is
 * shared: the day strip, the grids, the today button and links set it, and the sheets receive it
 * as a day key. Loading replaces the page with a skeleton, and a lack of data afterwards puts a
 * fallback in place of the view. On a first run the onboarding is rendered instead of the sheets.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { type DayKey, parseDay, toDayKey } from '@/core/dates';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useAddButton, usePageRequest } from '@/ui/chrome/pageRequests';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { DateSelector } from '@/ui/DateSelector';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { QueryFallback } from '@/ui/ListState';
import { PillButton } from '@/ui/PillButton';
import { useSheet } from '@/ui/useSheet';
import { useCycleLogs, useCycleSettings } from './data/cycle';
import { useCalendarEvents, useCalendars } from './data/entries';
import { type CalendarView, usePreferredView } from './data/preferences';
import { InsightsSwitcher } from './insights/InsightsSwitcher';
import { CalendarFilter } from './page/CalendarFilter';
import { CalendarOnboardingController } from './page/CalendarOnboardingController';
import { CalendarPageSkeleton } from './page/CalendarPageSkeleton';
import { CalendarSheets, type OpenSheet } from './page/CalendarSheets';
import { useEntryLinks } from './page/useEntryLinks';
import { stripColors, useFilteredEntries } from './page/useFilteredEntries';
import { useMoveEntryToDate } from './page/useMoveEntryToDate';
import { ViewSwitcher } from './page/ViewSwitcher';
import { type CalendarEntry, entryTarget } from './rules/entry';
import { DayEventList } from './views/DayEventList';
import { MonthGrid } from './views/MonthGrid';
import { WeekTimeGrid } from './views/WeekTimeGrid';

/**
 * On wide screens these views take two of the three columns, which leaves the third for what
 * stands beside them.
 */
const NARROW_VIEW = 'lg:col-span-2 lg:row-span-2';
/** The days' strip stays beside the filter; the week below them takes the whole width. */
const WIDE_WEEK = 'lg:contents lg:*:col-span-2 lg:[&>:nth-child(2)]:col-span-3';

export default function CalendarPage() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // The onboarding counts as due for as long as its preference is missing or falsy.
  const isFirstRun = usePreferencesStore(({ preferences }) => !preferences.calendar_onboarding);
  const entries = useCalendarEvents();
  const { data: calendars } = useCalendars();
  const cycleSettings = useCycleSettings();
  const cycleLogs = useCycleLogs();
  const filter = useFilteredEntries(entries.data, calendars);
  const moveEntryToDate = useMoveEntryToDate(entries.data);
  const [sheet, open, close] = useSheet<OpenSheet>();
  // The initializer is a function, so the current date is read on the first render and not on each
  // one.
  const [selectedDate, setSelectedDate] = useState(() => new Date());
  const [preferredView, setPreferredView] = usePreferredView();
  // A view that a link asked for. It covers the preferred view without replacing it, so following
  // a link doesn't change the user's preference.
  const [linkedView, setLinkedView] = useState<CalendarView>();
  const view = linkedView ?? preferredView;

  const openCycleLog = (day: DayKey) => open({ name: 'cycleLog', day });
  const addEntry = () => open({ name: 'editor' });
  // Academic entries lead to their own page, with the target's state passed along. Of the others,
  // tracking entries go straight to the editor and events to their details.
  const openEntry = (entry: CalendarEntry) => {
    if (!entry.isAcademic) return open({ name: entry.isTracking ? 'editor' : 'details', entry });
    const { path, state } = entryTarget(entry);
    void navigate(path, { state });
  };

  useAddButton(addEntry);
  // Other names are ignored, because the request may be meant for another kind of modal.
  usePageRequest('openModal', (name) => name === 'event' && addEntry());
  usePageRequest('openMenstrual', () => openCycleLog(toDayKey(new Date())));
  usePageRequest('openDate', (text) => {
    // Ten characters are a bare day such as 2024-03-05. `new Date` would read that as midnight
    // UTC, which is still March 4 in zones west of it, so it goes through `parseDay`; longer texts
    // carry a time and are left to `Date`.
    const date = text.length === 10 ? parseDay(text) : new Date(text);
    // Text that gives no valid date leaves both the selection and the view as they were.
    if (!date || Number.isNaN(date.getTime())) return;
    setSelectedDate(date);
    setLinkedView('daily');
  });
  // The date is selected before the entry opens, so the calendar behind the sheet shows the
  // entry's day. If that day can't be parsed, the current selection stays.
  useEntryLinks(entries, (entry) => {
    setSelectedDate(parseDay(entry.date) ?? selectedDate);
    openEntry(entry);
  });

  const { days, habits, marks } = filter;
  // The daily list gets only these props. Selecting a date and dropping an entry on another one
  // make sense in the grids alone, so `grid` adds them.
  const shown = { days, habits, marks, selectedDate, onEventClick: openEntry };
  const grid = { ...shown, onDateSelect: setSelectedDate, onEventDrop: moveEntryToDate };

  return (
    <>
      {entries.isLoading ? (
        <CalendarPageSkeleton />
      ) : (
        <>
          <TopAppBar title={t('calendar.title')} />
          <main className="page-column stagger grid grid-cols-1 items-start gap-4 py-4 lg:grid-cols-3 lg:grid-rows-[auto_auto_1fr] lg:gap-x-6">
            <div className="flex items-center justify-between lg:col-span-2">
              <PillButton onClick={() => setSelectedDate(new Date())}>
                {t('calendar.today')}
              </PillButton>
              <HeaderActionButton
                icon="settings"
                label={t('calendarPage.settings')}
                onPress={() => void navigate('/settings/calendar')}
              />
            </div>
            <div className="space-y-3 lg:row-span-2">
              <ViewSwitcher
                ariaLabel={t('calendarPage.view')}
                value={view}
                onChange={(next) => {
                  // The linked view takes precedence over the preferred one, so without this reset
                  // a choice in the switcher would be stored but not shown.
                  setLinkedView(undefined);
                  setPreferredView(next);
                }}
              />
              <CalendarFilter filter={filter} />
            </div>
            <div className={`space-y-4 ${view === 'weekly' ? WIDE_WEEK : NARROW_VIEW}`}>
              {view !== 'monthly' && (
                <DateSelector
                  value={selectedDate}
                  onDateChange={setSelectedDate}
                  dateColors={stripColors(days, selectedDate)}
                />
              )}
              {!entries.data ? (
                <QueryFallback query={entries} />
              ) : view === 'daily' ? (
                <DayEventList {...shown} />
              ) : view === 'weekly' ? (
                <WeekTimeGrid {...grid} isTrackingFilter={filter.isTrackingFilter} />
              ) : (
                <MonthGrid {...grid} />
              )}
            </div>
            <InsightsSwitcher
              cycleSettings={cycleSettings?.is_enabled ? cycleSettings : undefined}
              cycleLogs={cycleLogs.data ?? []}
              onOpenCycleLog={openCycleLog}
              habits={habits}
              entries={entries.data ?? []}
            />
          </main>
          <BottomNav />
        </>
      )}
      {isFirstRun ? (
        <CalendarOnboardingController />
      ) : (
        <CalendarSheets
          sheet={sheet}
          close={close}
          entries={entries.data}
          calendars={calendars}
          cycleLogs={cycleLogs}
          selectedDay={toDayKey(selectedDate)}
        />
      )}
    </>
  );
}
