/*
 * Shows one day of the planner as a foldable card. Folded, it sums up the planned meals in one
 * line; unfolded, it has a row per meal type that reports the type to be picked. The parent owns
 * the open state and the slots, so the card only displays them and calls back.
 */
import { useTranslation } from '@/core/texts';
import { Collapse } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import { Pill } from '@/ui/Pill';
import type { MealSlot } from '../data/mealPlan';
import { type MealType, PLANNER_MEAL_TYPES, shortDate } from '../rules/meals';
import type { Recipe } from '../rules/recipeMapping';
import { MEAL_LABELS } from '../shared/options';
import { bulleted } from '../shared/RecipeCard';

/**
 * Looked up by meal type without a fallback, so a type added to the planner needs an icon here.
 */
const MEAL_ICONS = {
  breakfast: 'wb_sunny',
  lunch: 'lunch_dining',
  dinner: 'dinner_dining',
  snack: 'bakery_dining',
};

interface PlannerDayCardProps {
  date: Date;
  /**
   * Expected to hold the slots of this day only, since the card doesn't check their day.
   */
  slots: MealSlot[];
  /** The book, by id. */
  recipes: Map<string | null, Recipe>;
  isOpen: boolean;
  onToggle: () => void;
  onPick: (mealType: MealType) => void;
}

export function PlannerDayCard({
  date,
  slots,
  recipes,
  isOpen,
  onToggle,
  onPick,
}: PlannerDayCardProps) {
  const { t } = useTranslation();
  // Rows follow the order of PLANNER_MEAL_TYPES, whatever the order of the slots. The title has
  // three cases: undefined without a slot, the text for a deleted meal when the slot's recipe
  // isn't in the book, and otherwise the recipe's title. Later checks compare with undefined to
  // tell an empty row from a filled one.
  const meals = PLANNER_MEAL_TYPES.map((type) => {
    const slot = slots.find(({ meal_type }) => meal_type === type);
    const title = slot && (recipes.get(slot.recipe_id)?.title ?? t('recipes.mealDeleted'));
    return { type, label: t(MEAL_LABELS[type]), title };
  });
  // Types without a slot pass false in place of a text. With only a lunch called Soup, the lunch
  // entry reads like "Lunch: Soup" and the others are false. An empty summary gives way to the
  // text for no meals.
  const summary = bulleted(
    ...meals.map(({ label, title }) => title !== undefined && `${label}: ${title}`),
  );

  // The pill counts slots, so a meal whose recipe is gone is still included. The summary shows
  // only while the card is folded, because the rows repeat it once open.
  return (
    <li className="control-card overflow-hidden">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={onToggle}
        className="block w-full rounded-2xl px-4 py-3 text-left -outline-offset-2"
      >
        <span className="flex items-center gap-2">
          <Icon name="calendar_today" size={18} className="text-primary" />
          <span className="font-semibold">{t('common.daysShort')[date.getDay()]}</span>
          <span className="flex-1 text-sm text-on-surface-variant">{shortDate(date)}</span>
          {slots.length > 0 && (
            <Pill color="bg-primary/10 text-primary">
              {t(slots.length > 1 ? 'mealPlanner.meals' : 'mealPlanner.oneMeal', {
                n: slots.length,
              })}
            </Pill>
          )}
          <Icon name={isOpen ? 'expand_less' : 'expand_more'} className="text-on-surface-variant" />
        </span>
        {!isOpen && (
          <span className="block truncate text-sm text-on-surface-variant">
            {summary || t('mealPlanner.noMeals')}
          </span>
        )}
      </button>
      <Collapse isOpen={isOpen}>
        {meals.map(({ type, label, title }) => (
          <button
            key={type}
            type="button"
            onClick={() => onPick(type)}
            className="flex min-h-12 w-full items-center gap-2 border-t border-outline-variant/60 px-4 text-left text-sm text-on-surface-variant -outline-offset-2 hover:bg-surface-container"
          >
            <Icon name={MEAL_ICONS[type]} size={18} />
            <span className="w-20 shrink-0">{label}</span>
            <span
              className={`line-clamp-2 min-w-0 break-words ${title === undefined ? '' : 'font-semibold text-primary'}`}
            >
              {title ?? t('recipes.mealEmpty')}
            </span>
          </button>
        ))}
      </Collapse>
    </li>
  );
}
