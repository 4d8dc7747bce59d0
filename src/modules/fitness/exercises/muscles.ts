import type { Muscle } from 'react-body-highlighter';
import type { Exercise } from '../rules/exercise';
import { secondaryMusclesOf } from '../rules/naming';

/** The catalogue's targets and secondary muscles by the muscle of the drawing that shows them. */
const MUSCLES: Partial<Record<Muscle, string[]>> = {
  chest: ['pectorals', 'chest', 'upper chest'],
  abs: ['abs', 'abdominals', 'core', 'lower abs'],
  obliques: ['obliques', 'core', 'serratus anterior'],
  biceps: ['biceps', 'brachialis'],
  triceps: ['triceps'],
  forearm: ['forearms', 'hands', 'wrist extensors', 'wrist flexors'],
  neck: ['levator scapulae', 'sternocleidomastoid'],
  'front-deltoids': ['delts', 'shoulders', 'deltoids'],
  'back-deltoids': ['delts', 'rear deltoids', 'deltoids', 'rotator cuff'],
  trapezius: ['traps', 'trapezius', 'levator scapulae', 'rhomboids'],
  'upper-back': ['lats', 'latissimus dorsi', 'upper back'],
  'lower-back': ['spine', 'lower back'],
  gluteal: ['glutes', 'abductors'],
  // The drawing's names for the inner thighs, in front and behind.
  abductors: ['adductors', 'groin', 'inner thighs'],
  adductor: ['adductors', 'groin', 'inner thighs'],
  quadriceps: ['quads', 'quadriceps', 'hip flexors'],
  hamstring: ['hamstrings'],
  calves: ['calves'],
  'left-soleus': ['calves', 'soleus', 'ankle stabilizers'],
  'right-soleus': ['calves', 'soleus', 'ankle stabilizers'],
};

/** For each main muscle, the side that shows it best and the height of its middle. */
const FOCUS: Partial<Record<Muscle, [side: 'anterior' | 'posterior', y: number]>> = {
  chest: ['anterior', 55],
  abs: ['anterior', 75],
  obliques: ['anterior', 70],
  biceps: ['anterior', 60],
  triceps: ['posterior', 62],
  forearm: ['anterior', 75],
  'front-deltoids': ['anterior', 50],
  trapezius: ['posterior', 50],
  'upper-back': ['posterior', 58],
  'lower-back': ['posterior', 82],
  gluteal: ['posterior', 112],
  abductors: ['anterior', 118],
  quadriceps: ['anterior', 122],
  hamstring: ['posterior', 142],
  calves: ['posterior', 172],
};

const drawnAs = (names: string[]) =>
  (Object.keys(MUSCLES) as Muscle[]).filter((muscle) =>
    names.some((name) => MUSCLES[muscle]?.includes(name.toLowerCase())),
  );

/** Nothing for an exercise whose muscles aren't known. */
export function workedMuscles(exercise: Exercise) {
  const main = drawnAs([exercise.target ?? '']);
  const helping = drawnAs(secondaryMusclesOf(exercise, 'en'));
  const focus = [...main, ...helping].map((muscle) => FOCUS[muscle]).find(Boolean);
  return focus && { main, helping, side: focus[0], y: focus[1] };
}

export type WorkedMuscles = NonNullable<ReturnType<typeof workedMuscles>>;
