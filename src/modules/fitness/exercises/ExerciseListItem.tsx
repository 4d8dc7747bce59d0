/*
 * The row that shows an exercise in a list, and the small chips used under its name and in the
 * details sheet. The row takes its details, buttons and lower content from the caller, and is
 * pressable only when given `onPress`.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import type { Exercise } from '../rules/exercise';
import { exerciseName, localizedExerciseField } from '../rules/naming';
import { ExerciseThumbnail } from './ExercisePicture';

interface ExerciseListItemProps {
  exercise: Exercise;
  /** Under the name. */
  details?: ReactNode;
  /**
   * Changes only the colours of the card.
   */
  isSelected?: boolean;
  /**
   * Without it the row is a plain block and not a button.
   */
  onPress?: () => void;
  /** Buttons at the end of the row. */
  actions?: ReactNode;
  /** Under the row. */
  children?: ReactNode;
}

export function ExerciseListItem({
  exercise,
  details,
  isSelected,
  onPress,
  actions,
  children,
}: ExerciseListItemProps) {
  const { language } = useTranslation();
  // Shared by the button and the plain block, so both are laid out alike.
  const classes =
    'flex min-w-0 flex-1 basis-44 flex-wrap items-center gap-x-3 gap-y-1 rounded-2xl p-3 text-left';
  // Built from spans because it may stand inside a button, where HTML allows no block elements
  // such as `div`. The same holds for what is passed as `details`.
  const content = (
    <>
      <ExerciseThumbnail exercise={exercise} />
      <span className="min-w-0 flex-1 basis-20">
        <span className="block leading-snug font-semibold max-[22.5rem]:text-sm">
          {exerciseName(exercise, language)}
        </span>
        <span className="mt-0.5 block text-sm text-on-surface-variant">{details}</span>
      </span>
    </>
  );
  // The actions stand beside the button, not in it: buttons can't be nested, and a press on an
  // action would also reach `onPress`.
  return (
    <li className={`control-card ${isSelected ? 'border-primary bg-primary/10' : ''}`}>
      <div className="flex flex-wrap items-center justify-end">
        {onPress ? (
          <button
            type="button"
            onClick={onPress}
            className={`${classes} transition-colors hover:bg-on-surface/5`}
          >
            {content}
          </button>
        ) : (
          <div className={classes}>{content}</div>
        )}
        {actions && <div className="flex shrink-0 items-center pr-2">{actions}</div>}
      </div>
      {children}
    </li>
  );
}

/** Small chips; empty texts are left out. */
export function Tags({ texts }: { texts: string[] }) {
  // The text is also the React key, so duplicates must go first: `['chest', '', 'chest']` gives a
  // single chip.
  return (
    <span className="flex flex-wrap gap-1">
      {[...new Set(texts)].filter(Boolean).map((text) => (
        <span
          key={text}
          className="rounded-full bg-surface-container-high px-2 py-0.5 text-xs font-medium text-on-surface-variant first-letter:uppercase"
        >
          {text}
        </span>
      ))}
    </span>
  );
}

export function ExerciseTags({ exercise }: { exercise: Exercise }) {
  const { language } = useTranslation();
  // The order of the chips. `as const` keeps the names as literal types instead of plain strings.
  const fields = ['category', 'body_part', 'equipment'] as const;
  return <Tags texts={fields.map((field) => localizedExerciseField(exercise, field, language))} />;
}
