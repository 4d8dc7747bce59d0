/*
 * Renders the fields of the recipe form that are not lists: the basic ones, and the final ones
 * around a slot for the photo. Both groups are controlled and keep no state: they read the draft
 * and report each edit as a partial change that holds just the edited field. Numbers typed as text
 * pass through `typedDigits` or `typedDecimal` on their way into the draft.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { isMinutes, type RecipeDraft, typedDecimal, typedDigits } from '../rules/draft';
import { DIFFICULTIES, translateDifficulty } from '../rules/recipeMapping';
import { ChipGroup } from '../shared/ChipGroup';
import { categoryOptions, tagOptions } from '../shared/options';
import { ServingsStepper } from '../shared/ServingsStepper';

interface FieldsProps {
  draft: RecipeDraft;
  /**
   * Gets only the fields that changed, so the owner has to merge them into the draft and not
   * replace it.
   */
  onChange: (changes: Partial<RecipeDraft>) => void;
}

/**
 * Looked up with the values of DIFFICULTIES, so a difficulty added there needs an entry here too.
 * The entry is spread into the option of its segment.
 */
const DIFFICULTY_LOOKS = {
  easy: { icon: 'signal_cellular_alt_1_bar', iconColor: 'text-success' },
  medium: { icon: 'signal_cellular_alt_2_bar', iconColor: 'text-warning' },
  hard: { icon: 'signal_cellular_alt', iconColor: 'text-error' },
};

export function BasicFields({ draft, onChange }: FieldsProps) {
  const { t } = useTranslation();
  // A recipe can carry a time that isn't plain minutes. The field is then empty and the hint shows
  // the kept text, which stays in the draft until something is typed; from then on the typed
  // digits replace it.
  const { prepTime } = draft;
  return (
    <>
      <TextInput
        label={t('recipes.recipeTitle')}
        placeholder={t('recipes.recipeTitlePlaceholder')}
        // An import keeps no more of it.
        maxLength={120}
        value={draft.title}
        onChange={({ target }) => onChange({ title: target.value })}
      />
      <OptionPicker
        label={t('recipes.category')}
        options={categoryOptions(t)}
        value={draft.category}
        onChange={(category) => onChange({ category })}
      />
      <TextInput
        label={t('recipes.prepTime')}
        placeholder={t('recipes.prepTimePlaceholder')}
        hint={
          isMinutes(prepTime)
            ? t('recipesPage.editor.minutes')
            : t('recipesPage.editor.keptTime', { time: prepTime })
        }
        inputMode="numeric"
        maxLength={5}
        value={isMinutes(prepTime) ? prepTime : ''}
        onChange={({ target }) => onChange({ prepTime: typedDigits(target.value) })}
      />
      <OptionPicker<string>
        variant="segments"
        label={t('recipes.difficulty')}
        options={DIFFICULTIES.map((value) => ({
          value,
          label: translateDifficulty(t, value),
          ...DIFFICULTY_LOOKS[value],
        }))}
        value={draft.difficulty}
        onChange={(difficulty) => onChange({ difficulty })}
      />
    </>
  );
}

/**
 * `field` is both the key read from the draft and the key of the reported change. `as const` keeps
 * the exact strings as types, so a misspelt field or text key fails to compile.
 */
const MACROS = [
  { field: 'protein', label: 'recipes.macrosProtein', unit: 'g' },
  { field: 'carbs', label: 'recipes.macrosCarbs', unit: 'g' },
  { field: 'calories', label: 'recipes.macrosKcal', unit: 'cal' },
] as const;

/** `children` is the photo's field. */
export function FinalFields({ draft, onChange, children }: FieldsProps & { children: ReactNode }) {
  const { t } = useTranslation();
  // One handler serves all the macros through the computed key: typing in the protein field
  // reports `{ protein: … }` and leaves the other two alone. The unit is only a placeholder and
  // never becomes part of the value. The video link goes into the draft as typed; whether a
  // recipe's link can be opened is decided by `webAddressOf` when the recipe is shown.
  return (
    <>
      <ServingsStepper value={draft.servings} onChange={(servings) => onChange({ servings })} />
      <ChipGroup
        label={t('recipes.tagsTitle')}
        options={tagOptions(t)}
        chosen={draft.tags}
        onChange={(tags) => onChange({ tags })}
      />
      {children}
      <TextArea
        rows={2}
        label={t('recipes.notes')}
        placeholder={t('recipes.notesPlaceholder')}
        value={draft.notes}
        onChange={({ target }) => onChange({ notes: target.value })}
      />
      <TextInput
        type="url"
        label={t('recipes.videoUrl')}
        placeholder="https://example.com/video"
        value={draft.videoUrl}
        onChange={({ target }) => onChange({ videoUrl: target.value })}
      />
      <fieldset className="min-w-0">
        <legend className="mb-2 font-semibold">{t('recipes.macrosOptional')}</legend>
        <div className="grid grid-cols-[repeat(auto-fit,minmax(6.5rem,1fr))] items-end gap-2">
          {MACROS.map(({ field, label, unit }) => (
            <TextInput
              key={field}
              label={t(label)}
              placeholder={unit}
              inputMode="decimal"
              maxLength={7}
              value={draft[field]}
              onChange={({ target }) => onChange({ [field]: typedDecimal(target.value) })}
            />
          ))}
        </div>
      </fieldset>
    </>
  );
}
