/*
 * Draws the controls for the amounts of an exercise. `Dose` puts a label over any control,
 * `Stepper` fills it with a minus, a number and a plus, and `Doses` sets two steppers beside the
 * rest control passed in by the parent. None of them holds state: the number shown is the one
 * passed in.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import type { RoutineExercise } from '../rules/week';

interface StepperProps {
  label: string;
  value: number;
  onChange: (value: number) => void;
  /**
   * The only bound; nothing limits the value upwards.
   */
  min?: number;
  /**
   * A step down that would pass `min` lands on it: with `min` 1 and `step` 5, 3 goes to 1, not -2.
   */
  step?: number;
  /**
   * Printed directly after the number, so a space between them has to be part of it.
   */
  unit?: string;
}

export function Stepper({ label, value, onChange, min = 1, step = 1, unit }: StepperProps) {
  const { t } = useTranslation();
  return (
    <Dose label={label}>
      <div className="flex items-center justify-between rounded-xl bg-surface-container">
        <IconButton
          icon="remove"
          size={18}
          label={t('fitnessPage.less', { name: label })}
          disabled={value <= min}
          onPress={() => onChange(Math.max(min, value - step))}
          className="w-9!"
        />
        <output className="font-semibold tabular-nums">
          {value}
          {unit}
        </output>
        <IconButton
          icon="add"
          size={18}
          label={t('fitnessPage.more', { name: label })}
          onPress={() => onChange(value + step)}
          className="w-9!"
        />
      </div>
    </Dose>
  );
}

export function Dose({ label, children }: { label: string; children: ReactNode }) {
  return (
    <fieldset className="min-w-fit flex-1 basis-24">
      <legend className="mb-1 w-full text-center text-xs font-medium text-on-surface-variant">
        {label}
      </legend>
      {children}
    </fieldset>
  );
}

interface DosesProps {
  entry: RoutineExercise;
  /**
   * Gets the whole entry with one amount changed, so the parent can put it in place of the old
   * one.
   */
  onChange: (entry: RoutineExercise) => void;
  /** The control for the rest. */
  children: ReactNode;
}

/** Sets, repetitions and rest of an entry. */
export function Doses({ entry, onChange, children }: DosesProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-wrap gap-2 px-3 pb-3">
      <Stepper
        label={t('fitness.setsWord')}
        value={entry.sets}
        onChange={(sets) => onChange({ ...entry, sets })}
      />
      <Stepper
        label={t('fitness.repsWord')}
        value={entry.reps}
        onChange={(reps) => onChange({ ...entry, reps })}
      />
      {children}
    </div>
  );
}
