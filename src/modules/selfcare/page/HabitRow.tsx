/*
 * Shows one habit as a row that can be ticked for a day or deleted. The tick isn't kept here: a
 * press sends the opposite of `isDone`, and the row changes when the parent passes a new value.
 * Failures of either action end in a toast.
 */
import type { DayKey } from '@/core/dates';
import { showError } from '@/core/notices/toast';
import { vibrate } from '@/core/platform/haptics';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { useRunOnce } from '@/ui/useRunOnce';
import { type Habit, useDeleteHabit, useToggleHabitLog } from '../data/habits';
import { extendStreak, reportFailure } from '../feedback';

/**
 * The categories that have a text of their own.
 */
const CATEGORIES = ['mind', 'body', 'skincare'] as const;

interface HabitRowProps {
  habit: Habit;
  date: DayKey;
  isDone: boolean;
}

export function HabitRow({ habit, date, isDone }: HabitRowProps) {
  const { t } = useTranslation();
  const toggle = useToggleHabitLog();
  // The delete button stays off after a success as well as during the request, so that a row still
  // on screen can't be deleted again.
  const remove = useDeleteHabit();
  const { run } = useRunOnce(() => showError(t('common.controls.deleteFailed')));
  // 'body' stays 'body', while a category outside the list becomes 'general', so that the text key
  // built from it is one of four.
  const category = CATEGORIES.find((one) => one === habit.category) ?? 'general';

  // Sends the wanted state and not a bare "toggle". The streak follows the answer's `completed`,
  // so taking a tick away doesn't extend it, and neither does a failed request. `reportFailure` is
  // the second argument of `then`, so it handles only a failure of the request.
  const tick = () => {
    vibrate();
    toggle
      .mutateAsync({ habit_id: habit.id, date, completed: !isDone })
      .then(({ completed }) => completed && extendStreak(date), reportFailure);
  };

  return (
    <li
      className={`flex items-center rounded-xl pr-1 transition-colors ${isDone ? 'bg-primary/10' : 'bg-surface-container'}`}
    >
      {/* biome-ignore lint/a11y/useSemanticElements: an input would flick back until the cache has the tick */}
      <button
        type="button"
        role="checkbox"
        aria-checked={isDone}
        onClick={tick}
        className="flex min-h-14 min-w-0 flex-1 touch-manipulation items-center gap-3 rounded-xl px-3 py-2 text-left"
      >
        <span
          className={`flex size-6 shrink-0 items-center justify-center rounded-lg border-2 transition-colors ${isDone ? 'border-primary bg-primary text-on-primary' : 'border-outline'}`}
        >
          {isDone && <Icon name="check" size={18} className="animate-pop-in" />}
        </span>
        <span className="min-w-0">
          <span
            className={`block font-medium ${isDone ? 'text-on-surface-variant line-through' : ''}`}
          >
            {habit.title}
          </span>
          <span className="block text-xs text-on-surface-variant">
            {t(`selfcarePage.habits.${category}`)}
          </span>
        </span>
      </button>
      <IconButton
        icon="delete"
        size={20}
        label={t('selfcarePage.habits.delete', { title: habit.title })}
        disabled={remove.isPending || remove.isSuccess}
        onClickCapture={ignoreSecondPress}
        onPress={() => void run(() => remove.mutateAsync(habit.id))}
      />
    </li>
  );
}
