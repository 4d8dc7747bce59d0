/*
 * Asks in two steps for the cycle and period lengths, then for the last period's start and the
 * regularity, and stores them with tracking switched on. Both steps share one set of values: the
 * stored row, defaults where it has gaps, and the user's edits on top. Saving reads the row again
 * first. If it holds something unseen, the edits are dropped and the user is sent back to step
 * one; otherwise only edited or still missing columns are written.
 */
import { useId, useState } from 'react';
import { useUserQuery } from '@/core/data';
import { showError, showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { QueryFallback } from '@/ui/ListState';
import { OptionPicker } from '@/ui/OptionPicker';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { SheetTitle } from '@/ui/SheetTitle';
import { TextInput } from '@/ui/TextInput';
import { takeFocus } from '@/ui/takeFocus';
import { useToday } from '@/ui/useClock';
import { useEdits } from '@/ui/useEdits';
import { useRunOnce } from '@/ui/useRunOnce';
import {
  type MenstrualSettings,
  menstrualSettingsQuery,
  useUpsertMenstrualSettings,
} from '../data/cycle';

interface Props {
  isOpen: boolean;
  onClose: () => void;
  /** Receives the stored row, in which tracking is already switched on. */
  onComplete?: (settings: MenstrualSettings) => void;
}

/**
 * Uses the column names of the stored row, so the row can be handed to `useEdits` and the values
 * to the upsert without any mapping.
 */
interface Values {
  avg_cycle_length: number;
  avg_period_length: number;
  /**
   * The value of a date input; '' when the user has cleared it, which `save` turns into null.
   */
  last_period_date: string;
  regularity: string;
}

/** Sets up cycle tracking. It keeps its step and values while it is closed. */
export function MenstrualOnboardingModal({ isOpen, onClose, onComplete }: Props) {
  const { t } = useTranslation();
  const today = useToday();
  // Each opening asks what another device may have stored.
  const stored = useUserQuery(menstrualSettingsQuery(), { enabled: isOpen, staleTime: 0 });
  const upsert = useUpsertMenstrualSettings();
  const [step, setStep] = useState<1 | 2>(1);
  const { edits, edit, forget, unseenIn } = useEdits<Values>(stored.data);
  // A failed read or write ends here. The edits are kept and the sheet stays open, so the user can
  // try again.
  const { run, isRunning } = useRunOnce(() => showError(t('menstrual.setupFailed')));
  // Has to come after the hooks, because React needs the same hooks to run at every render.
  if (!isOpen) return null;

  // The edits are spread last so that they win. A stored cycle of 31, nothing else stored and an
  // edit of 6 period days give 31, 6, today and 'regular'.
  const values: Values = {
    avg_cycle_length: stored.data?.avg_cycle_length ?? 28,
    avg_period_length: stored.data?.avg_period_length ?? 5,
    last_period_date: stored.data?.last_period_date ?? today,
    regularity: stored.data?.regularity ?? 'regular',
    ...edits,
  };

  const save = async () => {
    // Throws when the read fails, so nothing is written without a comparison with the latest row.
    const { data: latest } = await stored.refetch({ throwOnError: true });
    // Must run before the write. Unlike the journal, which asks whether to replace, this form
    // gives way to the stored values.
    if (Object.keys(unseenIn(latest, edits)).length > 0) {
      // The form now shows the stored values.
      forget();
      // The user passes through both steps again and sees the stored values before the next save.
      setStep(1);
      // Returns without rejecting, so the general message of `useRunOnce` doesn't appear on top of
      // this one.
      return showError(t('menstrual.changedElsewhere'));
    }
    const columns = { ...values, last_period_date: values.last_period_date || null };
    // Keeps a column that was edited or that the latest row lacks. If the row has a cycle length
    // of 31 but no regularity, and only the date was edited, the length is left out while the date
    // and 'regular' are sent. A cleared date counts as edited, so its null is sent too.
    const given = Object.entries(columns).filter(
      ([column]) => column in edits || (latest?.[column as keyof Values] ?? null) === null,
    );
    // Switches tracking on in the same write as the values, so neither is stored without the
    // other.
    const row = await upsert.mutateAsync({ ...Object.fromEntries(given), is_enabled: true });
    // Only after the write has succeeded. The component stays mounted while it is closed, so edits
    // left here would cover the stored row at the next opening.
    forget();
    showToast({ message: t('menstrual.setupSaved'), icon: 'spa' });
    onComplete?.(row);
    onClose();
  };

  return (
    <Sheet
      closesUnasked
      title={
        <SheetTitle icon="spa" color="text-rose-500">
          {t('menstrual.customizeCycleTitle')}
        </SheetTitle>
      }
      subtitle={`${t('menstrual.stepWord')} ${step} ${t('menstrual.ofWord')} 2`}
      actions={[1, 2].map((dot) => (
        <span
          key={dot}
          className={`h-2 rounded-full transition-all ${dot === step ? 'w-5 bg-rose-500' : 'w-2 bg-outline-variant'}`}
        />
      ))}
      onClose={onClose}
    >
      {stored.data === undefined ? (
        <QueryFallback query={stored} />
      ) : step === 1 ? (
        <>
          <Lengths values={values} edit={edit} />
          <SheetFooter key="lengths">
            <PrimaryButton icon="chevron_right" onClick={() => setStep(2)}>
              {t('common.next')}
            </PrimaryButton>
          </SheetFooter>
        </>
      ) : (
        <>
          <LastPeriod values={values} edit={edit} />
          <SheetFooter key="lastPeriod">
            <PrimaryButton variant="secondary" className="px-4" onClick={() => setStep(1)}>
              {t('common.back')}
            </PrimaryButton>
            <PrimaryButton
              type="submit"
              icon="check"
              className="min-w-fit px-4"
              disabled={stored.isFetching && !isRunning}
              loading={isRunning}
              loadingText={t('common.saving')}
              // The second half of a double click on "Next" lands here.
              onClick={({ detail }) => detail < 2 && void run(save)}
            >
              {t('menstrual.startTrackingBtn')}
            </PrimaryButton>
          </SheetFooter>
        </>
      )}
    </Sheet>
  );
}

interface StepProps {
  values: Values;
  edit: (changes: Partial<Values>) => void;
}

/**
 * The `tabIndex` of -1 lets a script focus the heading while it stays out of the Tab order. The
 * two steps are separate components, so changing the step mounts a new heading and `takeFocus`
 * runs again.
 */
function StepHeading({ title, text }: { title: string; text: string }) {
  return (
    <div>
      <h3 ref={takeFocus} tabIndex={-1} className="font-semibold outline-none">
        {title}
      </h3>
      <p className="mt-1 text-sm text-on-surface-variant">{text}</p>
    </div>
  );
}

/**
 * The marks of 28 and 5 days repeat the defaults used for `values`, so the two places have to
 * change together.
 */
function Lengths({ values, edit }: StepProps) {
  const { t } = useTranslation();
  return (
    <>
      <StepHeading
        title={t('menstrual.cycleAndPeriodDurationTitle')}
        text={t('menstrual.onboardingStep1Desc')}
      />
      <DaysSlider
        label={t('menstrual.avgCycleLengthLabel')}
        min={20}
        max={45}
        usual={`${t('menstrual.dayCount', { n: 28 })} (${t('menstrual.averageWord')})`}
        value={values.avg_cycle_length}
        onChange={(days) => edit({ avg_cycle_length: days })}
      />
      <DaysSlider
        label={t('menstrual.bleedingDurationLabel')}
        min={2}
        max={10}
        usual={t('menstrual.dayCount', { n: 5 })}
        value={values.avg_period_length}
        onChange={(days) => edit({ avg_period_length: days })}
      />
    </>
  );
}

/**
 * Clearing the date passes '' to `edit`. The field then stays empty and doesn't jump back to
 * today, because an edit covers the default even when it is ''.
 */
function LastPeriod({ values, edit }: StepProps) {
  const { t } = useTranslation();
  return (
    <>
      <StepHeading
        title={t('menstrual.lastPeriodAndRegularityTitle')}
        text={t('menstrual.onboardingStep2Desc')}
      />
      <TextInput
        type="date"
        label={t('menstrual.lastPeriodStartDateLabel')}
        value={values.last_period_date}
        onChange={({ target }) => edit({ last_period_date: target.value })}
      />
      <OptionPicker
        variant="cards"
        label={t('menstrual.regularityLabel')}
        value={values.regularity}
        onChange={(regularity) => edit({ regularity })}
        options={[
          {
            value: 'regular',
            icon: 'calendar_today',
            iconColor: 'text-rose-500',
            label: t('menstrual.regularLabel'),
            description: t('menstrual.regularDesc'),
          },
          {
            value: 'irregular',
            icon: 'autorenew',
            iconColor: 'text-rose-500',
            label: t('menstrual.irregularLabel'),
            description: t('menstrual.irregularDesc'),
          },
        ]}
      />
    </>
  );
}

interface DaysSliderProps {
  label: string;
  min: number;
  max: number;
  /** The mark between the two ends. */
  usual: string;
  value: number;
  onChange: (days: number) => void;
}

/**
 * Holds no value of its own: a drag reports the number through `onChange`, and the thumb, the text
 * and the spoken value follow from `value`. `valueAsNumber` is needed because an input's plain
 * value is a string.
 */
function DaysSlider({ label, min, max, usual, value, onChange }: DaysSliderProps) {
  const { t } = useTranslation();
  const id = useId();
  // Words the current value, its spoken form and both ends alike, so a screen reader hears the
  // unit and not a bare number.
  const days = (n: number) => t('menstrual.dayCount', { n });
  return (
    <div className="rounded-2xl bg-surface-container p-4">
      <div className="flex justify-between gap-3 text-sm font-medium">
        <label htmlFor={id}>{label}:</label>
        <span className="font-bold whitespace-nowrap text-rose-500 tabular-nums">
          {days(value)}
        </span>
      </div>
      <input
        id={id}
        type="range"
        min={min}
        max={max}
        value={value}
        aria-valuetext={days(value)}
        onChange={({ target }) => onChange(target.valueAsNumber)}
        className="h-11 w-full cursor-pointer accent-rose-500"
      />
      <div aria-hidden className="flex justify-between gap-2 text-xs text-on-surface-variant">
        <span>{days(min)}</span>
        <span>{usual}</span>
        <span>{days(max)}</span>
      </div>
    </div>
  );
}
