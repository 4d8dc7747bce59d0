/*
 * Chooses between the card of today's meals and a single suggested recipe, depending on whether
 * any meal with a recipe is planned today. The suggestion comes from the book and the saved diet,
 * and tapping it reports the recipe's id through onSelect.
 */
import { type Ref, useMemo, useState } from 'react';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useTodayMealPlan } from '../data/mealPlan';
import { pickSuggestionOfTheDay } from '../rules/book';
import type { Recipe } from '../rules/recipeMapping';
import { TodayMealsCard } from './TodayMealsCard';

interface TodayProps {
  book: Recipe[];
  onSelect: (id: string) => void;
  onOpenPlanner: () => void;
}

/** Today's meals, or a suggestion while none are planned. */
export function Today({ book, onSelect, onOpenPlanner }: TodayProps) {
  const plan = useTodayMealPlan();
  // A slot without a recipe id doesn't count as a meal. Until the plan has data the list is empty,
  // so the suggestion shows then as well.
  const meals = plan.data?.filter((meal) => meal.recipe_id) ?? [];
  // This hook has to run before the early return to keep the hook order stable. It follows the
  // meal count, and its ref goes to the suggestion button.
  const suggestion = useFocusAfterRemoval<HTMLButtonElement>(meals.length);
  if (meals.length > 0) {
    return <TodayMealsCard meals={meals} onSelect={onSelect} onOpenPlanner={onOpenPlanner} />;
  }
  return <SuggestionCard ref={suggestion} book={book} onSelect={onSelect} />;
}

interface SuggestionCardProps extends Omit<TodayProps, 'onOpenPlanner'> {
  ref: Ref<HTMLButtonElement>;
}

function SuggestionCard({ ref, book, onSelect }: SuggestionCardProps) {
  const { t } = useTranslation();
  const diet = usePreferencesStore(({ preferences }) => preferences.recipes_diet);
  // The date is taken once per mount, since a new Date on each render would defeat the memo below.
  const [now] = useState(() => new Date());
  const suggestion = useMemo(() => pickSuggestionOfTheDay(book, diet, now), [book, diet, now]);
  // An empty pick leaves the place blank.
  if (!suggestion) return null;
  return (
    <button
      ref={ref}
      type="button"
      onClick={() => onSelect(suggestion.id)}
      className="control-card flex items-center gap-3 p-3 pr-4 text-left transition hover:border-primary/50"
    >
      <IconTile icon="lightbulb" color="bg-warning/15 text-warning" />
      <span className="min-w-0 flex-1">
        <span className="block text-sm text-on-surface-variant">
          {t('recipes.suggestionLabel')}
        </span>
        <span className="line-clamp-2 font-semibold break-words">{suggestion.title}</span>
      </span>
      <Icon name="arrow_forward" size={20} className="text-on-surface-variant" />
    </button>
  );
}
