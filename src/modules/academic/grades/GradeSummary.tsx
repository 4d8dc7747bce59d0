/*
 * Shows where a subject stands: its current average, how much weight has been evaluated, and a bar
 * for each graded cut. The figures are derived from the cuts on each render through standingOf,
 * and the grading scale supplies the pass mark and maximum. The card also opens the target
 * calculator and holds the text typed into it.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Pill } from '@/ui/Pill';
import { PillButton } from '@/ui/PillButton';
import { ProgressBar } from '@/ui/Progress';
import { useSheet } from '@/ui/useSheet';
import type { Grade } from '../data/grades';
import { useGradingScale } from '../data/preferences';
import { gpaEquivalent, reaches, standingOf, totalWeight } from '../rules/grades';
import { fixed, percentage } from '../rules/numbers';
import { Note } from '../shared/Section';
import { GradeTargetCalculatorModal } from './GradeTargetCalculatorModal';

/**
 * Null means not graded yet and gets a neutral color, so it must be tested before the comparison
 * with the pass mark; a grade of 0 is still compared.
 */
export function gradeColor(grade: number | null, passMark: number) {
  if (grade === null) return 'text-on-surface-variant';
  return reaches(grade, passMark) ? 'text-primary' : 'text-error';
}

export function GradeSummary({ subjectName, cuts }: { subjectName: string; cuts: Grade[] }) {
  const { t } = useTranslation();
  const { max, passMark } = useGradingScale();
  const [isSimulating, simulate, stopSimulating] = useSheet();
  // Kept here rather than in the calculator, which is unmounted on closing, so a typed target is
  // still there when it is opened again. The pass mark only seeds the first render; a later change
  // of scale does not rewrite the text.
  const [target, setTarget] = useState(fixed(passMark, 1));
  // The average can be null even with graded cuts, when there is no weight to average by. The card
  // therefore picks its message by graded.length: no weight yet, or no grades yet.
  const { graded, average, evaluated, remaining } = standingOf(cuts);
  // Counts the weight of graded and ungraded cuts alike, so three cuts of 40 give 120 and bring up
  // the note about exceeding 100.
  const total = percentage(totalWeight(cuts));

  // The bars are scaled to the graded weight, not to 100: with graded cuts of 30 and 20 they fill
  // 60% and 40%. Sorting uses toSorted, which returns a copy and leaves the graded array in its
  // order; a missing weight sorts as 0.
  return (
    <div className="control-card flex flex-col gap-4 p-4 tabular-nums">
      <div className="flex flex-wrap items-center justify-between gap-3">
        {average === null ? (
          <div>
            <p className="text-2xl font-bold">{t('academicPage.subject.notEvaluated')}</p>
            <p className="text-sm text-on-surface-variant">
              {t(`academicPage.subject.${graded.length > 0 ? 'noWeightYet' : 'noGradesYet'}`)}
            </p>
          </div>
        ) : (
          <div className="flex flex-wrap items-center gap-x-3">
            <p className="text-5xl font-bold">{fixed(average, 1)}</p>
            <div>
              <p className="text-sm text-on-surface-variant">{t('academic.currentAverage')}</p>
              <Pill>GPA {gpaEquivalent(average, max)}</Pill>
            </div>
          </div>
        )}
        <PillButton icon="calculate" onClick={() => simulate(true)}>
          {t('academicPage.grades.simulate')}
        </PillButton>
      </div>
      <div>
        <p className="mb-1.5 flex justify-between gap-3 text-sm text-on-surface-variant">
          <span>{`${t('academic.evaluated')}: ${percentage(evaluated)}%`}</span>
          <span>{`${t('academic.missing')}: ${percentage(remaining)}%`}</span>
        </p>
        <ProgressBar value={evaluated} />
      </div>
      <ul className="flex flex-col gap-1.5 text-sm empty:hidden">
        {graded
          .toSorted((one, other) => (other.weight ?? 0) - (one.weight ?? 0))
          .map((cut) => (
            <li
              key={cut.id}
              className="grid grid-cols-[min(6rem,40%)_1fr_2.5rem] items-center gap-3"
            >
              <span className="truncate text-on-surface-variant">{cut.title}</span>
              <ProgressBar
                value={cut.weight ?? 0}
                max={totalWeight(graded)}
                height={6}
                className={gradeColor(cut.average, passMark)}
              />
              <span className="text-right font-semibold">{fixed(cut.average, 1)}</span>
            </li>
          ))}
      </ul>
      {total > 100 && <Note>{t('academicPage.subject.cutsExceed', { total })}</Note>}
      {isSimulating && (
        <GradeTargetCalculatorModal
          subjectName={subjectName}
          cuts={cuts}
          typedTarget={target}
          onTarget={setTarget}
          onClose={stopSimulating}
        />
      )}
    </div>
  );
}
