/*
 * Offers introductory slides and a choice of view, and on finishing creates a calendar and stores
 * the choice. The chosen view lives in local state until then. Both ways out, finishing and
 * skipping, set the calendar_onboarding preference.
 */
import { useState } from 'react';
import { savePreferences } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { FirstRun } from '@/ui/FirstRun';
import { OptionPicker } from '@/ui/OptionPicker';
import { useEnsureCalendar } from '../data/calendars';
import { CALENDAR_VIEWS, type CalendarView, DEFAULT_VIEW } from '../data/preferences';

/**
 * The names are halves of text keys: slide1 gives calendarOnboarding.slide1Title and
 * calendarOnboarding.slide1Desc.
 */
const SLIDES = [
  { name: 'slide1', icon: 'calendar_month' },
  { name: 'slide2', icon: 'task_alt' },
  { name: 'slide3', icon: 'notifications_active' },
] as const;

/** Introduces the page, asks for the preferred view and creates the first calendar. */
export function CalendarOnboardingController() {
  const { t } = useTranslation();
  const ensureCalendar = useEnsureCalendar();
  const [view, setView] = useState<CalendarView>(DEFAULT_VIEW);

  const finish = async () => {
    // Without a calendar the editor points to the settings, so the first run can end anyway.
    await ensureCalendar
      .mutateAsync(t('calendarOnboarding.defaultCalendarName'))
      .catch((error) => console.error('Error creating default calendar:', error));
    // Runs after the attempt above whether it worked or not, since a failure there is caught and
    // logged. A failure of this write rejects finish.
    await savePreferences({ calendar_onboarding: true, calendar_view: view });
  };

  // Skipping stores only the flag: no calendar is created and calendar_view is left untouched.
  return (
    <FirstRun
      slides={SLIDES.map(({ name, icon }) => ({
        icon,
        title: t(`calendarOnboarding.${name}Title`),
        description: t(`calendarOnboarding.${name}Desc`),
      }))}
      setupLabel={t('calendarOnboarding.viewStep')}
      onSkip={() => savePreferences({ calendar_onboarding: true })}
      onFinish={finish}
      finishLabel={t('calendarOnboarding.finish')}
      finishIcon="done_all"
    >
      <div>
        <h2 className="text-2xl font-bold">{t('calendarOnboarding.favoriteViewTitle')}</h2>
        <p className="mt-2 text-on-surface-variant">{t('calendarOnboarding.favoriteViewDesc')}</p>
      </div>
      <OptionPicker
        variant="cards"
        ariaLabel={t('calendarOnboarding.favoriteViewTitle')}
        value={view}
        onChange={setView}
        options={CALENDAR_VIEWS.map(({ value, name, icon }) => ({
          value,
          icon,
          label: t(`calendarOnboarding.${name}`),
          description: t(`calendarOnboarding.${name}Desc`),
        }))}
      />
    </FirstRun>
  );
}
