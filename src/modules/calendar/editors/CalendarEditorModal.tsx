/*
 * Edits a calendar's name, colour and type, or creates one, along with the settings kept for it in
 * the user's preferences. Saving takes two steps in a fixed order: the calendar row is written
 * first, then the settings under the same id. The sheet closes only after both have succeeded; a
 * failure shows a toast and leaves the draft on screen.
 */
import { useState } from 'react';
import { randomUuid } from '@/core/ids';
import { reasonFor } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ColorPicker } from '@/ui/ColorPicker';
import { clockText } from '@/ui/dates/clock';
import { OptionPicker } from '@/ui/OptionPicker';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter, type SheetProps } from '@/ui/Sheet';
import { StoredOnly } from '@/ui/StoredOnly';
import { TextInput } from '@/ui/TextInput';
import { TimeInput } from '@/ui/TimeInput';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import { useCreateCalendar, useUpdateCalendar } from '../data/calendars';
import { updateCalendarPreferences, useCalendarPreferences } from '../data/preferences';
import { DEFAULT_CALENDAR_COLOR } from '../rules/colors';
import { type Calendar, isHabit } from '../rules/entry';
import { SwitchRow } from './EventFields';

export function CalendarEditorModal({ calendar, onClose }: SheetProps<Calendar, 'calendar'>) {
  const { t } = useTranslation();
  const create = useCreateCalendar();
  const update = useUpdateCalendar();
  const { run, isRunning } = useRunOnce((error) =>
    showError(t(reasonFor(error) ?? 'common.controls.saveFailed')),
  );
  // Made once per opening, so a render doesn't change it. A new calendar's row and its settings
  // entry have to share this id.
  const [id] = useState(() => calendar?.id ?? randomUuid());
  // Undefined for a new calendar and for one whose settings were never saved; the draft then takes
  // its defaults.
  const options = useCalendarPreferences()?.settings?.[id];
  // A calendar of events stores null as its reminder time, which also becomes 20:00 here, so the
  // time field has a value if the type is switched to tracking.
  const [draft, set, changes] = useDraft({
    name: calendar?.name ?? '',
    color: calendar?.color ?? DEFAULT_CALENDAR_COLOR,
    type: calendar && isHabit(calendar) ? 'tracking' : 'event',
    reminderTime: options?.reminderTime ?? '20:00',
    syncGoogle: options?.syncGoogle ?? false,
  });
  const isTracking = draft.type === 'tracking';

  const save = async () => {
    // Creating and updating share this mapping, so the name is trimmed on both paths: " Gym " is
    // stored as "Gym". The reminder and sync fields are left out because they belong to the
    // preferences, not the row.
    const toRow = ({ name, color, type }: typeof draft) => ({ name: name.trim(), color, type });
    if (calendar) await update.mutateAsync({ ...changes(toRow), id, seen: calendar });
    else await create.mutateAsync({ ...toRow(draft), id });
    // The form has no field for the default notification, so a stored one is carried over for
    // events. A habit gets "none", and so does a calendar without a stored value. The reminder
    // time is the reverse: kept for a habit, null for events.
    const chosen = {
      defaultNotification: (!isTracking && options?.defaultNotification) || 'none',
      reminderTime: isTracking ? draft.reminderTime : null,
      syncGoogle: draft.syncGoogle,
    };
    // Settings of other calendars are spread in first, since the record is replaced as a whole.
    // Spreading an undefined record is harmless, so the first saved calendar needs no special
    // case.
    await updateCalendarPreferences(({ settings }) => ({
      settings: { ...settings, [id]: chosen },
    }));
    onClose();
  };

  return (
    <Sheet title={t(calendar ? 'calendar.editCalendar' : 'calendar.newCalendar')} onClose={onClose}>
      <TextInput
        label={t('calendar.nameLabel')}
        placeholder={t('calendar.namePlaceholder')}
        maxLength={60}
        value={draft.name}
        onChange={set('name')}
      />
      <div>
        <OptionPicker
          variant="segments"
          label={t('calendar.typeLabel')}
          value={draft.type}
          onChange={(type) => set({ type })}
          options={[
            { value: 'event', icon: 'event', label: t('calendar.typeEvents') },
            { value: 'tracking', icon: 'track_changes', label: t('calendar.typeTracking') },
          ]}
        />
        <p className="mt-1.5 text-sm text-on-surface-variant">
          {t(isTracking ? 'calendar.typeTrackingDesc' : 'calendar.typeEventDesc')}
        </p>
      </div>
      <ColorPicker label={t('calendar.color')} value={draft.color} onChange={set('color')} />
      <h3 className="font-semibold">{t('calendar.additionalSettings')}</h3>
      {isTracking ? (
        <div>
          <TimeInput
            label={t('calendar.dailyReminderTime')}
            value={draft.reminderTime}
            onChange={set('reminderTime')}
          />
          <p className="mt-2 text-sm text-on-surface-variant">
            {t('calendar.dailyReminderDesc', { time: clockText(draft.reminderTime) })}
          </p>
        </div>
      ) : (
        <SwitchRow
          label={t('calendar.syncGoogle')}
          checked={draft.syncGoogle}
          onChange={set('syncGoogle')}
        />
      )}
      <StoredOnly />
      <SheetFooter>
        <PrimaryButton variant="secondary" onClick={onClose}>
          {t('common.cancel')}
        </PrimaryButton>
        <PrimaryButton
          type="submit"
          disabled={!draft.name.trim()}
          loading={isRunning}
          loadingText={t('calendar.saving')}
          onClick={() => void run(save)}
        >
          {t('common.save')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
