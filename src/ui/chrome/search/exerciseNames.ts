import { api } from '@/core/data/rest';
import type { Language } from '@/core/texts';
import type { SearchRow } from './sources';

interface CatalogExercise {
  id: string;
  name: string;
  name_es: string;
}

const TIMEOUT_MS = 4000;

/** Routines hold the catalogue's English names, and people look for the Spanish ones too. */
export async function findExercises(text: string): Promise<CatalogExercise[]> {
  try {
    const params = { q: text, size: 50 };
    const { data } = await api.get<{ content: CatalogExercise[] }>('/exercises/search', {
      params,
      timeout: TIMEOUT_MS,
    });
    return data.content;
  } catch (error) {
    console.warn('Exercise names not searched:', error);
    return [];
  }
}

/** Shows the exercises that were looked for, in the reader's language. */
export function withExerciseNames(
  row: SearchRow,
  found: readonly CatalogExercise[],
  language: Language,
): SearchRow {
  const names = found
    .filter(({ id }) => row.exercises?.some(({ exercise_id }) => exercise_id === id))
    .map((exercise) => (language === 'es' ? exercise.name_es : exercise.name));
  return names.length > 0 ? { ...row, name: names.join(', ') } : row;
}
