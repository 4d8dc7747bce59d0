/** By weekday number, as `Date.getDay` counts. */
export const WEEKDAYS = [
  'sunday',
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
] as const;

export type Weekday = (typeof WEEKDAYS)[number];

export const MONDAY_FIRST: readonly Weekday[] = [...WEEKDAYS.slice(1), 'sunday'];

export const weekdayOf = (date: Date) => WEEKDAYS[date.getDay()] as Weekday;

export interface RoutineExercise {
  id: string;
  /** Of the catalogue, or made by the client for an exercise typed by hand. */
  exerciseId: string;
  name: string;
  sets: number;
  reps: number;
  restSeconds: number;
}

export interface DayPlan<Entry = RoutineExercise> {
  id?: string | null;
  isRest: boolean;
  exercises: Entry[];
}

export type WeeklyRoutine<Entry = RoutineExercise> = Record<Weekday, DayPlan<Entry>>;

/** What is saved and generated: days may be missing, and so may the fields of an entry. */
export type PartialWeek = Partial<WeeklyRoutine<Partial<RoutineExercise>>>;

export interface RoutineAlternative {
  id?: string;
  weeklyRoutine: PartialWeek;
}

/** A day as the API sends and takes it. */
export interface RoutineDay {
  id?: string | null;
  dayOfWeek: number;
  isRest: boolean;
  /** A list of exercises, usually as JSON text. */
  exercises: unknown;
}

export const weekOf = <Entry>(dayOf: (weekday: Weekday) => DayPlan<Entry>) =>
  Object.fromEntries(WEEKDAYS.map((weekday) => [weekday, dayOf(weekday)])) as WeeklyRoutine<Entry>;

export const emptyWeek = (): WeeklyRoutine => weekOf(() => ({ isRest: false, exercises: [] }));

function parseList(value: unknown): Partial<RoutineExercise>[] {
  try {
    const list: unknown = value && typeof value === 'string' ? JSON.parse(value) : value;
    return Array.isArray(list) ? list.filter(Boolean) : [];
  } catch (error) {
    console.error('Error parsing exercises JSON:', error);
    return [];
  }
}

/** Takes a list or its JSON text; a zero counts as missing. */
export const readExercises = (value: unknown): RoutineExercise[] =>
  parseList(value).map((entry, index) => ({
    id: entry.id || entry.exerciseId || `ex_${index}`,
    exerciseId: entry.exerciseId || entry.id || `ex_${index}`,
    name: entry.name ?? '',
    sets: entry.sets || 3,
    reps: entry.reps || 10,
    restSeconds: entry.restSeconds || 60,
  }));

/** Lays the rows over `base`; of two rows for one weekday the later one counts. */
export function readWeek(rows: readonly RoutineDay[] | null | undefined, base = emptyWeek()) {
  const week = { ...base };
  for (const { id = null, dayOfWeek, isRest, exercises } of rows ?? []) {
    const weekday = WEEKDAYS[dayOfWeek];
    if (weekday)
      week[weekday] = { id, isRest: Boolean(isRest), exercises: readExercises(exercises) };
  }
  return week;
}

export function buildRoutineRows(week: PartialWeek) {
  const now = new Date().toISOString();
  return Object.entries(week).map(([weekday, day]) => ({
    dayOfWeek: WEEKDAYS.indexOf(weekday.toLowerCase() as Weekday),
    isRest: Boolean(day.isRest),
    exercises: JSON.stringify(day.exercises ?? []),
    assignedAt: now,
    progressionLevel: 1,
    focusGoal: null,
    regenerationVersion: 1,
    clientUpdatedAt: now,
  }));
}
