/*
 * Turns a template into a finished workout. The slots are cut to the trainee's goal and level, an
 * exercise is chosen for each slot, and a dose is joined to each choice. Choosing goes slot by
 * slot without turning back, steered by the caller's cost function: generateWeeks uses it to make
 * repeated exercises dearer. Nothing is kept here between calls.
 */
import { catalogue } from '../exercises/catalogue.ts';
import { type Exercise, type Level, levels } from '../exercises/exercise.ts';
import { type Dose, doseOf, kindOf, kinds, recoveryDose } from './doses.ts';
import type { Slot, Template } from './splits.ts';
import type { Trainee } from './trainee.ts';

export interface Entry extends Dose {
  exerciseId: string;
  name: string;
  name_es: string;
}

/** Of the exercises that fit a slot, the cheapest is taken. */
export type Cost = (exercise: Exercise) => number;

const liftsByLevel: Record<Level, number> = { beginner: 5, intermediate: 6, advanced: 7 };

/** Less than the cost of 1 for an earlier use, so that variety matters more. */
const basicOpenerCost = 0.6;
/** For a second exercise of one pattern: no two barbell rows, no mobility day for the hips alone. */
const likenessCost = 20;

/**
 * Slots are cut from the end, so those listed first survive. A beginner gets up to 5 whatever the
 * goal. An advanced trainee gets up to 7 for muscle gain and 6 otherwise, and for weight loss the
 * finisher comes on top.
 */
function slotsOf({ slots, finisher }: Template, { goal, level }: Trainee): Slot[] {
  const count = liftsByLevel[level];
  if (goal === 'muscle_gain') return slots.slice(0, count);
  const lifts = slots.slice(0, Math.max(count - 1, liftsByLevel.beginner));
  return goal === 'weight_loss' && finisher ? [...lifts, finisher] : lifts;
}

function suits(exercise: Exercise, { level, avoidsImpact }: Trainee): boolean {
  if (!exercise.use || (avoidsImpact && exercise.highImpact)) return false;
  if (exercise.use === 'starter') return level === 'beginner';
  return levels.indexOf(exercise.level) <= levels.indexOf(level);
}

function choose(slots: Slot[], trainee: Trainee, cost: Cost): Exercise[] {
  const suitable = catalogue.filter((exercise) => suits(exercise, trainee));
  const chosen: Exercise[] = [];

  // A candidate that shares pattern, body part and equipment with one chosen exercise has a
  // likeness of 2 and pays 40; one that shares the pattern alone pays nothing extra.
  function costHere(exercise: Exercise): number {
    const isBasicOpener = !chosen.length && exercise.level === 'beginner';
    const likeness = chosen
      .filter(({ pattern }) => pattern === exercise.pattern)
      .flatMap(({ bodyPart, equipment }) => [
        bodyPart === exercise.bodyPart,
        equipment === exercise.equipment,
      ])
      .filter(Boolean).length;
    return cost(exercise) + (isBasicOpener ? basicOpenerCost : 0) + likeness * likenessCost;
  }

  for (const slot of slots) {
    const patterns = [slot].flat();
    // Costs are worked out once, before sorting: they may have a random part, and a comparator
    // that drew anew would contradict itself.
    const [cheapest] = suitable
      .filter((exercise) => patterns.includes(exercise.pattern) && !chosen.includes(exercise))
      .map((exercise) => ({ exercise, cost: costHere(exercise) }))
      .sort((a, b) => a.cost - b.cost);
    if (!cheapest) throw new Error(`The catalogue has nothing left for ${patterns.join(' or ')}`);
    chosen.push(cheapest.exercise);
  }
  return chosen;
}

const entryOf = ({ id, name }: Exercise, dose: Dose): Entry => ({
  exerciseId: id,
  name: name.en,
  name_es: name.es,
  ...dose,
});

export function composeWorkout(template: Template, trainee: Trainee, cost: Cost): Entry[] {
  if (template.recovery) {
    return choose(template.slots, { ...trainee, level: 'beginner', avoidsImpact: true }, cost).map(
      (exercise) => entryOf(exercise, recoveryDose(exercise)),
    );
  }
  // The sort is stable, so exercises of one kind keep their slot order. The first two places are
  // counted after it.
  return choose(slotsOf(template, trainee), trainee, cost)
    .sort((a, b) => kinds.indexOf(kindOf(a)) - kinds.indexOf(kindOf(b)))
    .map((exercise, place) => entryOf(exercise, doseOf(exercise, trainee, place < 2)));
}
