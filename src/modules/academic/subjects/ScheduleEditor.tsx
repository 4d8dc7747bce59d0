import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { Pill } from '@/ui/Pill';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import {
  nextClassDay,
  placeOf,
  type ScheduleSlot,
  sortScheduleByDay,
  WEEKDAYS,
  type Weekday,
  weekdayOf,
} from '../rules/schedule';
import { SlotRow } from './SlotRow';

const USUAL_TIMES = { startTime: '08:00', endTime: '10:00' };
const NOTE_MS = 2500;

interface ScheduleEditorProps {
  slots: ScheduleSlot[];
  onChange: (slots: ScheduleSlot[]) => void;
  withoutPlace?: boolean;
}

export function ScheduleEditor({ slots, onChange, withoutPlace }: ScheduleEditorProps) {
  const { t } = useTranslation();
  const [entry, set] = useDraft({ day: 1 as Weekday, ...USUAL_TIMES, location: '' });
  const [edited, setEdited] = useState<ScheduleSlot>();
  const [beforeEdit, setBeforeEdit] = useState<ScheduleSlot>();
  const fields = useRef<HTMLDivElement>(null);
  const [isApplied, setApplied] = useState(false);

  useEffect(() => {
    const timer = isApplied ? setTimeout(() => setApplied(false), NOTE_MS) : undefined;
    return () => clearTimeout(timer);
  }, [isApplied]);

  const without = (gone: ScheduleSlot | undefined) => slots.filter((slot) => slot !== gone);
  const slotOf = ({ location, ...times }: typeof entry): ScheduleSlot =>
    withoutPlace ? times : { ...times, location };
  const replaceEdited = (next: ScheduleSlot) => {
    onChange(slots.map((slot) => (slot === edited ? next : slot)));
    setEdited(next);
  };
  // An edited slot changes as it is typed: the whole form may be saved without the button here.
  const type = (changes: Partial<typeof entry>) => {
    set(changes);
    const typed = { ...entry, ...changes };
    if (edited && typed.startTime && typed.endTime) replaceEdited(slotOf(typed));
  };
  const commit = () => {
    if (!entry.startTime || !entry.endTime) return;
    onChange(sortScheduleByDay([...without(edited), slotOf(entry)]));
    setEdited(undefined);
    set({ day: nextClassDay(entry.day) });
  };
  const edit = (slot: ScheduleSlot) => {
    const { startTime, endTime } = slot;
    set({ day: weekdayOf(slot), startTime, endTime, location: placeOf(slot) });
    setEdited(slot);
    setBeforeEdit(slot);
  };
  const cancel = () => {
    if (beforeEdit) replaceEdited(beforeEdit);
    set({ day: nextClassDay(entry.day), ...USUAL_TIMES });
    setEdited(undefined);
  };
  const remove = (slot: ScheduleSlot) => {
    onChange(without(slot));
    if (slot === edited) setEdited(undefined);
    // The button would go, or remove the next slot.
    fields.current?.focus({ preventScroll: true });
  };
  const applyPlace = () => {
    const placed = slots.map((slot) => ({ ...slot, location: entry.location.trim() }));
    onChange(placed);
    setEdited(edited && placed[slots.indexOf(edited)]);
    setApplied(true);
  };
  // Enter would otherwise save the whole form without this slot.
  const commitOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    commit();
  };

  return (
    <>
      <ul className="flex flex-col gap-2 empty:hidden">
        {slots.map((slot, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: slots have no id, and their rows no state
          <SlotRow key={at} slot={slot}>
            {slot === edited && (
              <Pill color="bg-primary/10 text-primary">{t('academic.editingSchedule')}</Pill>
            )}
            <IconButton
              size={20}
              icon={slot === edited ? 'close' : 'edit'}
              label={t(slot === edited ? 'common.cancel' : 'common.edit')}
              onPress={() => (slot === edited ? cancel() : edit(slot))}
            />
            <IconButton
              size={20}
              icon="delete"
              variant="danger"
              label={t('common.delete')}
              onPress={() => remove(slot)}
              onClickCapture={ignoreSecondPress}
            />
          </SlotRow>
        ))}
      </ul>
      <div
        ref={fields}
        tabIndex={-1}
        className={`flex flex-col gap-3 rounded-2xl outline-none ${edited ? 'border border-primary bg-primary/5 p-3' : ''}`}
      >
        {edited && (
          <p className="text-sm font-semibold text-primary">
            {t('academic.editingScheduleBanner')}
          </p>
        )}
        <Select
          label={t('academic.dayLabel')}
          value={entry.day}
          onChange={(day) => type({ day })}
          options={WEEKDAYS.map((day) => ({ value: day, label: t(`academic.days.${day}`) }))}
        />
        <div className="grid grid-cols-[repeat(auto-fit,minmax(min(9rem,100%),1fr))] gap-3">
          <TextInput
            type="time"
            label={t('academic.startLabel')}
            value={entry.startTime}
            onChange={({ target }) => type({ startTime: target.value })}
            onKeyDown={commitOnEnter}
          />
          <TextInput
            type="time"
            label={t('academic.endLabel')}
            value={entry.endTime}
            onChange={({ target }) => type({ endTime: target.value })}
            onKeyDown={commitOnEnter}
          />
        </div>
        {!withoutPlace && (
          <TextInput
            label={t('academic.locationLabel')}
            placeholder={t('academic.locationPlaceholder')}
            value={entry.location}
            onChange={({ target }) => type({ location: target.value })}
            onKeyDown={commitOnEnter}
          />
        )}
        <div className="flex flex-wrap gap-3 *:flex-1 *:px-3">
          {edited && (
            <PrimaryButton variant="secondary" onClick={cancel}>
              {t('common.cancel')}
            </PrimaryButton>
          )}
          <PrimaryButton
            variant={edited ? 'primary' : 'secondary'}
            icon={edited ? 'check' : 'add'}
            onClick={commit}
          >
            {t(edited ? 'common.save' : 'academicPage.subject.addSlot')}
          </PrimaryButton>
        </div>
      </div>
      {entry.location.trim() && slots.length > 0 && (
        <div className="flex flex-wrap items-center gap-x-2">
          <PillButton tone="plain" icon="done_all" onClick={applyPlace}>
            {t('academic.applyLocationToAll')}
          </PillButton>
          <span role="status" className="text-sm text-success">
            {isApplied && t('academic.locationAppliedToAll')}
          </span>
        </div>
      )}
    </>
  );
}
