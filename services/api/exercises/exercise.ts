export const levels = ['beginner', 'intermediate', 'advanced'] as const;
export type Level = (typeof levels)[number];

// The app translates body parts, muscles, equipment and categories by these English terms, so a new
// term needs an entry in its tables too.
type BodyPart =
  | 'chest'
  | 'back'
  | 'shoulders'
  | 'biceps'
  | 'triceps'
  | 'forearms'
  | 'upper legs'
  | 'glutes'
  | 'lower legs'
  | 'waist'
  | 'full body'
  | 'cardio';

type Target =
  | 'abductors'
  | 'abs'
  | 'adductors'
  | 'biceps'
  | 'calves'
  | 'cardiovascular system'
  | 'delts'
  | 'forearms'
  | 'glutes'
  | 'hamstrings'
  | 'lats'
  | 'levator scapulae'
  | 'pectorals'
  | 'quads'
  | 'serratus anterior'
  | 'spine'
  | 'traps'
  | 'triceps'
  | 'upper back';

type Muscle =
  | 'abdominals'
  | 'ankle stabilizers'
  | 'biceps'
  | 'brachialis'
  | 'calves'
  | 'chest'
  | 'core'
  | 'forearms'
  | 'glutes'
  | 'groin'
  | 'hamstrings'
  | 'hands'
  | 'hip flexors'
  | 'inner thighs'
  | 'latissimus dorsi'
  | 'lower abs'
  | 'lower back'
  | 'obliques'
  | 'quadriceps'
  | 'rear deltoids'
  | 'rhomboids'
  | 'rotator cuff'
  | 'shoulders'
  | 'soleus'
  | 'sternocleidomastoid'
  | 'trapezius'
  | 'triceps'
  | 'upper back'
  | 'upper chest'
  | 'wrist extensors'
  | 'wrist flexors';

type Equipment =
  | 'assisted'
  | 'barbell'
  | 'body weight'
  | 'cable'
  | 'dumbbell'
  | 'elliptical'
  | 'ez barbell'
  | 'kettlebell'
  | 'machine'
  | 'medicine ball'
  | 'resistance band'
  | 'roller'
  | 'rope'
  | 'smith machine'
  | 'stability ball'
  | 'stationary bike'
  | 'trap bar'
  | 'treadmill'
  | 'weighted';

type Category = 'strength' | 'plyometrics' | 'olympic weightlifting' | 'cardio' | 'stretching';

/** Exercises of one pattern can stand in for each other in a workout. */
export type Pattern =
  | 'horizontal-push'
  | 'incline-push'
  | 'chest-fly'
  | 'shoulder-control'
  | 'loaded-conditioning'
  | 'vertical-pull'
  | 'pullover'
  | 'horizontal-pull'
  | 'shrug'
  | 'back-extension'
  | 'deadlift'
  | 'vertical-push'
  | 'lateral-raise'
  | 'front-raise'
  | 'reverse-fly'
  | 'curl'
  | 'triceps-extension'
  | 'grip'
  | 'squat'
  | 'lunge'
  | 'leg-extension'
  | 'hinge'
  | 'leg-curl'
  | 'hip-adduction'
  | 'bridge'
  | 'kickback'
  | 'hip-abduction'
  | 'calf-raise'
  | 'jump'
  | 'trunk-flexion'
  | 'trunk-rotation'
  | 'trunk-stability'
  | 'power'
  | 'carry'
  | 'conditioning'
  | 'endurance'
  | 'mobility'
  | 'stretch';

export interface Exercise {
  /** Stored in people's routines and logs: it stays as it is even if the name changes. */
  id: string;
  name: { en: string; es: string };
  bodyPart: BodyPart;
  target: Target;
  secondaryMuscles: Muscle[];
  equipment: Equipment;
  category: Category;
  /** The least experience it takes to do safely. */
  level: Level;
  pattern: Pattern;
  /**
   * Who gets it in a generated workout: a staple everyone from its level up, a starter beginners
   * only. Never set on holds, carries or runs, because a routine can only count repetitions.
   */
  use?: 'staple' | 'starter';
  highImpact?: true;
  steps: { en: string[]; es: string[] };
}
