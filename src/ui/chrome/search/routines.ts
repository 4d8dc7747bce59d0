/*
 * Finds the user's training days by the exercises in them. The user's routines and the catalogue's
 * matches for the text are fetched side by side and then joined here, by exercise id or, failing
 * that, by the name stored in the routine.
 */
import { getCurrentUserId } from '@/core/auth/session';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import { api } from '@/core/data/rest';
import { foldText } from '@/core/formats';
import { storedLanguage } from '@/core/texts';
import type { SearchRow } from './sources';

interface Exercise {
  id: string;
  name: string;
  name_es: string;
}

const TIMEOUT_MS = 4000;

/** Of the catalogue, which knows plurals and both languages. Routines hold the English names. */
async function findExercises(q: string): Promise<Exercise[]> {
  try {
    const options = { params: { q, size: 100 }, timeout: TIMEOUT_MS };
    return (await api.get<{ content: Exercise[] }>('/exercises/search', options)).data.content;
  } catch (error) {
    console.warn('Exercise catalogue not searched:', error);
    // With an empty list the search still works on the names stored in the routines.
    return [];
  }
}

/** The training days with such an exercise, titled with what was found in them. */
export async function searchRoutines(text: string, signal: AbortSignal): Promise<SearchRow[]> {
  // A failed read of the routines rejects the whole search, while a failed catalogue has already
  // become an empty list.
  const [days, found] = await Promise.all([
    must(
      db
        .from('fitness_routines')
        .select('id, day_of_week, exercises')
        .eq('user_id', getCurrentUserId())
        .order('day_of_week')
        .abortSignal(signal),
    ),
    findExercises(text),
  ]);
  const language = storedLanguage();
  return days.flatMap(({ id, day_of_week, exercises }) => {
    // A returned name is kept and an empty array drops the entry, so what remains are the
    // exercises that matched.
    const names = (exercises as { exercise_id: string | null; name: string }[]).flatMap((entry) => {
      const exercise = found.find((one) => one.id === entry.exercise_id);
      if (exercise) return language === 'es' ? exercise.name_es : exercise.name;
      // Both sides are folded, so that they are compared in the same form.
      return foldText(entry.name).includes(foldText(text)) ? entry.name : [];
    });
    // Two matches in a day make one row titled "Squat, Lunge"; a day without a match makes none.
    return id && names.length > 0 ? [{ id, day_of_week, name: names.join(', ') }] : [];
  });
}
