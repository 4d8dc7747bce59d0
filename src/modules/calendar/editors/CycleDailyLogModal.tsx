/*
 * Edits the cycle log of one day: flow, mood, energy, symptoms and notes. The form shows the
 * stored fields with the user's edits laid over them, and only the edits are sent. Before saving,
 * the day's log is read again; if the edits would replace values the user hasn't seen, a dialog
 * lists them and the save stops there. Confirming runs the same save again with the listed values,
 * while deleting goes straight through.
 */
import type { ReactNode } from 'react';
import type { DayKey } from '@/core/dates';
import { formatDisplayDate } from '@/core/formats';
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { FilterChip } from '@/ui/FilterChip';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { OptionPicker } from '@/ui/OptionPicker';
import { ReplaceDialog } from '@/ui/ReplaceDialog';
import { SaveButton } from '@/ui/SaveButton';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';
import { useEdits } from '@/ui/useEdits';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useDeleteCycleLog, useReadCycleLog, useSaveCycleLog } from '../data/cycle';
import { type CycleLog, cycleLogFields, FLOW_LEVELS, MOODS, SYMPTOMS } from '../rules/cycle';

/**
 * Matched to the flow levels by position, from faint to full: the first is drawn at 40% opacity
 * and the fourth, with no class, at 100%. A change in the order of the levels needs the same
 * change here.
 */
const DROP_COLORS = ['opacity-40', 'opacity-60', 'opacity-80', ''];
const ENERGY_LEVELS = [1, 2, 3, 4, 5];

export function CycleDailyLogModal({
  day,
  log,
  onClose,
}: SheetProps<CycleLog, 'log'> & { day: DayKey }) {
  const { t, language } = useTranslation();
  const saveLog = useSaveCycleLog();
  const deleteLog = useDeleteCycleLog();
  // Kept apart from the save so that each can block the other: the delete button is disabled while
  // a log is being saved, and the save button while one is being deleted.
  const deletion = useRunOnce((error) => showFailure(t('common.controls.deleteFailed'), error));
  const readLog = useReadCycleLog();
  // There may be no log for the day yet, so this also has to supply the values of an empty form.
  const stored = cycleLogFields(log);
  // The rest follows a log that arrives while the form is open.
  const { edits, edit: set, unseenIn } = useEdits<typeof stored>(log);
  // Holds the values that the replace dialog lists. While it is empty the dialog isn't rendered.
  const [unseen, ask, closeQuestion] = useSheet<Partial<typeof stored>>();
  // Edits win over stored values field by field. With a stored energy of 3 and an edit of 4 the
  // form shows 4, while an untouched mood still comes from the log.
  const form = { ...stored, ...edits };
  const optional = (label: string) => `${label} (${t('common.optional')})`;

  // Runs once without `shown`, and again with the listed values when the user agrees to replace
  // them. The second run reads the log afresh too, so a result that still isn't empty opens the
  // question again instead of saving.
  const saveCycleLog = async (shown?: Partial<typeof stored>) => {
    const replaced = unseenIn(await readLog.mutateAsync(day), edits, shown);
    if (Object.keys(replaced).length > 0) return ask(replaced);
    // Untouched fields are left out of the write, so this form doesn't send old values for them.
    // The day is added because the edits don't carry it.
    await saveLog.mutateAsync({ ...edits, date: day });
    showToast({ message: t('calendarInsights.logSaved'), icon: 'water_drop' });
    onClose();
  };
  // The toast and the closing wait for the deletion. If it fails, the error goes to the handler of
  // `deletion` and the sheet stays open.
  const deleteCycleLog = async (id: string) => {
    await deleteLog.mutateAsync(id);
    showToast({ message: t('calendarInsights.logDeleted'), icon: 'delete' });
    onClose();
  };
  // Builds a new list instead of changing the stored one. With symptoms a and b, toggling b gives
  // a alone, and toggling c gives a, b, c.
  const toggleSymptom = (id: string) => {
    const others = form.symptoms.filter((other) => other !== id);
    set({ symptoms: form.symptoms.includes(id) ? others : [...others, id] });
  };

  return (
    <Sheet
      title={t('menstrual.dailyLogTitle')}
      subtitle={formatDisplayDate(day, language)}
      onClose={onClose}
      actions={
        log && (
          <IconButton
            icon="delete"
            variant="danger"
            label={t('common.delete')}
            disabled={saveLog.isPending || deletion.isRunning}
            onPress={() => void deletion.run(() => deleteCycleLog(log.id))}
          />
        )
      }
    >
      <OptionPicker<string>
        label={`${t('menstrual.flowLevelLabel')} *`}
        value={form.flow_level}
        onChange={(flow_level) => set({ flow_level })}
        options={FLOW_LEVELS.map((value, index) => ({
          value,
          label: t(`menstrual.${value}`),
          icon: 'water_drop',
          iconColor: DROP_COLORS[index],
        }))}
      />
      <Choices label={optional(t('menstrual.moodLabel'))}>
        {MOODS.map(({ id, label, icon }) => (
          <FilterChip
            key={id}
            variant="primary"
            icon={icon}
            label={t(`menstrual.${label}`)}
            active={form.mood === id}
            onPress={() => set({ mood: form.mood === id ? null : id })}
          />
        ))}
      </Choices>
      <Choices label={`${optional(t('menstrual.energyLabel'))} · ${form.energy_level} / 5`}>
        {ENERGY_LEVELS.map((level) => (
          <button
            key={level}
            type="button"
            aria-pressed={level === form.energy_level}
            onClick={() => set({ energy_level: level })}
            className={`flex min-h-11 flex-1 items-center justify-center rounded-xl text-sm font-semibold transition-colors ${level <= form.energy_level ? 'bg-amber-500/20 text-amber-500' : 'bg-surface-container text-on-surface-variant'}`}
          >
            <Icon name="bolt" size={18} filled={level <= form.energy_level} />
            {level}
          </button>
        ))}
      </Choices>
      <Choices label={optional(`${t('menstrual.symptomsLabel')} (${form.symptoms.length})`)}>
        {SYMPTOMS.map(({ id, label, icon }) => (
          <FilterChip
            key={id}
            variant="primary"
            icon={icon}
            label={t(`menstrual.${label}`)}
            active={form.symptoms.includes(id)}
            onPress={() => toggleSymptom(id)}
          />
        ))}
      </Choices>
      <TextArea
        rows={2}
        label={optional(t('menstrual.privateNotesLabel'))}
        placeholder={t('menstrual.notesPlaceholder')}
        value={form.notes}
        onChange={({ target }) => set({ notes: target.value })}
      />
      <SaveButton
        icon="check"
        disabled={deletion.isRunning}
        onPress={() => saveCycleLog()}
        onError={(error) => showFailure(t('calendarInsights.logFailed'), error)}
      >
        {t('menstrual.saveLogBtn')}
      </SaveButton>
      {unseen && (
        <ReplaceDialog
          title={t('menstrual.replacesLog')}
          onReplace={() => saveCycleLog(unseen)}
          onClose={closeQuestion}
        >
          {[
            ...FLOW_LEVELS.filter((level) => level === unseen.flow_level).map((level) =>
              t(`menstrual.${level}`),
            ),
            ...MOODS.filter(({ id }) => id === unseen.mood).map(({ label }) =>
              t(`menstrual.${label}`),
            ),
            unseen.energy_level && `${t('menstrual.energyLabel')}: ${unseen.energy_level} / 5`,
            ...SYMPTOMS.filter(({ id }) => unseen.symptoms?.includes(id)).map(({ label }) =>
              t(`menstrual.${label}`),
            ),
            unseen.notes,
          ]
            .filter(Boolean)
            .join('\n')}
        </ReplaceDialog>
      )}
    </Sheet>
  );
}

/**
 * A fieldset with a legend, so that assistive technology announces the label as the name of the
 * whole group of buttons.
 */
function Choices({ label, children }: { label: string; children: ReactNode }) {
  // Browsers keep a fieldset at least as wide as its content by default; `min-w-0` lifts that so
  // the choices can wrap on a narrow screen.
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">{label}</legend>
      <div className="flex flex-wrap gap-2">{children}</div>
    </fieldset>
  );
}
