/*
 * Turns meals, the workout and agenda entries into items of one shape and sorts them by start.
 * Each source has its own builder, which supplies ids, labels and a target to open. Planned meals
 * with a recipe take the place of the suggestion, and agenda entries are stripped of doubles
 * first.
 */
import { daysBetween } from '@/core/dates';
import type { Translate } from '@/core/texts';
import {
  type AgendaEntry,
  type Meal,
  mealKind,
  recipeTarget,
  startOf,
  type Target,
  timeLabelOf,
  WORKOUT,
} from '../dashboard/agenda';

export interface DayRoutineItem {
  id: string;
  timeLabel: string;
  /** Since midnight; -1 for the whole day. */
  minutes: number;
  categoryLabel: string;
  title: string;
  subtitle: string;
  icon: string;
  color?: string | null;
  target: Target;
}

type Recipe = NonNullable<Meal['recipe']>;

interface Sources {
  dayEvents: readonly AgendaEntry[];
  /** Today's. */
  meals: readonly Meal[];
  /** Offered for breakfast when no meal is planned. */
  suggestion?: Recipe;
}

/** Another recipe each day, in turn. */
export const suggestedRecipe = <Item>(recipes: readonly Item[], today: Date): Item | undefined =>
  recipes[daysBetween(new Date(today.getFullYear(), 0, 0), today) % recipes.length];

/**
 * Label and sorting value come from the same start, so the shown time and the order agree.
 */
const timed = (start: { time: string; ampm: string }) => ({
  timeLabel: `${start.time} ${start.ampm}`,
  minutes: startOf(start),
});

function mealItems({ meals, suggestion }: Sources, t: Translate): DayRoutineItem[] {
  // What remains of the meal kind after label, icon and color is its start time. The id and
  // subtitle are left to the callers.
  const itemOf = (type: string, { id, title }: Recipe) => {
    const { label, icon, color, ...start } = mealKind(type);
    return {
      ...timed(start),
      categoryLabel: t(label),
      title,
      icon,
      color,
      target: recipeTarget(id),
    };
  };
  // A meal without a recipe yields an empty array and drops out. The color of an eaten meal is
  // spread last so that it replaces the one of its kind.
  const planned = meals.flatMap(({ id, meal_type, is_completed, recipe }) =>
    recipe
      ? {
          ...itemOf(meal_type, recipe),
          id: `meal-assigned-${id}`,
          subtitle: t(is_completed ? 'dayRoutine.mealEaten' : 'dayRoutine.mealPlanned'),
          ...(is_completed && { color: 'emerald' }),
        }
      : [],
  );
  // Planned meals that all lack a recipe leave this list empty, so the suggestion is still
  // offered.
  if (planned.length > 0 || !suggestion) return planned;
  return [
    {
      ...itemOf('breakfast', suggestion),
      id: 'meal-breakfast',
      subtitle: t('recipes.suggestionSubtitle'),
    },
  ];
}

/**
 * The class check comes first, so an entry marked as both class and academic is labelled as a
 * class.
 */
function kindOf({ isClass, isAcademic, classroom: room }: AgendaEntry, t: Translate) {
  if (isClass) {
    const subtitle = room ? t('dayRoutine.classroom', { room }) : t('calendar.classSubtitle');
    return { categoryLabel: t('calendar.classLabel'), subtitle };
  }
  return isAcademic
    ? { categoryLabel: t('dayRoutine.deadline'), subtitle: t('calendar.projectSubtitle') }
    : { categoryLabel: t('dayRoutine.agenda'), subtitle: t('calendar.agendaEvent') };
}

/** The workout and the meals have items of their own, and entries that look alike are listed once. */
function agendaItems(entries: readonly AgendaEntry[], t: Translate): DayRoutineItem[] {
  const items = new Map<string, DayRoutineItem>();
  for (const entry of entries) {
    const { id, title, color, target } = entry;
    const minutes = startOf(entry);
    // The id is left out on purpose of matching: two entries of one type, both titled 'Maths' and
    // starting at minute 540, share a signature, and the first one is kept.
    const signature = `${entry.original_type}-${title}-${minutes}`;
    if (entry.isFitness || entry.isRecipe || items.has(signature)) continue;
    items.set(signature, {
      ...kindOf(entry, t),
      id: `evt-${id}`,
      timeLabel: timeLabelOf(entry, t),
      minutes,
      title,
      icon: entry.icon || 'event',
      color,
      target,
    });
  }
  return [...items.values()];
}

export function buildDayRoutineItems(sources: Sources, t: Translate): DayRoutineItem[] {
  const { icon, color, target } = WORKOUT;
  const workout = {
    ...timed(WORKOUT),
    id: 'fitness-workout',
    categoryLabel: t('dashboard.fitnessLabel'),
    title: t('dashboard.workoutTitle'),
    subtitle: t('fitness.workoutSubtitle'),
    icon,
    color,
    target,
  };
  // Whole-day entries, at -1, come first: 480, 1080 and -1 become -1, 480, 1080. The sort is
  // stable, so at equal times meals precede the workout, and the workout precedes agenda entries.
  return [...mealItems(sources, t), workout, ...agendaItems(sources.dayEvents, t)].sort(
    (one, other) => one.minutes - other.minutes,
  );
}
