/*
 * Shows today's meals as a foldable card with a count, a progress bar, summed nutrition and one
 * tile per meal type. The parent owns the meals, and the figures are worked out from them on each
 * render. Ticking a meal and clearing the day go through mutations, while opening a recipe or the
 * planner is handed back to the parent.
 */
import { useState } from 'react';
import { percentOf } from '@/core/numbers';
import { useTranslation } from '@/core/texts';
import { Collapse } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Pill } from '@/ui/Pill';
import { PillButton } from '@/ui/PillButton';
import { ProgressBar } from '@/ui/Progress';
import { useSheet } from '@/ui/useSheet';
import { type PlannedMeal, useClearTodayMealPlan, useToggleMealCompleted } from '../data/mealPlan';
import { type MealType, PLANNER_MEAL_TYPES } from '../rules/meals';
import { ActionDialog } from '../shared/ActionDialog';
import { Figures } from '../shared/Figures';
import { showChangeFailed } from '../shared/failures';
import { MEAL_LABELS } from '../shared/options';
import { bulleted } from '../shared/RecipeCard';

/**
 * The labels are text keys, so they still have to go through t. Snack uses a key of its own here
 * and not the one from MEAL_LABELS. A meal type added to the planner needs an entry, because the
 * tile looks its type up without a fallback.
 */
const MEAL_TYPE_DISPLAY = {
  breakfast: {
    label: MEAL_LABELS.breakfast,
    icon: 'wb_sunny',
    color: 'bg-amber-500/20 text-amber-500',
  },
  lunch: {
    label: MEAL_LABELS.lunch,
    icon: 'restaurant',
    color: 'bg-emerald-500/15 text-emerald-500',
  },
  dinner: {
    label: MEAL_LABELS.dinner,
    icon: 'nights_stay',
    color: 'bg-indigo-500/15 text-indigo-500',
  },
  snack: {
    label: 'recipesPage.today.snack',
    icon: 'local_cafe',
    color: 'bg-pink-500/15 text-pink-500',
  },
} as const;

const LONG_DAY = { weekday: 'long', day: 'numeric', month: 'long' } as const;

/**
 * Kept together so that the card can spread them on to each tile.
 */
interface Handlers {
  onSelect: (id: string) => void;
  onOpenPlanner: () => void;
}

export function TodayMealsCard({ meals, ...handlers }: Handlers & { meals: PlannedMeal[] }) {
  const { t } = useTranslation();
  const clear = useClearTodayMealPlan();
  const [isOpen, setOpen] = useState(true);
  // Holds the list as it was when the clear button was pressed. The confirmed action therefore
  // clears the meals the user was asked about, even if the meals prop changes while the dialog is
  // open.
  const [cleared, askToClear, close] = useSheet<PlannedMeal[]>();
  const done = meals.filter((meal) => meal.is_completed).length;
  // The share is taken of the planned meals passed in, not of the number of tiles. Today renders
  // this card only when there is at least one meal, so the divisor isn't zero there.
  const progress = percentOf(done, meals.length);
  // Sums one column over all planned meals, eaten or not. A missing recipe or value counts as 0.
  // Rounding comes last, so that small errors don't add up: 10.4 and 10.4 make 20.8 and show as
  // 21, while rounding each first would give 20.
  const total = (column: 'calories_kcal' | 'protein_g' | 'carbs_g') =>
    Math.round(meals.reduce((sum, { recipe }) => sum + (recipe?.[column] ?? 0), 0));
  // The header leaves out a total of 0, but the figures below still show it as 0 kcal.
  const calories = total('calories_kcal');
  // The locale comes from the texts, so the date follows the language of the app and not that of
  // the browser.
  const date = new Date().toLocaleDateString(t('common.locale'), LONG_DAY);

  return (
    <section className="control-card p-4">
      <div className="flex flex-wrap items-center justify-end gap-x-2">
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
          className="flex min-h-11 min-w-0 flex-[1_1_20rem] items-center gap-3 rounded-xl text-left"
        >
          <Icon name="calendar_today" className="text-primary" />
          <span className="min-w-0 flex-1">
            <span className="block font-semibold">{t('recipesPage.today.title', { date })}</span>
            <span className="block text-sm text-on-surface-variant">
              {bulleted(
                t('recipesPage.today.completed', { done, planned: meals.length }),
                calories > 0 && `${calories} kcal`,
              )}
            </span>
          </span>
          <Icon name={isOpen ? 'expand_less' : 'expand_more'} className="text-on-surface-variant" />
        </button>
        <PillButton tone="plain" icon="edit_calendar" onClick={handlers.onOpenPlanner}>
          {t('common.edit')}
        </PillButton>
        <PillButton
          tone="danger"
          icon="delete"
          title={t('recipesPage.today.clearHint')}
          onClick={() => askToClear(meals)}
        >
          {t('recipesPage.today.clear')}
        </PillButton>
      </div>
      <Collapse isOpen={isOpen}>
        <div className="flex flex-col gap-3 pt-2">
          <div>
            <p className="mb-1.5 flex justify-between text-sm font-medium">
              {t('recipesPage.today.progress')}
              <span className="tabular-nums">{progress}%</span>
            </p>
            <ProgressBar value={progress} />
          </div>
          <Figures
            figures={[
              { label: t('recipesPage.today.calories'), value: `${calories} kcal` },
              { label: t('recipesPage.today.protein'), value: `${total('protein_g')}g` },
              { label: t('recipesPage.today.carbs'), value: `${total('carbs_g')}g` },
              // Recipes have no value for fat.
              { label: t('recipesPage.fat'), value: '0g' },
            ]}
          />
          <ul className="grid grid-cols-1 gap-2 sm:grid-cols-2 lg:grid-cols-4">
            {PLANNER_MEAL_TYPES.map((type) => (
              <TodayMealSlotTile
                key={type}
                {...handlers}
                type={type}
                meal={meals.find((meal) => meal.meal_type === type)}
              />
            ))}
          </ul>
        </div>
      </Collapse>
      {cleared && (
        <ActionDialog
          title={t('recipesPage.today.clearTitle')}
          message={t('recipesPage.today.clearMessage')}
          action={() => clear.mutateAsync(cleared)}
          failure={t('common.controls.deleteFailed')}
          onClose={close}
        />
      )}
    </section>
  );
}

/**
 * The card passes the first meal of the given type. A second meal of the same type would have no
 * tile, though it still counts in the totals.
 */
interface TileProps extends Handlers {
  type: MealType;
  /**
   * Undefined when nothing is planned for this type; the tile then offers the planner and has no
   * tick button.
   */
  meal: PlannedMeal | undefined;
}

/**
 * The tile depends on two things. The recipe decides between a button that opens it and a prompt
 * to assign one, and the meal decides whether there is a tick button. A meal whose recipe is
 * absent can therefore still be ticked.
 */
function TodayMealSlotTile({ type, meal, onSelect, onOpenPlanner }: TileProps) {
  const { t } = useTranslation();
  // Each tile has its own mutation, so a pending change blocks only this tile and the others can
  // still be ticked.
  const toggle = useToggleMealCompleted();
  const { label, icon, color } = MEAL_TYPE_DISPLAY[type];
  // Being a constant, it stays narrowed inside the click handler, which can read recipe.id without
  // another check.
  const recipe = meal?.recipe;
  const isEaten = meal?.is_completed;
  // Applies only while the meal isn't eaten: a solid border with a recipe, a dashed one without.
  // The eaten style wins over both.
  const unmarked = recipe ? 'border-outline-variant/60' : 'border-dashed border-outline-variant';

  return (
    <li
      className={`flex items-start gap-1 rounded-xl border p-3 pr-1.5 ${isEaten ? 'border-primary/40 bg-primary/5' : unmarked}`}
    >
      <div className="min-w-0 flex-1">
        <Pill icon={icon} color={color}>
          {t(label)}
        </Pill>
        {recipe ? (
          <button
            type="button"
            onClick={() => onSelect(recipe.id)}
            className="block min-h-11 w-full rounded-lg text-left"
          >
            <span
              className={`line-clamp-2 font-semibold break-words ${isEaten ? 'line-through' : ''}`}
            >
              {recipe.title}
            </span>
            <span className="flex flex-wrap items-center gap-x-2 text-xs text-on-surface-variant">
              {Boolean(recipe.calories_kcal) && <span>{recipe.calories_kcal} kcal</span>}
              {recipe.prep_time && (
                <span className="flex items-center gap-1">
                  <Icon name="schedule" size={14} />
                  {recipe.prep_time}
                </span>
              )}
            </span>
          </button>
        ) : (
          <div className="flex flex-wrap items-center justify-between text-sm text-on-surface-variant">
            {t('recipesPage.today.noRecipe')}
            <PillButton tone="plain" onClick={onOpenPlanner}>
              {t('recipesPage.today.assign')}
            </PillButton>
          </div>
        )}
      </div>
      {meal && (
        <IconButton
          icon={isEaten ? 'check' : 'radio_button_unchecked'}
          variant={isEaten ? 'filled' : 'plain'}
          label={t(isEaten ? 'recipesPage.today.markNotEaten' : 'recipesPage.today.markEaten')}
          onPress={() => {
            // A second press before the first has finished could send the same value again, as
            // isEaten comes from the last render.
            if (toggle.isPending) return;
            // Sends the wanted state and not a request to flip it: an eaten meal sends false, any
            // other sends true. The catch shows the failure and keeps the rejected promise from
            // going unhandled.
            toggle.mutateAsync({ slotId: meal.id, isCompleted: !isEaten }).catch(showChangeFailed);
          }}
        />
      )}
    </li>
  );
}
