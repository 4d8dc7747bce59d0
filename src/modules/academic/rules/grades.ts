import { clamp } from '@/core/numbers';
import { fixed, percentage, readNumber, sum, tidy } from './numbers';

export const GRADING_SCALES = ['0.0 - 5.0', '0.0 - 10.0', '0 - 100'] as const;
const DEFAULT_SCALE = GRADING_SCALES[0];

export const DEFAULT_CUT_NUMBERS = [1, 2, 3, 4, 5];
export const DEFAULT_CUT_WEIGHT = 20;

export interface Scale {
  name: string;
  max: number;
  passMark: number;
}

export function readScale(stored: string | null | undefined): Scale {
  const name = stored || DEFAULT_SCALE;
  const max = Number.parseFloat(name.split('-')[1] ?? '') || 5;
  return { name, max, passMark: tidy(max * 0.6) };
}

/** A grade on another scale, as the database converts it. */
export function convertGrade(grade: number, from: string, to: string) {
  const [{ max: before }, { max }] = [readScale(from), readScale(to)];
  return before === max ? grade : Number(fixed(clamp((grade * max) / before, 0, max), 1));
}

/** A grade cut: its weight is a percentage of the subject's final grade. */
interface Cut {
  weight: number | null;
  /** Null until somebody grades the cut. A 0 is a grade. */
  average: number | null;
}

interface Credited {
  id: string;
  credits: number | null;
}

export const creditsOf = (credits: number | string | null | undefined) =>
  Number.parseInt(String(credits), 10) || 3;

/** Grades are judged as they are shown: 2.955 reads 3.0 and passes. */
export const reaches = (grade: number, mark: number) =>
  Number(fixed(grade, 1)) >= Number(fixed(mark, 1));

export const isOnScale = (grade: number, max: number) => grade >= 0 && grade <= max;

export const cutsOf = <Row extends { subject_id: string | null }>(
  subjectId: string,
  grades: readonly Row[],
) => grades.filter((grade) => grade.subject_id === subjectId);

export const totalWeight = (cuts: readonly Pick<Cut, 'weight'>[]) => sum(cuts, (cut) => cut.weight);

/** The mean by weight, or null where nothing has any. */
export function weightedAverage(graded: readonly Cut[]) {
  const weight = totalWeight(graded);
  return weight === 0 ? null : tidy(pointsOf(graded) / weight);
}

const pointsOf = (graded: readonly Cut[]) =>
  sum(graded, (cut) => (cut.average ?? 0) * (cut.weight ?? 0));

/**
 * Where a subject stands, for every screen that shows it. A cut without a grade counts only as a part of
 * the 100 % that make up the final grade (more, if the weights of all cuts add up to more).
 */
export function standingOf<Row extends Cut>(cuts: readonly Row[]) {
  const graded = cuts.filter((cut): cut is Row & { average: number } => cut.average !== null);
  const whole = Math.max(100, totalWeight(cuts));
  const evaluated = tidy((totalWeight(graded) * 100) / whole);
  return {
    graded,
    average: weightedAverage(graded),
    /** What the grades add to the final one. */
    accumulated: tidy(pointsOf(graded) / whole),
    /** Percentages of the final grade. */
    evaluated,
    remaining: Math.max(0, tidy(100 - evaluated)),
  };
}

export const gpaEquivalent = (average: number | null, max: number) =>
  fixed(Math.min(4, ((average ?? 0) / max) * 4), 2);

type SubjectCut = Cut & { subject_id: string | null };

/** Weighted by credits; subjects without any graded cut don't count. */
export function semesterGpa(
  subjects: readonly Credited[],
  grades: readonly SubjectCut[],
  max: number,
) {
  const averages = subjects
    .map((subject) => ({
      weight: creditsOf(subject.credits),
      average: standingOf(cutsOf(subject.id, grades)).average,
    }))
    .filter(({ average }) => average !== null);
  return gpaEquivalent(weightedAverage(averages), max);
}

/**
 * The credits of the subjects that are passed. Cuts that are still to be graded count as 0 here: one good
 * grade at the start earns no credits yet. Where no cut has a percentage, all count the same.
 * `private.keep_passed_credits` in the database does the same sum.
 */
export const passedCredits = (
  subjects: readonly Credited[],
  grades: readonly SubjectCut[],
  passMark: number,
) =>
  sum(subjects, (subject) => {
    const cuts = cutsOf(subject.id, grades);
    const average =
      weightedAverage(cuts) ?? weightedAverage(cuts.map((cut) => ({ ...cut, weight: 1 })));
    return average !== null && reaches(average, passMark) ? creditsOf(subject.credits) : 0;
  });

/** The average that the weight still to be graded needs for a final grade of `target`. */
const neededFor = (target: number, { accumulated, remaining }: ReturnType<typeof standingOf>) =>
  remaining > 0 ? tidy(((target - accumulated) * 100) / remaining) : 0;

const isWithinReach = (
  target: number,
  max: number,
  { accumulated, remaining }: ReturnType<typeof standingOf>,
) => reaches(accumulated + (max * remaining) / 100, target);

export function computeNeededGrade(cuts: readonly Cut[], { passMark, max }: Scale) {
  const standing = standingOf(cuts);
  const { average, evaluated, remaining } = standing;
  const needed = neededFor(passMark, standing);
  return {
    currentAvg: average === null ? null : fixed(average, 1),
    evaluatedWeight: percentage(evaluated),
    remainingWeight: percentage(remaining),
    neededGrade: remaining > 0 ? fixed(clamp(needed, 0, max), 1) : null,
    isOutOfReach: remaining > 0 && !isWithinReach(passMark, max, standing),
    isPassing: average === null || reaches(average, passMark),
  };
}

export function simulateTarget(cuts: readonly Cut[], target: number, max: number) {
  const standing = standingOf(cuts);
  const { accumulated, evaluated, remaining } = standing;
  const isReachable = isWithinReach(target, max, standing);
  const needed = Math.max(0, neededFor(target, standing));
  const outcome = (() => {
    if (reaches(accumulated, target)) return 'passed';
    if (remaining === 0) return 'completed';
    return isReachable ? 'needed' : 'unachievable';
  })();
  return {
    accumulated,
    evaluated: percentage(evaluated),
    remaining: percentage(remaining),
    needed: isReachable ? Math.min(needed, max) : needed,
    outcome,
  } as const;
}

/** A cut or an item as it is typed. */
export interface GradeLine {
  id: string;
  title: string;
  weight: string;
  grade: string;
}

export const typedWeight = (lines: readonly Pick<GradeLine, 'weight'>[]) =>
  percentage(sum(lines, (line) => readNumber(line.weight)));

export const isBadWeight = (weight: string) => weight.trim() !== '' && !(readNumber(weight) >= 0);

/** The lines that have a name, a weight and a grade. */
export const validItems = (lines: readonly GradeLine[]) =>
  lines
    .filter((line) => line.title.trim() && readNumber(line.weight) > 0 && line.grade.trim())
    .map((line) => ({
      name: line.title.trim(),
      weight: readNumber(line.weight),
      score: readNumber(line.grade),
    }));

/** Why the lines can't replace a subject's cuts, if they can't. */
export function faultOfCuts(
  lines: readonly GradeLine[],
  max: number,
  isNew: (line: GradeLine) => boolean,
) {
  if (lines.some((line) => isBadWeight(line.weight))) return 'weight';
  if (lines.some(({ grade }) => grade.trim() && !isOnScale(readNumber(grade), max))) return 'range';
  const isHalfFilled = (line: GradeLine) => !isEmptyLine(line) && !isCut(line);
  return lines.some((line) => isNew(line) && isHalfFilled(line)) ? 'incomplete' : undefined;
}

/** Whether it can be stored as a new cut, which may wait for its grade. */
export const isCut = ({ title, weight }: GradeLine) => Boolean(title.trim() && weight.trim());

export const isEmptyLine = ({ title, weight, grade }: GradeLine) =>
  !`${title}${weight}${grade}`.trim();
