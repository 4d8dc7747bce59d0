import type { Pattern } from '../exercises/exercise.ts';
import type { Trainee } from './trainee.ts';

/** One exercise of a workout, from this pattern or any of these. */
export type Slot = Pattern | Pattern[];

export interface Template {
  /** The most important first: shorter workouts drop the end. */
  slots: Slot[];
  /** Added for weight loss. */
  finisher?: Pattern;
  /** Easy enough to sit between two hard days. */
  recovery?: true;
}

const lifting = (...slots: Slot[]): Template => ({ slots, finisher: 'conditioning' });
const recovery = (...slots: Slot[]): Template => ({ slots, recovery: true });

const heavyHinge: Slot = ['deadlift', 'hinge'];

const fullA = lifting(
  'squat',
  'horizontal-push',
  'horizontal-pull',
  'hinge',
  'trunk-stability',
  'lateral-raise',
  'curl',
);
const fullB: Template = {
  slots: [
    heavyHinge,
    'vertical-push',
    'vertical-pull',
    'lunge',
    'trunk-flexion',
    'triceps-extension',
    'calf-raise',
  ],
  // It works arms and legs alike, so it only fits where a day off follows.
  finisher: 'loaded-conditioning',
};
const fullC = lifting(
  'squat',
  'incline-push',
  'horizontal-pull',
  'bridge',
  'trunk-rotation',
  'leg-curl',
  'reverse-fly',
);
const upperA = lifting(
  'horizontal-push',
  'horizontal-pull',
  'vertical-push',
  'vertical-pull',
  'triceps-extension',
  'curl',
  'reverse-fly',
);
const upperB = lifting(
  'vertical-pull',
  'incline-push',
  'horizontal-pull',
  'lateral-raise',
  'curl',
  'triceps-extension',
  'chest-fly',
);
const lowerA = lifting(
  'squat',
  'hinge',
  'leg-curl',
  'calf-raise',
  'trunk-stability',
  'lunge',
  'hip-abduction',
);
const lowerB = lifting(
  heavyHinge,
  'lunge',
  'bridge',
  'leg-extension',
  'trunk-flexion',
  'calf-raise',
  'leg-curl',
);
const pushA = lifting(
  'horizontal-push',
  'vertical-push',
  'incline-push',
  'lateral-raise',
  'triceps-extension',
  'chest-fly',
);
const pushB = lifting(
  'vertical-push',
  'incline-push',
  'chest-fly',
  'lateral-raise',
  'triceps-extension',
  'triceps-extension',
);
const pullA = lifting(
  'vertical-pull',
  'horizontal-pull',
  'horizontal-pull',
  'reverse-fly',
  'curl',
  'curl',
);
const pullB = lifting(
  'horizontal-pull',
  'vertical-pull',
  'pullover',
  'reverse-fly',
  'curl',
  'shrug',
);
const easy = recovery('conditioning', 'conditioning', 'trunk-stability', 'mobility', 'mobility');
const mobility = recovery('mobility', 'mobility', 'mobility', 'mobility', 'mobility');
const off = null;

/**
 * The week from Monday on. No muscle works hard two days running, and only those with experience
 * who want muscle lift on more than four days.
 */
export function splitOf({ goal, level, days }: Trainee): (Template | null)[] {
  const isBeginner = level === 'beginner';
  if (days === 1) return [off, off, fullA, off, off, off, off];
  if (days === 2) return [fullA, off, off, fullB, off, off, off];
  // A beginner gains more from practising a workout again than from a third one.
  if (days === 3) return [fullA, off, fullB, off, isBeginner ? fullA : fullC, off, off];

  const from = (least: number, template: Template) => (days >= least ? template : off);
  if (days === 4 || isBeginner || goal !== 'muscle_gain') {
    return [upperA, lowerA, from(5, easy), upperB, lowerB, from(6, easy), from(7, mobility)];
  }
  if (days === 5) return [upperA, lowerA, off, pushA, pullA, lowerB, off];
  return [pushA, pullA, lowerA, pushB, pullB, lowerB, from(7, mobility)];
}
