import { foldText } from '@/core/formats';
import type { SetLog } from './dayRecords';

/** A row of the catalogue. A routine entry passes for one: it just has fewer fields. */
export interface Exercise {
  id: string;
  exerciseId?: string;
  /** In English. */
  name: string;
  name_es?: string;
  bodyPart?: string;
  body_part?: string;
  body_part_es?: string;
  target?: string;
  target_es?: string;
  equipment?: string;
  equipment_es?: string;
  category?: string;
  category_es?: string;
  level?: ExerciseDifficulty;
  secondaryMuscles?: unknown;
  secondary_muscles?: unknown;
  secondary_muscles_es?: unknown;
  instructionSteps?: unknown;
  instruction_steps?: unknown;
  instructions?: unknown;
  cloudinaryImageUrl?: string;
  cloudinaryGifUrl?: string;
  gifUrl?: string;
  imageUrl?: string;
  /** By language, then by field. */
  translations?: Record<string, Record<string, string>>;
  historyLogs?: SetLog[];
  logs?: SetLog[];
}

export interface ExerciseFilters {
  categories: string[];
  bodyParts: string[];
  equipment: string[];
}

export interface ExercisePage {
  content: Exercise[];
  totalPages: number;
  totalElements: number;
}

export interface ExerciseSearch {
  text: string;
  category?: string;
  bodyPart?: string;
  equipment?: string;
  page: number;
}

export const PAGE_SIZE = 20;

export const DIFFICULTIES = ['beginner', 'intermediate', 'advanced'] as const;
export type ExerciseDifficulty = (typeof DIFFICULTIES)[number];

export function inferExerciseDifficulty(exercise?: Partial<Exercise>): ExerciseDifficulty {
  const equipment = exercise?.equipment ?? '';
  const isTechnical = /snatch|clean|jerk|muscle-up|pistol|windmill|turk|arranque|envion|olimpic/i;
  if (
    /barbell|kettlebell|pesa rusa|barra/i.test(equipment) ||
    isTechnical.test(exercise?.name ?? '')
  )
    return 'advanced';
  return /dumbbell|mancuerna|band|ball|cable/i.test(equipment) ? 'intermediate' : 'beginner';
}

/** The catalogue's own level, else a guess. */
export const difficultyOf = (exercise: Exercise) =>
  exercise.level ?? inferExerciseDifficulty(exercise);

/** The catalogue's row for a routine entry or a logged set, by id or else by name; without one, the entry. */
export function findExercise(
  catalog: readonly Exercise[],
  entry: { id?: string; exerciseId?: string | number; name: string },
): Exercise {
  const id = String(entry.exerciseId ?? entry.id ?? '');
  const name = entry.name.trim().toLowerCase();
  return (
    catalog.find((row) => row.id === id) ??
    catalog.find((row) => row.name.trim().toLowerCase() === name) ?? { id, name: entry.name }
  );
}

const singular = (word: string) => (word.length > 3 ? word.replace(/e?s$/, '') : word);
const joined = (text: string) => text.replace(/[\s-]/g, '');

/** Whether the text holds every word, whatever its case and accents. A plural finds its singular. */
export function hasWords(text: string, words: string) {
  const searched = foldText(text);
  const typed = foldText(words);
  return (
    typed.split(/\s+/).every((word) => searched.includes(singular(word))) ||
    // "pushups" and "push ups" find "Push-Up".
    joined(searched).includes(singular(joined(typed)))
  );
}

const wordsOf = (text: string): string[] =>
  foldText(text)
    .replace(/['’]/g, '')
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/** In the server's order: names that are just the text, then those with its words, then those that contain it. */
function searchNames(catalog: readonly Exercise[], text: string): Exercise[] {
  const typed = wordsOf(text);
  const whole = typed.join('');
  const rankOf = ({ name, name_es = '' }: Exercise) => {
    const names = [wordsOf(name), wordsOf(name_es)];
    const spaceless = names.map((words) => words.join(''));
    if (spaceless.includes(whole) || spaceless.includes(singular(whole))) return 0;
    const hasBeginning = (part: string) => names.flat().some((word) => word.startsWith(part));
    if (typed.map(singular).every(hasBeginning)) return 1;
    return spaceless.some((one) => one.includes(singular(whole))) ? 2 : 3;
  };
  const ranks = typed.length > 0 ? catalog.map(rankOf) : [];
  return [0, 1, 2].flatMap((rank) => catalog.filter((_, place) => ranks[place] === rank));
}

/** The library's page without a connection. As on the server, a search text overrides the filters. */
export function searchLocally(catalog: readonly Exercise[], search: ExerciseSearch): ExercisePage {
  const found = search.text
    ? searchNames(catalog, search.text)
    : catalog.filter((row) =>
        (['category', 'bodyPart', 'equipment'] as const).every(
          (field) => !search[field] || row[field] === search[field],
        ),
      );
  return {
    content: found.slice(search.page * PAGE_SIZE, (search.page + 1) * PAGE_SIZE),
    totalPages: Math.ceil(found.length / PAGE_SIZE) || 1,
    totalElements: found.length,
  };
}
