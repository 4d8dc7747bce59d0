/*
 * Tells what average the remaining weight must bring for a subject to reach a target grade. The
 * typed target belongs to the parent; each keystroke goes up through onTarget and comes back as
 * typedTarget, and the simulation is run again on that render. Its outcome selects the panel, the
 * heading and the sentence that explains the result. Nothing is saved from here.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import type { Grade } from '../data/grades';
import { useGradingScale } from '../data/preferences';
import { simulateTarget } from '../rules/grades';
import { fixed, readNumber } from '../rules/numbers';
import { Note } from '../shared/Section';

/**
 * Keyed by the outcome of simulateTarget. The title is the last part of a text key, and the
 * outcome itself forms another one ending in Desc, so a new outcome needs an entry here and both
 * texts.
 */
const PANELS = {
  passed: { icon: 'verified', title: 'passedTitle', color: 'bg-success/10 text-success' },
  completed: { icon: 'lock', title: 'completedTitle', color: 'bg-error/10 text-error' },
  needed: { icon: 'calculate', title: 'neededAverage', color: 'bg-primary/10 text-primary' },
  unachievable: { icon: 'warning', title: 'unachievableTitle', color: 'bg-error/10 text-error' },
} as const;

interface CalculatorProps {
  subjectName: string;
  cuts: Grade[];
  /**
   * Raw text, so that a half-typed number stays in the field as it was entered.
   */
  typedTarget: string;
  onTarget: (text: string) => void;
  onClose: () => void;
}

export function GradeTargetCalculatorModal(props: CalculatorProps) {
  const { subjectName, cuts, typedTarget, onTarget, onClose } = props;
  const { t } = useTranslation();
  const { max, passMark } = useGradingScale();
  // Empty or unreadable text, and also 0, falls back to the pass mark, the same value the field
  // shows as its placeholder. The field itself is left as typed.
  const target = readNumber(typedTarget) || passMark;
  const { accumulated, evaluated, remaining, needed, outcome } = simulateTarget(cuts, target, max);
  const panel = PANELS[outcome];
  // Values for the placeholders of the outcome's sentence. The full set is passed whatever the
  // outcome, though the large needed figure appears only when the outcome is needed.
  const figures = {
    // 2.96 passes as 3.0, so that is what the text says.
    accumulated: fixed(accumulated, accumulated < target ? 1 : 2),
    needed: fixed(needed, 2),
    target: fixed(target, 1),
    max: fixed(max, 1),
    remaining,
  };

  // The accumulated tile keeps two decimals in each case, so with a target of 3 it reads 2.96
  // while the sentence in the panel says 3.0. The note at the end appears as soon as one cut has
  // no grade.
  return (
    <Sheet title={t('academic.calculator.title')} onClose={onClose}>
      <p className="text-on-surface-variant">
        {t('academic.calculator.description')} <strong>{subjectName}</strong>.
      </p>
      <TextInput
        inputMode="decimal"
        label={`${t('academic.calculator.targetGradeLabel')} ${t('academicPage.grades.max', { max })}`}
        placeholder={fixed(passMark, 1)}
        value={typedTarget}
        onChange={(event) => onTarget(event.target.value)}
      />
      <dl className="grid grid-pairs gap-3 text-xs text-on-surface-variant tabular-nums *:rounded-xl *:bg-surface-container *:p-3">
        <div>
          <dt>{t('academic.calculator.accumulated')}</dt>
          <dd className="text-xl font-bold text-on-surface">
            {t('academicPage.grades.points', { n: fixed(accumulated, 2) })}
          </dd>
          <dd>{`(${evaluated}% ${t('academic.calculator.evaluated')})`}</dd>
        </div>
        <div>
          <dt>{t('academic.calculator.remainingWeight')}</dt>
          <dd className="text-xl font-bold text-on-surface">{remaining}%</dd>
        </div>
      </dl>
      <div
        role="status"
        className={`flex flex-col items-center gap-1 rounded-2xl p-5 text-center ${panel.color}`}
      >
        <Icon name={panel.icon} size={32} />
        <p className="font-semibold">{t(`academic.calculator.${panel.title}`)}</p>
        {outcome === 'needed' && (
          <p className="text-4xl font-bold tabular-nums">{figures.needed}</p>
        )}
        <p className="text-sm text-on-surface">
          {t(`academic.calculator.${outcome}Desc`, figures)}
        </p>
      </div>
      {cuts.some((cut) => cut.average === null) && <Note>{t('academicPage.grades.pending')}</Note>}
      <SheetFooter>
        <PrimaryButton variant="secondary" onClick={onClose}>
          {t('common.close')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
