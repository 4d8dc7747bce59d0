/*
 * Lets the user choose a recipe from the book for one meal of one day, or empty that slot. Both
 * writes can hand back a meal the user hasn't seen; the sheet then stays open and asks about it.
 * Confirming repeats the same write with that meal as the seen one, so another surprise leads to
 * another question. When nothing comes back, the sheet closes.
 */
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { Icon } from '@/ui/Icon';
import { LongList } from '@/ui/LongList';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ReplaceDialog } from '@/ui/ReplaceDialog';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { useRunOnce } from '@/ui/useRunOnce';
import { type CloseSheet, useSheet } from '@/ui/useSheet';
import {
  type MealSlot,
  type PlannedMeal,
  useAssignMealSlot,
  useRemoveMealSlot,
} from '../data/mealPlan';
import { dayIndexOf, type MealType, weekKeyOf } from '../rules/meals';
import type { Recipe } from '../rules/recipeMapping';
import { showChangeFailed } from '../shared/failures';
import { MEAL_LABELS } from '../shared/options';
import { RecipePhoto } from '../shared/RecipePhoto';

interface MealSlotPickerProps {
  book: Recipe[];
  date: Date;
  mealType: MealType;
  /**
   * Undefined when the place is still empty; no recipe is marked then, and the remove button is
   * hidden.
   */
  slot: MealSlot | undefined;
  onClose: CloseSheet;
}

export function MealSlotPicker({ book, date, mealType, slot, onClose }: MealSlotPickerProps) {
  const { t } = useTranslation();
  const assign = useAssignMealSlot(weekKeyOf(date));
  const remove = useRemoveMealSlot();
  // Covers the buttons of the sheet itself. The two dialogs call choose and clear directly, so a
  // failure there reaches the dialog as a rejected promise.
  const { run, isRunning } = useRunOnce(showChangeFailed);
  // Pairs the recipe the user wants with the meal found in its place, as the answer needs both.
  const [asked, ask, closeQuestion] = useSheet<{
    recipeId: string;
    unseen: Pick<Recipe, 'id' | 'title'>;
  }>();
  const [unseenMeal, askRemoval, closeRemoval] = useSheet<PlannedMeal>();

  // By default the seen meal is the one the slot displays. Say it shows A and the user picks C: if
  // assign returns B, the question names B, and confirming calls choose with C and the id of B.
  async function choose(recipeId: string, seenId = slot?.recipe_id) {
    // The saved day comes from dayIndexOf, where Monday is 0. The title uses getDay, where Sunday
    // is 0, so the two indexes must not be swapped.
    const place = { dayOfWeek: dayIndexOf(date), mealType };
    const unseen = await assign.mutateAsync({ ...place, recipeId, seenId });
    if (unseen) ask({ recipeId, unseen });
    else onClose();
  }

  // Takes the meal as a parameter because it is called with the slot on display first and, after a
  // question, with the unseen meal.
  async function clear(meal: MealSlot) {
    const unseen = await remove.mutateAsync(meal);
    if (unseen) askRemoval(unseen);
    else onClose();
  }

  return (
    <Sheet
      title={`${t(MEAL_LABELS[mealType])} · ${t('common.daysShort')[date.getDay()]}`}
      subtitle={t('recipes.pickerHint')}
      onClose={onClose}
    >
      {book.length === 0 && (
        <p className="py-6 text-center text-on-surface-variant">{t('recipes.pickerEmpty')}</p>
      )}
      <div aria-busy={isRunning} className="transition-opacity aria-busy:opacity-60">
        <LongList rows={book} rowHeight={4}>
          {({ id, title, imageUrl }) => (
            <button
              type="button"
              aria-current={id === slot?.recipe_id}
              onClick={() => void run(() => choose(id))}
              className="flex size-full items-center gap-3 rounded-xl px-2 text-left -outline-offset-2 hover:bg-surface-container"
            >
              <RecipePhoto url={imageUrl} iconSize={24} className="size-12 rounded-xl" />
              <span className="line-clamp-2 min-w-0 flex-1 leading-snug font-medium break-words">
                {title}
              </span>
              {id === slot?.recipe_id && (
                <Icon filled name="check_circle" className="text-primary" />
              )}
            </button>
          )}
        </LongList>
      </div>
      {slot && (
        <SheetFooter>
          <PrimaryButton
            variant="secondary"
            icon="close"
            onClick={() => void run(() => clear(slot))}
          >
            {t('recipes.mealRemove')}
          </PrimaryButton>
        </SheetFooter>
      )}
      {asked && (
        <ReplaceDialog
          title={t('recipesPage.slotTaken')}
          onReplace={() => choose(asked.recipeId, asked.unseen.id)}
          onClose={closeQuestion}
        >
          {asked.unseen.title}
        </ReplaceDialog>
      )}
      {unseenMeal && (
        <DeleteDialog
          title={t('recipesPage.slotTaken')}
          message={unseenMeal.recipe?.title}
          confirmText={t('recipes.mealRemove')}
          onDelete={() => clear(unseenMeal)}
          onClose={closeRemoval}
        />
      )}
    </Sheet>
  );
}
