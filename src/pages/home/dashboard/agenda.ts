/*
 * Merges calendar entries, the planned workout and today's meals into one list of agenda entries
 * for a day. Each source is turned into the same shape, with a target that says where a press
 * leads, and the result is sorted by minutes since midnight. Workouts and meals have no time of
 * their own in the sources, so they get fixed ones from the constants here.
 */
import { minuteOfDay, toDayKey } from '@/core/dates';
import type { Translate } from '@/core/texts';
import { allDayText, type CalendarEntry, endText, entryTarget, isAllDay } from '@/modules/calendar';
import { type Weekday, weekdayOf } from '@/modules/fitness';

/** Where a press leads: `navigate(path, { state })`. */
export interface Target {
  path: string;
  state?: Record<string, string>;
}

/** A calendar entry, the day's workout or one of its meals. */
export interface AgendaEntry extends Omit<Partial<CalendarEntry>, 'ampm'> {
  id: string;
  title: string;
  time: string;
  ampm: string;
  target: Target;
  isFitness?: boolean;
  isRecipe?: boolean;
}

export interface Meal {
  id: string;
  meal_type: string;
  is_completed: boolean;
  recipe: { id: string; title: string } | null;
}

export interface AgendaSources {
  /**
   * Each source may be missing, while it loads or after it failed; a missing one counts as empty.
   */
  entries?: readonly CalendarEntry[];
  routine?: Partial<Record<Weekday, { isRest: boolean; exercises: unknown[] }>>;
  /** Today's, whichever day is shown. */
  meals?: readonly Meal[];
}

const OTHER_MEAL = {
  label: 'dashboard.meal',
  time: '12:00',
  ampm: 'PM',
  icon: 'restaurant',
  color: 'primary',
} as const;

const MEALS = {
  breakfast: {
    label: 'dashboard.breakfast',
    time: '07:30',
    ampm: 'AM',
    icon: 'wb_sunny',
    color: 'amber',
  },
  lunch: {
    label: 'dashboard.lunch',
    time: '01:00',
    ampm: 'PM',
    icon: 'lunch_dining',
    color: 'orange',
  },
  dinner: {
    label: 'dashboard.dinner',
    time: '07:30',
    ampm: 'PM',
    icon: 'dinner_dining',
    color: 'purple',
  },
  snack: { label: 'dashboard.snack', time: '04:30', ampm: 'PM', icon: 'local_cafe', color: 'pink' },
} as const;

/**
 * A meal type without a row in the table gets the general label and noon as its time.
 */
export const mealKind = (type: string) =>
  type in MEALS ? MEALS[type as keyof typeof MEALS] : OTHER_MEAL;

export const WORKOUT = {
  time: '11:00',
  ampm: 'AM',
  color: 'bg-emerald-500',
  icon: 'fitness_center',
  target: { path: '/fitness' },
};

export const recipeTarget = (id: string): Target => ({
  path: '/recipes',
  state: { openRecipeId: id },
});

/** Minutes since midnight; what has no clock time comes before everything else. */
export const startOf = (entry: { time: string; ampm: string; is_all_day?: boolean }) =>
  isAllDay(entry) ? -1 : (minuteOfDay(`${entry.time} ${entry.ampm}`) ?? -1);

/** `12:00 PM - 2:30 PM`. */
export function timeLabelOf(entry: AgendaEntry, t: Translate): string {
  // A negative start means an all-day entry or a time that couldn't be read, and both take the
  // all-day text. The sorting rests on the same value, so label and position agree.
  if (startOf(entry) < 0) return allDayText(entry, t);
  // Empty parts are dropped before joining, so an entry without an end shows its start alone, with
  // no dash after it.
  return [`${entry.time} ${entry.ampm}`.trim(), endText(entry)].filter(Boolean).join(' - ');
}

function workoutOf(day: Date, { routine }: AgendaSources, t: Translate): AgendaEntry[] {
  const plan = routine?.[weekdayOf(day)];
  // A missing plan, a rest day and a plan without exercises all come to 0 and yield no entry.
  const n = plan && !plan.isRest ? plan.exercises.length : 0;
  if (n === 0) return [];
  return [
    {
      ...WORKOUT,
      id: `routine-fitness-${toDayKey(day)}`,
      title: t('dashboard.workoutTitle'),
      description: n === 1 ? t('dashboard.exerciseCountOne') : t('dashboard.exerciseCount', { n }),
      calendar: t('dashboard.fitnessLabel'),
      isFitness: true,
    },
  ];
}

/**
 * Made for flatMap, which appends a bare entry and lets an empty array vanish; that is how a meal
 * without a recipe drops out.
 */
function mealEntry({ id, meal_type, recipe }: Meal, t: Translate): AgendaEntry | [] {
  if (!recipe) return [];
  // Only label and time depend on the kind of meal. Colour and icon are the same for each meal in
  // the agenda, whatever the table holds.
  const { label, time, ampm } = mealKind(meal_type);
  return {
    id: `routine-meal-${id}`,
    title: recipe.title,
    description: t(label),
    time,
    ampm,
    color: 'bg-amber-500',
    icon: 'restaurant',
    calendar: t('dashboard.nutritionLabel'),
    target: recipeTarget(recipe.id),
    isRecipe: true,
  };
}

/** The agenda of one day, in the order of the clock. */
export function buildDayEvents(
  day: Date,
  today: string,
  sources: AgendaSources,
  t: Translate,
): AgendaEntry[] {
  // Days are compared as keys, not as Date objects, so the time of day inside day plays no part.
  const key = toDayKey(day);
  const { entries = [], meals = [] } = sources;
  // Meals join only when the day shown is today, because the source holds no others. Breakfast at
  // 07:30 AM sorts as 450, the workout at 11:00 AM as 660 and lunch at 01:00 PM as 780, while
  // all-day entries come first with -1. Ties keep the order of the sources. The sort works on the
  // new array and leaves the source lists as they were.
  return [
    ...entries
      .filter((entry) => entry.date === key && !entry.isTracking)
      .map((entry) => ({ ...entry, target: entryTarget(entry) })),
    ...workoutOf(day, sources, t),
    ...(key === today ? meals.flatMap((meal) => mealEntry(meal, t)) : []),
  ].sort((one, other) => startOf(one) - startOf(other));
}
