import { clamp } from '@/core/numbers';
import { fixed, readNumber, sum, tidy } from './numbers';

export const GRADING_SCALES = ['0.0 - 5.0', '0.0 - 10.0', '0 - 100'] as const;
export const DEFAULT_SCALE = GRADING_SCALES[0];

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

/** A grade cut: its weight is a percentage of the subject's final grade. */
interface Cut {
  weight: number | null;
  average: number;
  /** Nobody has graded it yet; its `average` is 0 then. */
  isPending?: boolean;
  items?: readonly { weight: number | null; score: number | null }[];
}

interface Graded {
  id: string;
  credits: number | null;
}

export const creditsOf = (credits: number | string | null | undefined) =>
  Number.parseInt(String(credits), 10) || 3;

export const isOnScale = (grade: number, max: number) => grade >= 0 && grade <= max;

export const cutsOf = <Row extends { subject_id: string | null }>(
  subjectId: string,
  grades: readonly Row[],
) => grades.filter((grade) => grade.subject_id === subjectId);

export const totalWeight = (cuts: readonly Pick<Cut, 'weight'>[]) => sum(cuts, (cut) => cut.weight);

/** What makes up the final grade: 100 %, or the weight of all cuts where that is more. */
const wholeOf = (cuts: readonly Cut[]) => Math.max(100, totalWeight(cuts));

/** What the cuts add to the final grade so far. */
export const accumulatedPoints = (cuts: readonly Cut[], whole = wholeOf(cuts)) =>
  sum(cuts, (cut) => (cut.average * (cut.weight ?? 0)) / whole);

export function weightedAverage(cuts: readonly Cut[]) {
  const weight = totalWeight(cuts);
  return weight === 0 ? 0 : tidy(sum(cuts, (cut) => cut.average * (cut.weight ?? 0)) / weight);
}

export const gpaEquivalent = (average: number, max: number) =>
  fixed(Math.min(4, (average / max) * 4), 2);

type SubjectCut = Cut & { subject_id: string | null };

/** Weighted by credits; subjects without any weighted cut don't count. */
export function semesterGpa(
  subjects: readonly Graded[],
  grades: readonly SubjectCut[],
  max: number,
) {
  const counted = subjects.flatMap((subject) => {
    const cuts = cutsOf(subject.id, grades);
    return totalWeight(cuts) === 0
      ? []
      : [{ weight: creditsOf(subject.credits), average: weightedAverage(cuts) }];
  });
  return gpaEquivalent(weightedAverage(counted), max);
}

/** The credits of the subjects whose cuts pass on their plain mean. */
export const passedCredits = (
  subjects: readonly Graded[],
  grades: readonly SubjectCut[],
  passMark: number,
) =>
  sum(subjects, (subject) => {
    const cuts = cutsOf(subject.id, grades);
    const mean = tidy(sum(cuts, (cut) => cut.average) / cuts.length);
    return mean >= passMark ? creditsOf(subject.credits) : 0;
  });

/** A cut's scored items. None once its own grade or weight was changed, which leaves them outdated. */
function scoredItems({ weight, average, items = [] }: Cut): Cut[] {
  const scored = items.flatMap((item) =>
    item.score === null ? [] : [{ weight: item.weight, average: item.score }],
  );
  const agree =
    totalWeight(items) === weight && fixed(weightedAverage(scored), 1) === fixed(average, 1);
  return weight === null || agree ? scored : [];
}

export const isGraded = (cut: Cut) => !cut.isPending || scoredItems(cut).length > 0;

/** A graded cut without items counts as one item. */
export function computeNeededGrade(cuts: readonly Cut[], { passMark, max }: Scale) {
  const scored = cuts.filter(isGraded).flatMap((cut) => {
    const items = scoredItems(cut);
    return items.length > 0 ? items : [cut];
  });
  const whole = wholeOf(cuts);
  const evaluatedWeight = tidy((totalWeight(scored) * 100) / whole);
  const remainingWeight = Math.max(0, tidy(100 - evaluatedWeight));
  const average = evaluatedWeight > 0 ? weightedAverage(scored) : null;
  const needed = ((passMark - accumulatedPoints(scored, whole)) * 100) / remainingWeight;
  return {
    currentAvg: average === null ? null : fixed(average, 1),
    evaluatedWeight,
    remainingWeight,
    neededGrade: remainingWeight > 0 ? fixed(clamp(needed, 0, max), 1) : null,
    isOutOfReach: remainingWeight > 0 && tidy(needed) > max,
    isPassing: average === null || average >= passMark,
  };
}

/** The average that the weight still to be evaluated needs for a final grade of `target`. */
export function simulateTarget(cuts: readonly Cut[], target: number, max: number) {
  const accumulated = accumulatedPoints(cuts);
  const evaluated = tidy((totalWeight(cuts.filter(isGraded)) * 100) / wholeOf(cuts));
  const remaining = Math.max(0, tidy(100 - evaluated));
  const needed = remaining > 0 ? Math.max(0, tidy(((target - accumulated) * 100) / remaining)) : 0;
  const outcome = (() => {
    if (accumulated >= target) return 'passed';
    if (remaining === 0) return 'completed';
    return needed <= max ? 'needed' : 'unachievable';
  })();
  return { accumulated, evaluated, remaining, needed, outcome } as const;
}

/** A cut or an item as it is typed. */
export interface GradeLine {
  id: string;
  title: string;
  weight: string;
  grade: string;
}

export const typedWeight = (lines: readonly Pick<GradeLine, 'weight'>[]) =>
  sum(lines, (line) => readNumber(line.weight));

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
  if (Math.abs(tidy(typedWeight(lines) - 100)) > 0.01) return 'total';
  if (lines.some(({ grade }) => grade.trim() && !isOnScale(readNumber(grade), max))) return 'range';
  const isHalfFilled = (line: GradeLine) => filledFields(line) % 3 !== 0;
  return lines.some((line) => isNew(line) && isHalfFilled(line)) ? 'incomplete' : undefined;
}

export const filledFields = ({ title, weight, grade }: GradeLine) =>
  [title, weight, grade].filter((text) => text.trim()).length;
