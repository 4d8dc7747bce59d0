import type { Exercise } from '../rules/exercise';
import { secondaryMusclesOf } from '../rules/naming';
import type { Region } from './bodyShapes';

/** The catalogue's targets and secondary muscles by the region of the drawing that shows them. */
const MUSCLES: Partial<Record<Region, string[]>> = {
  chest: ['pectorals', 'chest', 'upper chest'],
  abs: ['abs', 'abdominals', 'core', 'lower abs'],
  obliques: ['obliques', 'core', 'serratus anterior'],
  biceps: ['biceps', 'brachialis'],
  triceps: ['triceps'],
  forearm: ['forearms', 'hands', 'wrist extensors', 'wrist flexors'],
  neck: ['levator scapulae', 'sternocleidomastoid'],
  frontDeltoids: ['delts', 'shoulders', 'deltoids'],
  backDeltoids: ['delts', 'rear deltoids', 'deltoids', 'rotator cuff'],
  trapezius: ['traps', 'trapezius', 'levator scapulae', 'rhomboids'],
  upperBack: ['lats', 'latissimus dorsi', 'upper back'],
  lowerBack: ['spine', 'lower back'],
  gluteal: ['glutes', 'abductors'],
  innerThighs: ['adductors', 'groin', 'inner thighs'],
  quadriceps: ['quads', 'quadriceps', 'hip flexors'],
  hamstring: ['hamstrings'],
  calves: ['calves'],
  soleus: ['calves', 'soleus', 'ankle stabilizers'],
};

/** For each main region, the side that shows it best and the height of its middle. */
const FOCUS: Partial<Record<Region, [side: 'front' | 'back', y: number]>> = {
  chest: ['front', 55],
  abs: ['front', 75],
  obliques: ['front', 70],
  biceps: ['front', 60],
  triceps: ['back', 62],
  forearm: ['front', 75],
  frontDeltoids: ['front', 50],
  trapezius: ['back', 50],
  upperBack: ['back', 58],
  lowerBack: ['back', 82],
  gluteal: ['back', 112],
  innerThighs: ['front', 118],
  quadriceps: ['front', 122],
  hamstring: ['back', 142],
  calves: ['back', 172],
};

const regionsOf = (muscles: string[]) =>
  (Object.keys(MUSCLES) as Region[]).filter((region) =>
    muscles.some((muscle) => MUSCLES[region]?.includes(muscle.toLowerCase())),
  );

/** Nothing for an exercise whose muscles aren't known. */
export function workedRegions(exercise: Exercise) {
  const main = regionsOf([exercise.target ?? '']);
  const helping = regionsOf(secondaryMusclesOf(exercise, 'en'));
  const focus = [...main, ...helping].map((region) => FOCUS[region]).find(Boolean);
  return focus && { main, helping, side: focus[0], y: focus[1] };
}

export type WorkedRegions = NonNullable<ReturnType<typeof workedRegions>>;
