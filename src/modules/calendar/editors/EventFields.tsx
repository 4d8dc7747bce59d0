/*
 * Groups of fields shared by the calendar editors: a labelled switch, the dates and times of an
 * event, its colour and reminder, and its recurrence. None of them keeps state. They show the form
 * they are given and report partial changes, which the owner merges into its draft, so one action
 * can change several fields at once.
 */
import type { MouseEvent } from 'react';
import type { DayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { ColorPicker } from '@/ui/ColorPicker';
import { IconButton } from '@/ui/IconButton';
import { Select } from '@/ui/Select';
import { StoredOnly } from '@/ui/StoredOnly';
import { TextInput } from '@/ui/TextInput';
import { Toggle } from '@/ui/Toggle';
import { EVENT_COLORS } from '../rules/colors';
import { type EventFormData, startingOn } from '../rules/eventForm';
import { isForeignZone, zoneName } from '../views/entryParts';

interface FieldsProps {
  form: EventFormData;
  onChange: (changes: Partial<EventFormData>) => void;
}

/**
 * The literal types matter: each number is also part of a text key, as 15 gives
 * `addEventModal.reminder15`. A new value needs a text of that name. Zero, for no reminder, is
 * added separately.
 */
const REMINDER_MINUTES = [5, 15, 30, 60] as const;
/**
 * Two fields share a row only if each gets 9.5rem. With the 0.75rem gap that takes 19.75rem, so a
 * form 18rem wide shows one column. The inner `min` keeps a column from overflowing a form
 * narrower than 9.5rem.
 */
const PAIR = 'grid grid-cols-[repeat(auto-fit,minmax(min(9.5rem,100%),1fr))] gap-3';

/**
 * Opens the time picker on a click anywhere in the field, not just on its icon. `showPicker`
 * throws where the browser refuses it, and calling it throws where it doesn't exist; both end in
 * the catch.
 */
function openPicker(event: MouseEvent<HTMLInputElement>) {
  try {
    event.currentTarget.showPicker();
  } catch {
    // Without a picker the time is typed.
  }
}

interface SwitchRowProps {
  label: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/**
 * The label wraps the switch, so the whole row can be pressed and not just the switch.
 */
export function SwitchRow({ label, checked, onChange }: SwitchRowProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch within is one
    <label className="flex min-h-11 cursor-pointer items-center justify-between gap-3 font-medium">
      {label}
      <Toggle ariaLabel={label} checked={checked} onChange={onChange} />
    </label>
  );
}

/**
 * A new start date goes through `startingOn` with the current form, since it can affect more than
 * the date itself. Switching all-day on or off clears both times, so none lingers unseen in the
 * draft.
 */
export function WhenFields({ form, onChange }: FieldsProps) {
  const { t } = useTranslation();
  // Gives false for an all-day event, which React renders as nothing, and the two dates then fill
  // the grid alone.
  const clock = (field: 'start_time' | 'end_time', label: string) =>
    !form.is_all_day && (
      <TextInput
        type="time"
        label={label}
        value={form[field]}
        onClick={openPicker}
        onChange={({ target }) => onChange({ [field]: target.value })}
      />
    );
  return (
    <>
      <div className={PAIR}>
        <TextInput
          type="date"
          label={t('addEventModal.date')}
          value={form.date}
          onChange={({ target }) => onChange(startingOn(target.value, form))}
        />
        {clock('start_time', t('addEventModal.startTime'))}
        <TextInput
          type="date"
          label={t('addEventModal.endDate')}
          min={form.date}
          value={form.end_date}
          onChange={({ target }) => onChange({ end_date: target.value })}
        />
        {clock('end_time', t('addEventModal.endTime'))}
      </div>
      {/* The zone's own field is out of sight, and these times aren't those of the calendar. */}
      {!form.is_all_day && isForeignZone(form.timezone) && (
        <p className="text-sm text-on-surface-variant">
          {t('addEventModal.timezone')}: {zoneName(form.timezone)}
        </p>
      )}
      <SwitchRow
        label={t('calendar.allDay')}
        checked={form.is_all_day}
        onChange={(is_all_day) => onChange({ is_all_day, start_time: '', end_time: '' })}
      />
    </>
  );
}

export function ColorAndReminder({ form, onChange }: FieldsProps) {
  const { t } = useTranslation();
  // A stored colour may be either the id or the classes of a palette entry, and both mark the same
  // swatch. Picking one stores its classes. A colour outside the palette marks none, and the
  // no-colour button is pressed only when the field is empty.
  const chosen = EVENT_COLORS.find(({ id, classes }) => [id, classes].includes(form.color));
  return (
    <>
      <ColorPicker
        label={t('addEventModal.color')}
        colors={EVENT_COLORS.map(({ classes }) => classes)}
        value={chosen?.classes}
        onChange={(color) => onChange({ color })}
      >
        <IconButton
          icon="block"
          label={t('calendarPage.noColor')}
          variant={form.color ? 'plain' : 'tonal'}
          pressed={!form.color}
          onPress={() => onChange({ color: '' })}
        />
      </ColorPicker>
      <Select<number>
        label={t('addEventModal.reminder')}
        hint={<StoredOnly />}
        value={form.notification_minutes}
        onChange={(minutes) => onChange({ notification_minutes: minutes })}
        options={[
          { value: 0, label: t('addEventModal.reminderNone') },
          ...REMINDER_MINUTES.map((value) => ({
            value,
            label: t(`addEventModal.reminder${value}`),
          })),
        ]}
      />
    </>
  );
}

/**
 * Turning recurrence off hides the frequency and end date but leaves them in the draft, so turning
 * it on again brings them back. `firstDay` is the earliest end the picker offers; it is passed in
 * because the first day of a series can differ from the date in the form.
 */
export function RecurrenceFields({ form, firstDay, onChange }: FieldsProps & { firstDay: DayKey }) {
  const { t } = useTranslation();
  return (
    <>
      <SwitchRow
        label={t('addEventModal.isRecurring')}
        checked={form.isRecurring}
        onChange={(isRecurring) => onChange({ isRecurring })}
      />
      {form.isRecurring && (
        <div className={`${PAIR} animate-fade-in`}>
          <Select
            label={t('addEventModal.recurringFrequency')}
            value={form.recurringFrequency}
            onChange={(recurringFrequency) => onChange({ recurringFrequency })}
            options={[
              { value: 'weekly', label: t('addEventModal.weekly') },
              { value: 'monthly', label: t('addEventModal.monthly') },
            ]}
          />
          <TextInput
            type="date"
            label={t('addEventModal.recurringUntil')}
            min={firstDay}
            value={form.recurringUntil}
            onChange={({ target }) => onChange({ recurringUntil: target.value })}
          />
        </div>
      )}
    </>
  );
}
