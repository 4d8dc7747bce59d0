/*
 * Adds the credits approved in the past to those passed in the recorded subjects and shows the sum
 * against the career's total, as a percentage, a bar and a remainder. The stored credits and the
 * pass mark come from preferences, the subjects and grades from studies. The GPA and the subject
 * count arrive ready from the parent and are displayed as they are.
 */
import { useMemo } from 'react';
import { clamp } from '@/core/numbers';
import { useTranslation } from '@/core/texts';
import { IconTile } from '@/ui/IconTile';
import { Pill } from '@/ui/Pill';
import { ProgressBar } from '@/ui/Progress';
import { useCareerCredits, useGradingScale } from '../data/preferences';
import type { Studies } from '../data/studies';
import { passedCredits } from '../rules/grades';

interface CareerCardProps {
  studies: Studies;
  gpa: string;
  subjectCount: number;
}

export function CareerCard({ studies: { subjects, grades }, gpa, subjectCount }: CareerCardProps) {
  const { t } = useTranslation();
  const { total, approved } = useCareerCredits();
  const { passMark } = useGradingScale();
  // Counted over all subjects in studies, whereas subjectCount is whatever number the parent
  // passes. It is recomputed only when the subjects, the grades or the pass mark change.
  const passed = useMemo(
    () => passedCredits(subjects, grades, passMark),
    [subjects, grades, passMark],
  );
  const earned = approved + passed;
  // With 90 approved, 12 passed and a total of 240, earned is 102, 42.5 rounds to 43% and 138
  // remain. With 235 approved, earned is 247 and 103% is held at 100, while the text still reads
  // 247 / 240 and the remainder stops at 0.
  const percent = clamp(Math.round((earned * 100) / total), 0, 100);
  const figures = [
    [t('academicPage.career.semesterGpa'), gpa],
    [t('academic.tabSubjects'), subjectCount],
  ];

  return (
    <section
      aria-label={t('academic.careerProgress')}
      className="control-card flex animate-rise-in flex-col gap-4 p-4 tabular-nums lg:sticky lg:top-24"
    >
      <div className="flex flex-wrap items-center gap-3">
        <IconTile icon="workspace_premium" />
        <div className="max-w-full flex-1">
          <p className="text-xs text-on-surface-variant">{t('academicPage.career.performance')}</p>
          <h2 className="font-semibold">{t('academic.careerProgress')}</h2>
        </div>
        <Pill color="bg-primary/10 text-primary" className="shrink-0">
          {percent}%
        </Pill>
      </div>
      <div className="flex flex-col gap-2 text-sm text-on-surface-variant">
        <div className="flex flex-wrap items-baseline justify-between gap-x-3">
          <p>
            <span className="text-2xl font-bold text-on-surface">{earned}</span>
            {` / ${total} ${t('academic.credits')}`}
          </p>
          <p>{t('academicPage.career.remaining', { n: Math.max(0, total - earned) })}</p>
        </div>
        <ProgressBar value={percent} />
        <div className="flex justify-between gap-3 text-xs">
          <p>{`${approved} ${t('academic.pastCredits')}`}</p>
          <p>{`+${passed} ${t('academic.thisCycleCredits')}`}</p>
        </div>
      </div>
      <dl className="grid grid-pairs gap-3">
        {figures.map(([label, value]) => (
          <div key={label} className="rounded-xl bg-surface-container p-3">
            <dt className="text-xs text-on-surface-variant">{label}</dt>
            <dd className="text-xl font-bold">{value}</dd>
          </div>
        ))}
      </dl>
    </section>
  );
}
