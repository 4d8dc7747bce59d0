/*
 * Builds the sheet that records one evaluation of a subject. Everything typed lives as text in one
 * draft, and each render derives from it the mode, the usable items, their average and the checks
 * that lock the save button. While there are no item lines, grade and weight come from two fields
 * of their own; from the first line on, those fields disappear and both figures come from the
 * items. Saving sends a single record with its items nested inside, then shows a toast and closes
 * the sheet.
 */
import { useEffect, useRef } from 'react';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { SaveButton } from '@/ui/SaveButton';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useAddGrade } from '../data/grades';
import { showSaveFailure } from '../data/notices';
import { useTypedScale } from '../data/preferences';
import type { Subject } from '../data/subjects';
import {
  type GradeLine,
  isBadWeight,
  isOnScale,
  totalWeight,
  validItems,
  weightedAverage,
} from '../rules/grades';
import { fixed, readNumber } from '../rules/numbers';
import { Note, Section } from '../shared/Section';
import { SubjectChipPicker } from '../shared/SubjectChipPicker';
import { emptyLine, GradeLines } from './GradeLines';

interface GradeEditorProps extends SheetProps {
  subjectId: string;
  subjects: Subject[];
}

/** Adds one evaluation, with a direct grade or broken down into weighted items. */
export function GradeEditorModal({ subjectId, subjects, onClose }: GradeEditorProps) {
  const { t } = useTranslation();
  // The maximum bounds the scores below, while the scale's name travels with the evaluation and
  // with each item as entered_scale.
  const { max, name: entered_scale } = useTypedScale();
  const add = useAddGrade();
  const name = useRef<HTMLInputElement>(null);
  // After the sheet has opened, which may take the place of another and then looks for the focus that one had.
  useEffect(() => name.current?.focus(), []);
  // Spreading emptyLine gives the draft the shape of a line, which is why isBadWeight can read it
  // directly when there are no items. It also gives the draft an id, and save sends that one
  // instead of making another.
  const [draft, set] = useDraft(() => ({ ...emptyLine(), subjectId, lines: [] as GradeLine[] }));

  // The mode is derived, not stored: adding a line switches to items and removing the last one
  // switches back.
  const isDirect = draft.lines.length === 0;
  const items = validItems(draft.lines);
  const average = weightedAverage(items.map((item) => ({ ...item, average: item.score })));
  // Rounded once, for both display and saving: an average of 3.46 is shown as 3.5, and save reads
  // that same text back. Without valid items the fallback 0 goes nowhere, since the average is
  // hidden and the save button is locked.
  const mean = fixed(average ?? 0, 1);
  const scores = isDirect ? [readNumber(draft.grade)] : items.map((item) => item.score);
  // An empty list passes this check, because every() is true for it. Item lines without one valid
  // item are stopped by the scores.length test in isComplete instead.
  const isOffScale = !scores.every((score) => isOnScale(score, max));
  // Looks at the raw lines rather than the valid items, so a bad weight locks saving even on a
  // line that validItems leaves out.
  const hasBadWeight = (isDirect ? [draft] : draft.lines).some((line) => isBadWeight(line.weight));
  const isComplete = draft.title && draft.subjectId && scores.length > 0;

  const save = async () => {
    // A rejected mutation leaves save at this point, so the toast and the closing happen only
    // after success.
    await add.mutateAsync({
      id: draft.id,
      subject_id: draft.subjectId,
      title: draft.title,
      weight: isDirect ? readNumber(draft.weight) || 0 : totalWeight(items),
      average: readNumber(isDirect ? draft.grade : mean),
      color: 'bg-error',
      trend: 'Nuevo',
      entered_scale,
      items: items.map((item) => ({ ...item, entered_scale })),
    });
    showToast({ message: t('academic.gradeCreated') });
    onClose();
  };

  return (
    <Sheet title={t('academic.addGrade')} onClose={onClose}>
      <TextInput
        ref={name}
        label={t('academic.gradeName')}
        placeholder={t('academic.gradeNamePlaceholder')}
        value={draft.title}
        onChange={set('title')}
      />
      <SubjectChipPicker
        subjects={subjects}
        value={draft.subjectId}
        onChange={set('subjectId')}
        emptyHint={t('academic.selectSubjectPlaceholder')}
      />
      <Section framed title={t('academic.gradeItems')} description={t('academic.itemsHint')}>
        {isDirect && <Note>{t('academic.noItems')}</Note>}
        <GradeLines
          lines={draft.lines}
          onChange={set('lines')}
          namePlaceholder={t('academic.itemNamePlaceholder')}
          addText={t('academic.addItem')}
        />
        {hasBadWeight && !isDirect && (
          <p role="alert" className="text-sm text-error">
            {t('academicPage.grades.badWeight')}
          </p>
        )}
        {items.length > 0 && (
          <p className="text-sm tabular-nums">
            {t('academic.computedAverage')} <strong>{`${mean} / ${max}`}</strong>
          </p>
        )}
      </Section>
      {isDirect && (
        <div className="grid grid-pairs gap-3">
          <TextInput
            inputMode="decimal"
            label={t('academic.gradeWeight')}
            placeholder={t('academicPage.grades.example', { n: 20 })}
            error={hasBadWeight && t('academicPage.grades.badWeight')}
            value={draft.weight}
            onChange={set('weight')}
          />
          <TextInput
            inputMode="decimal"
            label={t('academic.gradeValue')}
            placeholder={t('academicPage.grades.example', { n: max })}
            value={draft.grade}
            onChange={set('grade')}
          />
        </div>
      )}
      <SaveButton
        disabled={!isComplete || isOffScale || hasBadWeight}
        error={
          isOffScale && (draft.grade || !isDirect)
            ? t('academic.gradeOutOfRange', { max })
            : undefined
        }
        onPress={save}
        onError={showSaveFailure}
      >
        {t('academic.saveGrade')}
      </SaveButton>
    </Sheet>
  );
}
