/*
 * A row of chips for one filter of the exercise library, with a first chip that lifts the filter.
 * The options come from the catalogue or, for difficulty, from a fixed list. The row keeps no
 * state: a press hands the caller a full copy of the choices with this one field replaced.
 */
import { useTranslation } from '@/core/texts';
import { FilterChip } from '@/ui/FilterChip';
import { useExerciseCatalog } from '../data/catalog';
import { DIFFICULTIES } from '../rules/exercise';
import { translateBodyPart, translateCategory, translateEquipment } from '../rules/naming';

/** An unset choice means all. */
export type Choices = Partial<Record<'category' | 'bodyPart' | 'equipment' | 'difficulty', string>>;

interface FilterRowProps {
  field: keyof Choices;
  choices: Choices;
  onChange: (choices: Choices) => void;
}

export function FilterRow({ field, choices, onChange }: FilterRowProps) {
  const { t, language } = useTranslation();
  const { filters } = useExerciseCatalog();
  // Only the label is translated and capitalised, as in "upper arms" to "Upper arms". `value`
  // stays as the catalogue has it, since that is what the choice stores.
  const translated = (values: string[], translate: typeof translateCategory) =>
    values.map((value) => ({
      value,
      label: translate(value, language).replace(/^./, (first) => first.toUpperCase()),
    }));
  // All four entries are built on each render and `field` picks one. A new key in `Choices` needs
  // an entry here too.
  const { any, options } = {
    category: {
      any: t('fitnessPage.browser.anyCategory'),
      options: translated(filters.categories, translateCategory),
    },
    bodyPart: {
      any: t('fitnessPage.browser.anyBodyPart'),
      options: translated(filters.bodyParts, translateBodyPart),
    },
    equipment: {
      any: t('fitnessPage.browser.anyEquipment'),
      options: translated(filters.equipment, translateEquipment),
    },
    difficulty: {
      any: t('fitnessPage.browser.anyDifficulty'),
      options: DIFFICULTIES.map((value) => ({ value, label: t(`fitnessPage.exercise.${value}`) })),
    },
  }[field];

  // The first chip has the value undefined, so it is active when the field is missing or unset,
  // and pressing it unsets the field. Pressing an active chip sets the same value again; it
  // doesn't toggle.
  return (
    <fieldset className="min-w-0">
      <legend className="text-sm font-medium text-on-surface-variant">
        {t(`fitnessPage.browser.${field}`)}
      </legend>
      <div className="scroll-row -mx-5 gap-2 px-5 py-1.5 md:flex-wrap">
        {[{ value: undefined, label: any }, ...options].map(({ value, label }) => (
          <FilterChip
            key={value ?? ''}
            label={label}
            active={choices[field] === value}
            onPress={() => onChange({ ...choices, [field]: value })}
          />
        ))}
      </div>
    </fieldset>
  );
}
