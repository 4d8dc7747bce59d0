/*
 * Shows the meal plan of one week as a list of day cards, with controls for the period, generating
 * meals and the shopping list. The Monday from usePeriod keys both the plan and the shopping
 * ticks, so changing the week switches the two together. Slots carry only recipe ids and are
 * matched here with the book. Generating covers all weeks of the period, while the day list and
 * shopping list cover just the week shown.
 */
import { useMemo, useState } from 'react';
import { addDays, toDayKey } from '@/core/dates';
import { toggled } from '@/core/lists';
import { useTranslation } from '@/core/texts';
import { QueryFallback } from '@/ui/ListState';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SettingsCard } from '@/ui/SettingsCard';
import { SettingsSwitch } from '@/ui/SettingsSwitch';
import { Sheet } from '@/ui/Sheet';
import { useSheet } from '@/ui/useSheet';
import { useMealPlan } from '../data/mealPlan';
import { useShoppingTicks } from '../data/shoppingTicks';
import { dayIndexOf, type MealType, WEEK_DAY_INDEXES, weekRange } from '../rules/meals';
import type { Recipe } from '../rules/recipeMapping';
import { GenerateButton } from './GenerateButton';
import { MealSlotPicker } from './MealSlotPicker';
import { PeriodPicker } from './PeriodPicker';
import { PlannerDayCard } from './PlannerDayCard';
import { ShoppingListSheet } from './ShoppingListSheet';
import { usePeriod } from './usePeriod';

interface MealPlannerModalProps {
  book: Recipe[];
  onClose: () => void;
}

export function MealPlannerModal({ book, onClose }: MealPlannerModalProps) {
  const { t } = useTranslation();
  const period = usePeriod();
  const { monday } = period;
  const plan = useMealPlan(toDayKey(monday));
  // Starts with today's weekday open. The indexes aren't tied to a date, so the same weekdays stay
  // open when another week is chosen.
  const [openDays, setOpenDays] = useState(() => [dayIndexOf(new Date())]);
  const [withCommunity, setWithCommunity] = useState(false);
  const [ticked, setTicked] = useShoppingTicks(toDayKey(monday));
  // Remembers just the place, not the slot. The slot is looked up again on each render, so the
  // open picker follows changes in the plan.
  const [target, pickFor, closePicker] = useSheet<{ day: number; mealType: MealType }>();
  const [isShopping, setShopping, closeShopping] = useSheet();

  // The key type admits null so that a slot without a recipe can be looked up directly; it simply
  // finds nothing. The map is rebuilt only when the book changes.
  const recipes = useMemo(
    () => new Map<string | null, Recipe>(book.map((recipe) => [recipe.id, recipe])),
    [book],
  );
  // Empty until the plan has data, which also keeps the shopping button disabled.
  const slots = plan.data ?? [];
  // Days are counted from Monday as 0, which is why adding the index to monday gives the date of
  // the card.
  const slotsOf = (day: number) => slots.filter((slot) => slot.day_of_week === day);
  // A slot whose recipe isn't in the book adds an empty list and so drops out. Repeats are kept:
  // slots with A, A and an unknown id give A twice, so the shopping list receives both.
  const meals = slots.flatMap((slot) => recipes.get(slot.recipe_id) ?? []);
  // Comparing lengths is enough as long as no day is listed twice. After expanding all, openDays
  // is the shared WEEK_DAY_INDEXES itself, so it must never be changed in place.
  const areAllOpen = openDays.length === WEEK_DAY_INDEXES.length;

  return (
    <Sheet
      tall
      wide
      title={t(period.mode === 'weekly' ? 'recipes.mealPlanTitle' : 'mealPlanner.monthlyTitle')}
      onClose={onClose}
    >
      <PeriodPicker period={period} />
      <SettingsCard>
        <SettingsSwitch
          icon="public"
          title={t('mealPlanner.community')}
          checked={withCommunity}
          onChange={setWithCommunity}
        />
      </SettingsCard>
      <div className="flex flex-wrap gap-2 text-sm *:flex-[1_1_9.5rem] *:px-3">
        <GenerateButton book={book} weeks={period.weeks} withCommunity={withCommunity} />
        <PrimaryButton
          variant="secondary"
          icon="shopping_cart"
          disabled={meals.length === 0}
          onClick={() => setShopping(true)}
        >
          {t('recipes.shoppingListBtn')}
        </PrimaryButton>
      </div>
      <div className="-mb-2 flex flex-wrap items-center justify-between">
        <h3 className="text-sm font-semibold text-on-surface-variant">
          {t('mealPlanner.days', { range: weekRange(monday) })}
        </h3>
        <PillButton tone="plain" onClick={() => setOpenDays(areAllOpen ? [] : WEEK_DAY_INDEXES)}>
          {t(areAllOpen ? 'mealPlanner.collapseAll' : 'mealPlanner.expandAll')}
        </PillButton>
      </div>
      {plan.data ? (
        <ul className="flex flex-col gap-2">
          {WEEK_DAY_INDEXES.map((day) => (
            <PlannerDayCard
              key={day}
              date={addDays(monday, day)}
              slots={slotsOf(day)}
              recipes={recipes}
              isOpen={openDays.includes(day)}
              onToggle={() => setOpenDays(toggled(openDays, day))}
              onPick={(mealType) => pickFor({ day, mealType })}
            />
          ))}
        </ul>
      ) : (
        <QueryFallback query={plan} />
      )}
      {target && (
        <MealSlotPicker
          book={book}
          date={addDays(monday, target.day)}
          mealType={target.mealType}
          slot={slotsOf(target.day).find((slot) => slot.meal_type === target.mealType)}
          onClose={closePicker}
        />
      )}
      {isShopping && (
        <ShoppingListSheet
          meals={meals}
          monday={monday}
          ticked={ticked}
          onTick={setTicked}
          onClose={closeShopping}
        />
      )}
    </Sheet>
  );
}
