import type { Row } from '@/core/data/database.types';
import { DAY_MS, type DayKey, daysBetween, parseDay } from '@/core/dates';
import { clamp } from '@/core/numbers';

export type CycleLog = Row<'app_menstrual_logs'>;
export type CyclePhase = 'menstrual' | 'follicular' | 'ovulation' | 'luteal';

type Settings = Partial<Row<'app_menstrual_settings'>> | null | undefined;
type FlowLog = Pick<CycleLog, 'date' | 'flow_level'>;

export const CYCLE_LENGTH = { usual: 28, min: 20, max: 45 };
export const PERIOD_LENGTH = { usual: 5, min: 2, max: 10 };

export const FLOW_LEVELS = ['spotting', 'light', 'medium', 'heavy'] as const;

export const MOODS = [
  { id: 'normal', label: 'moodNormal', icon: 'sentiment_neutral', color: 'text-blue-500' },
  { id: 'happy', label: 'moodHappy', icon: 'sentiment_satisfied', color: 'text-green-500' },
  { id: 'anxious', label: 'moodAnxious', icon: 'sentiment_dissatisfied', color: 'text-amber-500' },
  {
    id: 'irritable',
    label: 'moodIrritable',
    icon: 'sentiment_very_dissatisfied',
    color: 'text-rose-500',
  },
  { id: 'sensitive', label: 'moodSensitive', icon: 'favorite', color: 'text-purple-500' },
  { id: 'tired', label: 'moodTired', icon: 'battery_low', color: 'text-indigo-500' },
] as const;

export const SYMPTOMS = [
  { id: 'cramps', label: 'cramps', icon: 'sentiment_dissatisfied' },
  { id: 'headache', label: 'headache', icon: 'sick' },
  { id: 'bloating', label: 'bloating', icon: 'compress' },
  { id: 'fatigue', label: 'fatigue', icon: 'battery_low' },
  { id: 'acne', label: 'acne', icon: 'face' },
  { id: 'breast_tenderness', label: 'breastTenderness', icon: 'favorite_border' },
  { id: 'backache', label: 'backache', icon: 'accessibility_new' },
  { id: 'mood_swings', label: 'moodSwings', icon: 'mood_bad' },
] as const;

export const symptomOf = (id: string) => SYMPTOMS.find((symptom) => symptom.id === id);

/** What the form shows of a log, or of a day without one. */
export const cycleLogFields = (log: Partial<CycleLog> | null | undefined) => ({
  flow_level: log?.flow_level ?? 'medium',
  mood: log?.mood ?? null,
  energy_level: log?.energy_level ?? 3,
  symptoms: log?.symptoms ?? [],
  notes: log?.notes ?? '',
});

/** Spotting is none. */
export const hasRealFlow = ({ flow_level: flow }: Partial<FlowLog>) =>
  flow === 'light' || flow === 'medium' || flow === 'heavy';

/** A typed length as it is stored. */
export const storedLength = (typed: string, { usual, min, max }: typeof CYCLE_LENGTH) =>
  clamp(Math.round(Number(typed)) || usual, min, max);

const daysApart = (from: DayKey, to: DayKey) => (Date.parse(to) - Date.parse(from)) / DAY_MS;

/**
 * The first day of the latest period until today. Flow within the usual length of a period belongs to that
 * period, whichever days between have no log. After that length, flow still belongs to the period if at most
 * one day without flow lies before it. The stored date starts a period, whatever was logged before it.
 */
function cycleStart(
  settings: Settings,
  logs: readonly FlowLog[],
  today: DayKey,
): DayKey | undefined {
  const periodLength = settings?.avg_period_length || PERIOD_LENGTH.usual;
  const stored = settings?.last_period_date ?? '';
  const days = logs
    .filter((log) => hasRealFlow(log) && log.date > stored && log.date <= today)
    .map(({ date }) => date)
    .sort();
  let [start, latest] = [stored, stored];
  for (const day of days) {
    const isSamePeriod = daysApart(start, day) < periodLength || daysApart(latest, day) <= 2;
    if (!isSamePeriod) start = day;
    latest = day;
  }
  return start || undefined;
}

/**
 * The start to store after a log was saved. A date that only followed the `earlier` logs goes on following
 * them, also back to a first day that is logged afterwards; a typed one stays until a later period.
 */
export function nextCycleStart(
  settings: Settings,
  earlier: readonly FlowLog[],
  logs: readonly FlowLog[],
  today: DayKey,
) {
  const untyped = { ...settings, last_period_date: null };
  const isTyped = settings?.last_period_date !== cycleStart(untyped, earlier, today);
  return cycleStart(isTyped ? settings : untyped, logs, today);
}

function phaseOf(day: number, cycleLength: number, periodLength: number): CyclePhase {
  const ovulation = Math.round(cycleLength - 14);
  if (day <= periodLength) return 'menstrual';
  if (Math.abs(day - ovulation) <= 2) return 'ovulation';
  return day > ovulation ? 'luteal' : 'follicular';
}

export function computeCyclePhase(settings: Settings, logs: readonly FlowLog[], today: DayKey) {
  const cycleLength = settings?.avg_cycle_length || CYCLE_LENGTH.usual;
  const periodLength = settings?.avg_period_length || PERIOD_LENGTH.usual;
  const [start, now] = [parseDay(cycleStart(settings, logs, today)), parseDay(today)];
  const elapsed = start && now ? Math.max(0, daysBetween(start, now)) : 0;
  const dayOfCycle = (elapsed % cycleLength) + 1;
  return {
    dayOfCycle,
    phase: phaseOf(dayOfCycle, cycleLength, periodLength),
    daysUntilNextPeriod: cycleLength - dayOfCycle + 1,
    progressPercent: (dayOfCycle / cycleLength) * 100,
    cycleLength,
    periodLength,
    /** False while nothing is known: the figures above are only defaults then. */
    hasLastPeriodDate: start !== undefined,
  };
}
