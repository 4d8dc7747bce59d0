/*
 * Draws the settings for the default view, the reminders and the focus length. The current values
 * come from the preferences, and each change goes through one helper that saves only the changed
 * key and shows a toast. The reminders card also has a row that looks for due projects on the
 * spot, using the same rule as dueProjects.
 */
import { toDayKey } from '@/core/dates';
import { showInAppNotification } from '@/core/notices/inApp';
import { showError, showToast } from '@/core/notices/toast';
import { savePreferences, type UserPreferences, usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { SettingsSwitch } from '@/ui/SettingsSwitch';
import { StoredOnly } from '@/ui/StoredOnly';
import { useFocusMinutes, useViewMode } from '../data/preferences';
import { useWorkspaceProjects } from '../data/projects';
import { VIEW_ICONS } from '../page/options';
import { dueProjects } from '../rules/projects';
import { VIEW_MODES } from '../rules/vocabulary';

/**
 * Each length needs a text named after it: 20 is labelled by projectSettings.focus.minutes20.
 */
const FOCUS_LENGTHS = [20, 25, 30, 45, 50] as const;

/**
 * The value is both what is stored and the last part of the label's text key, so renaming one
 * affects stored preferences as well as texts.
 */
const LEAD_TIMES = [
  { value: '1_day', icon: 'event' },
  { value: '2_days', icon: 'date_range' },
  { value: '3_days', icon: 'calendar_month' },
  { value: '1_week', icon: 'view_week' },
] as const;

/**
 * The write is started but not awaited, so the toast shows at once instead of after the save.
 */
function save(part: Partial<UserPreferences>, message: string, icon: string) {
  void savePreferences(part);
  showToast({ message, icon });
}

/**
 * The options follow VIEW_MODES, so a new mode needs an icon in VIEW_ICONS and a text under
 * projectSettings.view.
 */
export function ViewSection() {
  const { t } = useTranslation();
  return (
    <SettingsCard icon="dashboard_customize" title={t('projectSettings.view.title')}>
      <div className="p-4">
        <OptionPicker
          variant="cards"
          label={t('projectSettings.view.label')}
          options={VIEW_MODES.map((value) => ({
            value,
            icon: VIEW_ICONS[value],
            label: t(`projectSettings.view.${value}`),
          }))}
          value={useViewMode()}
          onChange={(view) =>
            save({ projects_default_view: view }, t('projectSettings.view.saved'), 'check_circle')
          }
        />
      </div>
    </SettingsCard>
  );
}

/**
 * The lead time is offered only while the alerts are on. Turning them off leaves the stored lead
 * time alone, so it is selected again when they come back on. With none stored, '1_day' shows as
 * selected without being saved.
 */
export function RemindersSection() {
  const { t } = useTranslation();
  const preferences = usePreferencesStore((store) => store.preferences);
  const projects = useWorkspaceProjects();
  // Only a stored false turns the alerts off; a missing value counts as on.
  const isOn = preferences.notif_projects !== false;

  // Runs whatever the switch and the lead time say: it looks only at projects due today or
  // earlier.
  async function checkDueProjectsNow() {
    // Projects already loaded are used as they are; a fetch happens only when there are none yet.
    // An empty list is truthy, so it passes the next check and ends in the 'none' toast.
    const list = projects.data ?? (await projects.refetch());
    if (!list) return showError(t('common.loadError'));
    // Today is read at the press, so a page left open overnight compares with the new day.
    const due = dueProjects(list, toDayKey(new Date()));
    const n = due.length;
    if (n === 0) return showToast({ message: t('projectSettings.due.none'), icon: 'task_alt' });
    const titles = due.map(({ title }) => title).join(', ');
    // The notification names the projects, and the toast after it gives only their number.
    showInAppNotification({
      title: t('projectSettings.due.title'),
      body: t(n === 1 ? 'projectSettings.due.bodyOne' : 'projectSettings.due.body', { n, titles }),
      icon: 'event_busy',
      type: 'urgent',
    });
    showToast({ message: t('projectSettings.due.found', { n }), icon: 'notifications_active' });
  }

  return (
    <SettingsCard icon="notifications_active" title={t('projectSettings.reminders.title')}>
      <SettingsSwitch
        icon="event_busy"
        title={t('projectSettings.reminders.alerts')}
        description={
          <>
            {t('projectSettings.reminders.description')}
            <StoredOnly />
          </>
        }
        checked={isOn}
        onChange={(on) =>
          save(
            { notif_projects: on },
            t(on ? 'projectSettings.reminders.on' : 'projectSettings.reminders.off'),
            on ? 'notifications_active' : 'notifications_off',
          )
        }
      />
      {isOn && (
        <div className="p-4">
          <OptionPicker<string>
            label={t('projectSettings.reminders.leadTime')}
            options={LEAD_TIMES.map((one) => ({
              ...one,
              label: t(`projectSettings.reminders.${one.value}`),
            }))}
            value={preferences.projects_notification_lead_time ?? '1_day'}
            onChange={(lead) =>
              save(
                { projects_notification_lead_time: lead },
                t('projectSettings.reminders.saved'),
                'schedule',
              )
            }
          />
        </div>
      )}
      <SettingsRow
        icon="sync"
        title={t('projectSettings.due.check')}
        onPress={checkDueProjectsNow}
      />
    </SettingsCard>
  );
}

export function FocusSection() {
  const { t } = useTranslation();
  return (
    <SettingsCard icon="timer" title={t('projectSettings.focus.title')}>
      <div className="p-4">
        <OptionPicker<number>
          label={t('projectSettings.focus.label')}
          options={FOCUS_LENGTHS.map((value) => ({
            value,
            label: t(`projectSettings.focus.minutes${value}`),
          }))}
          value={useFocusMinutes()}
          onChange={(minutes) =>
            save({ projects_pomodoro_minutes: minutes }, t('projectSettings.focus.saved'), 'timer')
          }
        />
      </div>
    </SettingsCard>
  );
}
