/*
 * Shows a labelled set of chips, one for a subject, of which at most one is chosen. The parent
 * holds the choice: a press reports an id through onChange, and the chip looks chosen once value
 * comes back equal to that id.
 */
import { useTranslation } from '@/core/texts';
import type { Subject } from '../data/subjects';
import { SubjectChip } from './buttons';
import { Note } from './Section';

interface SubjectChipPickerProps {
  subjects: readonly Subject[];
  /** The empty text for none. */
  value: string;
  /**
   * Gets the empty text when the chosen chip is pressed again, which is how a choice is taken
   * back.
   */
  onChange: (subjectId: string) => void;
  emptyHint: string;
}

export function SubjectChipPicker({
  subjects,
  value,
  onChange,
  emptyHint,
}: SubjectChipPickerProps) {
  const { t } = useTranslation();
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">
        {t('academic.subjectLabel')}
      </legend>
      {subjects.length === 0 && <Note>{emptyHint}</Note>}
      <div className="flex flex-wrap gap-2">
        {subjects.map((subject) => (
          <SubjectChip
            key={subject.id}
            subject={subject}
            isChosen={subject.id === value}
            onPress={() => onChange(subject.id === value ? '' : subject.id)}
          />
        ))}
      </div>
    </fieldset>
  );
}
