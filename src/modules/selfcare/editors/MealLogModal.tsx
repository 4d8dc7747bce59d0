/*
 * Logs a meal for one day, or edits and deletes the one given as `initialData`. The draft is
 * filled by typing or by choosing a card in `RecipeStrip`, and `mealText` turns the name and the
 * draft into the single text that is stored. After the write the streak is extended and the sheet
 * closes.
 */
import { useRef, useState } from 'react';
import { toDayKey } from '@/core/dates';
import { randomUuid } from '@/core/ids';
import { useTranslation } from '@/core/texts';
import { type MealType, PLANNER_MEAL_TYPES, type Recipe } from '@/modules/recipes';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { IconButton } from '@/ui/IconButton';
import { OptionPicker } from '@/ui/OptionPicker';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useSheet } from '@/ui/useSheet';
import { type Meal, useDeleteMeal, useSaveMeal } from '../data/meals';
import { extendStreak } from '../feedback';
import { mealText, NUTRIENTS } from '../rules/meals';
import { dayInWords } from './dayInWords';
import { EditorFooter } from './EditorFooter';
import { RecipeStrip } from './RecipeStrip';

/**
 * Typed as a `Record` over `MealType`, so the compiler asks for an icon when a type is added.
 */
const TYPE_ICONS: Record<MealType, string> = {
  breakfast: 'free_breakfast',
  lunch: 'lunch_dining',
  dinner: 'dinner_dining',
  snack: 'cookie',
};

/**
 * Without `initialData` the sheet logs a new meal and offers no deletion.
 */
type MealLogModalProps = SheetProps<Meal, 'initialData'> & {
  selectedDate: Date;
  defaultMealType: MealType;
};

export function MealLogModal(props: MealLogModalProps) {
  const { selectedDate, defaultMealType, initialData, onClose } = props;
  const { t } = useTranslation();
  const saveMeal = useSaveMeal();
  const deleteMeal = useDeleteMeal();
  const nameField = useRef<HTMLInputElement>(null);
  const [isDeleting, askToDelete, closeQuestion] = useSheet();
  // Remembers that the last attempt to save had no name. The error needs this and a name that is
  // still blank, so it doesn't show before the first attempt and goes away as soon as something is
  // typed.
  const [wasEmpty, setWasEmpty] = useState(false);
  // The id belongs to the draft, so a second try after a failed save sends the same one. An
  // existing meal's whole text goes into the name, and its nutrient fields start blank. The type
  // is taken from `defaultMealType` even then, so the caller has to pass the type the meal already
  // has.
  const [draft, set] = useDraft(() => ({
    id: initialData?.id ?? randomUuid(),
    type: defaultMealType,
    name: initialData?.content ?? '',
    calories: '',
    protein: '',
    carbs: '',
    fat: '',
  }));
  const isEmpty = !draft.name.trim();

  // The name is replaced each time, but a nutrient that is 0 or missing in the recipe keeps what
  // its field holds: with '12' in the fat field, a recipe with 0 fat leaves '12' and one with 30
  // gives '30'.
  const takeRecipe = ({ title, macros }: Pick<Recipe, 'title' | 'macros'>) =>
    set({
      name: title || t('selfcarePage.meals.recipe'),
      calories: String(macros.calories || draft.calories),
      protein: String(macros.protein || draft.protein),
      carbs: String(macros.carbs || draft.carbs),
    });

  const save = async () => {
    setWasEmpty(isEmpty);
    // Returns without rejecting, so the sheet stays open with the field's own error and the footer
    // reports no failure.
    if (isEmpty) return nameField.current?.focus();
    const { id, type, name } = draft;
    const meal_date = toDayKey(selectedDate);
    const content = mealText(name, draft);
    // `before` is the meal as the sheet received it, and undefined for a new one.
    await saveMeal.mutateAsync({ id, type, content, meal_date, before: initialData });
    // Reached only when the write has succeeded; a rejection leaves the sheet open with the draft
    // intact.
    extendStreak(meal_date);
    onClose();
  };

  return (
    <>
      <Sheet
        title={t('selfcare.logMeal')}
        subtitle={dayInWords(selectedDate, 'short', t)}
        actions={
          initialData && (
            <IconButton
              icon="delete"
              variant="danger"
              label={t('common.delete')}
              onPress={() => askToDelete(true)}
            />
          )
        }
        onClose={onClose}
      >
        <OptionPicker
          label={t('selfcare.mealType')}
          value={draft.type}
          onChange={(type) => set({ type })}
          options={PLANNER_MEAL_TYPES.map((value) => ({
            value,
            icon: TYPE_ICONS[value],
            label: t(`selfcare.${value}`),
          }))}
        />
        <RecipeStrip type={draft.type} onChoose={takeRecipe} />
        <TextInput
          ref={nameField}
          label={t('selfcare.notHereWriteIt')}
          placeholder={t('selfcare.mealPlaceholder')}
          error={wasEmpty && isEmpty && t('common.errorEmptyTitle')}
          value={draft.name}
          onChange={set('name')}
        />
        <fieldset className="min-w-0">
          <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">
            {t('selfcarePage.meals.macros')}
          </legend>
          <div className="grid grid-cols-[repeat(auto-fit,minmax(3.75rem,1fr))] gap-2">
            {NUTRIENTS.map((nutrient) => (
              <label key={nutrient} className="text-center text-xs text-on-surface-variant">
                {/* Not type="number", which drops the comma of "12,5" in some browsers. */}
                <input
                  inputMode="decimal"
                  placeholder={nutrient === 'calories' ? 'kcal' : '0g'}
                  value={draft[nutrient]}
                  onChange={({ target }) => set(nutrient)(target.value.replace(/[^\d.,]/g, ''))}
                  className="control-field mb-1 px-1 text-center tabular-nums"
                />
                {t(`selfcarePage.meals.${nutrient}`)}
              </label>
            ))}
          </div>
        </fieldset>
        <EditorFooter onSave={save} onCancel={onClose}>
          {t('common.save')}
        </EditorFooter>
      </Sheet>
      {isDeleting && initialData && (
        <DeleteDialog
          title={t('selfcare.deleteMealTitle')}
          message={t('selfcare.deleteMealMessage')}
          onDelete={() => deleteMeal.mutateAsync(initialData).then(onClose)}
          onClose={closeQuestion}
        />
      )}
    </>
  );
}
