import type { Level } from '../exercises/exercise.ts';

export const goals = ['muscle_gain', 'weight_loss', 'maintenance'] as const;
export type Goal = (typeof goals)[number];

export interface Trainee {
  goal: Goal;
  level: Level;
  /** Training days in a week, 1 to 7. */
  days: number;
  avoidsImpact: boolean;
}

/**
 * Jumps are left out from a body mass index of 30. The profile takes any number, so a height that
 * can't be one in centimetres says nothing.
 */
export function shouldAvoidImpact(weightKg?: number, heightCm?: number): boolean {
  if (!weightKg || !heightCm || heightCm < 100) return false;
  return weightKg / (heightCm / 100) ** 2 >= 30;
}
