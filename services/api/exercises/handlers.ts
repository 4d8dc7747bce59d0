/*
 * Answers requests about the exercise catalogue, which is held in memory. Listing and searching
 * both choose exercises first and then share `pageOf`, which checks the paging values and shapes
 * the rows. A single exercise is looked up by its id and sent in the same shape.
 */
import { Refusal } from '../../http/refusal.ts';
import type { ApiHandler } from '../call.ts';
import { integerIn, optionalText } from '../input.ts';
import { catalogue, exercisesById } from './catalogue.ts';
import type { Exercise } from './exercise.ts';
import { searchCatalogue } from './search.ts';

const filterFields = ['category', 'bodyPart', 'equipment'] as const;
const longestText = 500;

/** The terms go out in English only: the app translates them into the reader's language. */
const rowOf = (exercise: Exercise) => ({
  id: exercise.id,
  name: exercise.name.en,
  name_es: exercise.name.es,
  bodyPart: exercise.bodyPart,
  target: exercise.target,
  secondaryMuscles: exercise.secondaryMuscles,
  equipment: exercise.equipment,
  category: exercise.category,
  level: exercise.level,
  instructionSteps: exercise.steps,
});

/**
 * Pages count from 0: with 45 exercises and a size of 20, page 2 holds the last 5 and `totalPages`
 * is 3. A page beyond the end is empty, not an error.
 */
function pageOf(exercises: Exercise[], query: URLSearchParams) {
  const page = integerIn(query.get('page') ?? 0, 'page', 0, 10_000);
  const size = integerIn(query.get('size') ?? 20, 'size', 1, 100);
  return {
    content: exercises.slice(page * size, (page + 1) * size).map(rowOf),
    totalPages: Math.ceil(exercises.length / size),
    totalElements: exercises.length,
  };
}

export const listExercises: ApiHandler = ({ query }) => {
  let exercises = catalogue;
  for (const field of filterFields) {
    // The filters narrow one another. A value must match in full, apart from its case, so an
    // unknown one leaves an empty list.
    const wanted = optionalText(query.get(field), field, longestText).toLowerCase();
    if (wanted) exercises = exercises.filter((exercise) => exercise[field] === wanted);
  }
  return pageOf(exercises, query);
};

export const searchExercises: ApiHandler = ({ query }) => {
  const text = optionalText(query.get('q'), 'q', longestText);
  // Without a text the whole catalogue is listed, but a text of punctuation alone finds nothing.
  return pageOf(text ? searchCatalogue(text) : catalogue, query);
};

/**
 * Taken from the catalogue itself, so no filter is offered that would find nothing. A set keeps
 * the order in which values first occur.
 */
const valuesOf = (field: (typeof filterFields)[number]) => [
  ...new Set(catalogue.map((exercise) => exercise[field])),
];

export const readExerciseFilters: ApiHandler = () => ({
  categories: valuesOf('category'),
  bodyParts: valuesOf('bodyPart'),
  equipment: valuesOf('equipment'),
});

export const readExercise: ApiHandler = ({ parts }) => {
  const exercise = exercisesById.get(parts.id ?? '');
  if (!exercise) throw new Refusal(404, 'not_found', 'There is no such exercise');
  return rowOf(exercise);
};
