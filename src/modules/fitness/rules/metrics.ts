import { addDays, DAY_MS, type DayKey, startOfWeek, toDayKey } from '@/core/dates';
import { percentOf } from '@/core/numbers';
import type { ExerciseDifficulty } from './exercise';
import { readDecimal } from './numbers';

export type FitnessProfile = {
  /** Years, kilograms and centimetres, as typed. */
  age?: string;
  weight?: string | number;
  height?: string;
  goal?: 'muscle_gain' | 'weight_loss' | 'maintenance';
  level?: ExerciseDifficulty;
  availableDays?: number;
  /** A clock time, or `none`. */
  reminderTime?: string;
  gender?: 'male' | 'female';
};

export const trainingOf = ({ goal, level, availableDays }: FitnessProfile) => ({
  goal: goal || 'muscle_gain',
  level: level || 'beginner',
  availableDays: availableDays || 3,
});

/** In centimetres. Many people type theirs in metres. */
export function heightOf(profile: FitnessProfile) {
  const height = readDecimal(profile.height);
  return height < 3 ? Math.round(height * 100) : height;
}

/** With one decimal. */
export function bodyMassIndex(profile: FitnessProfile) {
  const [weight, height] = [readDecimal(profile.weight), heightOf(profile)];
  return weight && height ? (weight / (height / 100) ** 2).toFixed(1) : undefined;
}

export function bandOf(bmi: number) {
  if (bmi < 18.5) return 'bmiUnderweight';
  if (bmi < 25) return 'bmiNormal';
  return bmi < 30 ? 'bmiOverweight' : 'bmiObese';
}

/** Kilocalories a day, by the Mifflin-St Jeor equation. */
export function basalRate(profile: FitnessProfile) {
  const [weight, age] = [profile.weight, profile.age].map(readDecimal);
  const height = heightOf(profile);
  if (!weight || !height || !age) return undefined;
  return Math.round(
    10 * weight + 6.25 * height - 5 * age + (profile.gender === 'female' ? -161 : 5),
  );
}

type Statuses = Record<DayKey, string>;

const isDone = (status: string | undefined) => status === 'done' || status === 'completed';

/** Over the whole month of `today`, the days still to come included. */
export function consistencyOf(statuses: Statuses, today: DayKey) {
  const total = new Date(Number(today.slice(0, 4)), Number(today.slice(5, 7)), 0).getDate();
  const month = today.slice(0, 8);
  const active = Object.keys(statuses).filter(
    (date) => date.startsWith(month) && isDone(statuses[date]),
  ).length;
  return { active, total, percent: percentOf(active, total) };
}

/** Monday to Sunday around `date`; `height` is in per cent of the bar area. */
export const weeklyBarsOf = (statuses: Statuses, shares: Record<DayKey, number>, date: Date) =>
  Array.from({ length: 7 }, (_, index) => {
    const day = addDays(startOfWeek(date), index);
    const key = toDayKey(day);
    const completed = isDone(statuses[key]);
    const progress = Math.min(1, shares[key] ?? Number(completed));
    const height = progress > 0 ? Math.max(20, Math.round(progress * 85)) : 15;
    return { key, weekday: day.getDay(), completed, progress, height };
  });

/** No history of weights is kept: these only sketch the direction of the goal. `lift` is in per cent. */
export function weightSketch(weight: number, goal: FitnessProfile['goal']) {
  const values = [1.2, 0.8, 0.5, 0.3, 0.1, 0].map(
    (gap) => weight + (goal === 'weight_loss' ? gap : -gap),
  );
  const low = Math.min(...values) - 0.5;
  const high = Math.max(...values) + 0.5;
  return values.map((value) => ({ value, lift: ((value - low) / (high - low)) * 70 }));
}

export const isWeightDue = (lastLog: number, intervalDays: number, now: number) =>
  intervalDays > 0 && now - lastLog >= intervalDays * DAY_MS;
