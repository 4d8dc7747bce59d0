/*
 * Renders the name and date inputs of a semester form, with all values held by the parent; each
 * change hands it a complete new draft.
 */
import { useTranslation } from '@/core/texts';
import { TextInput } from '@/ui/TextInput';

/**
 * Dates are in the YYYY-MM-DD form of a date input, or an empty string for none, so a caller must
 * convert null both ways.
 */
export interface SemesterDraft {
  name: string;
  start_date: string;
  end_date: string;
}

interface SemesterFieldsProps {
  value: SemesterDraft;
  onChange: (semester: SemesterDraft) => void;
}

/** Without a limit the browser takes years of six digits, and a subject gets a class in every week. */
const LAST_DAY = '9999-12-31';

export function SemesterFields({ value, onChange }: SemesterFieldsProps) {
  const { t } = useTranslation();
  // Gives an input its value and its handler for one field. The handler copies the other fields
  // from the current draft, so editing the name keeps both dates.
  const bind = (field: keyof SemesterDraft) => ({
    value: value[field],
    onChange: ({ target }: { target: { value: string } }) =>
      onChange({ ...value, [field]: target.value }),
  });
  return (
    <>
      <TextInput
        autoFocus
        label={t('academic.nameLabel')}
        placeholder={t('academic.semesterNamePlaceholder')}
        {...bind('name')}
      />
      <div className="grid grid-cols-[repeat(auto-fit,minmax(min(9rem,100%),1fr))] gap-3">
        <TextInput
          type="date"
          max={LAST_DAY}
          label={t('academic.startLabel')}
          {...bind('start_date')}
        />
        <TextInput
          type="date"
          max={LAST_DAY}
          label={t('academic.endLabel')}
          {...bind('end_date')}
        />
      </div>
    </>
  );
}
