/*
 * Shows one tile for each meal type of the day, with what was eaten or what the meal plan
 * suggests. MealsCard joins the logged meals with the plan and hands each tile its own pair. A
 * tile opens the editor through `onOpen`, or logs the planned meal directly through
 * AtePlannedButton, which then also marks it in the plan.
 */
import type { DayKey } from '@/core/dates';
import { showError, showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import {
  type MealType,
  PLANNER_MEAL_TYPES,
  type PlannedMeal,
  useTodayMealPlan,
  useToggleMealCompleted,
} from '@/modules/recipes';
import { IconButton } from '@/ui/IconButton';
import { IconTile } from '@/ui/IconTile';
import { PillButton } from '@/ui/PillButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { type Meal, useLogPlannedMeal } from '../data/meals';
import { extendStreak, reportFailure } from '../feedback';
import { ACCENTS, Card } from './Card';

const MEAL_ICONS: Record<MealType, string> = {
  breakfast: 'bakery_dining',
  lunch: 'lunch_dining',
  dinner: 'dinner_dining',
  snack: 'fastfood',
};

interface MealsCardProps {
  date: DayKey;
  /**
   * `data` and `isLoading` are both needed: the first tells whether "not recorded" may be said,
   * the second holds back the planned meal.
   */
  meals: { data: Meal[] | undefined; isLoading: boolean };
  /**
   * Without a meal the editor is asked for a new entry of this type.
   */
  onOpen: (type: MealType, meal?: Meal) => void;
}

export function MealsCard({ date, meals, onOpen }: MealsCardProps) {
  const { t } = useTranslation();
  const plan = useTodayMealPlan(date).data;
  return (
    <Card
      icon="restaurant"
      accent={ACCENTS.meal}
      title={t('selfcare.meals')}
      className="lg:col-span-2"
    >
      <ul className="grid grid-cols-1 gap-2 sm:grid-cols-2">
        {PLANNER_MEAL_TYPES.map((type) => {
          // Takes the first meal of the type; a tile has room for one.
          const meal = meals.data?.find((one) => one.type === type);
          // Until the meals are there, the planned one may have been logged already.
          const isOpen = !meal && !meals.isLoading;
          return (
            <MealTile
              key={type}
              type={type}
              date={date}
              meal={meal}
              isKnown={Boolean(meals.data)}
              slot={isOpen ? plan?.find((one) => one.meal_type === type) : undefined}
              onOpen={() => onOpen(type, meal)}
            />
          );
        })}
      </ul>
    </Card>
  );
}

interface MealTileProps {
  type: MealType;
  date: DayKey;
  meal: Meal | undefined;
  /** False while the day's meals haven't been read. */
  isKnown: boolean;
  /**
   * Set only when nothing is logged for this type and the plan has a meal for it. It brings the
   * two buttons below the text.
   */
  slot: PlannedMeal | undefined;
  onOpen: () => void;
}

function MealTile({ type, date, meal, isKnown, slot, onOpen }: MealTileProps) {
  const { t } = useTranslation();
  // `||` lets an empty recipe title fall back too. Without a slot this stays undefined, and the
  // tile goes on to "not recorded", or to a dash while the meals are unknown.
  const planned =
    slot &&
    t('selfcarePage.meals.planned', {
      title: slot.recipe?.title || t('selfcarePage.meals.suggested'),
    });
  return (
    <li className="space-y-2 rounded-xl bg-surface-container p-3">
      <div className="flex flex-wrap items-center justify-end gap-3">
        <IconTile
          icon={MEAL_ICONS[type]}
          color={meal ? 'bg-primary/15 text-primary' : 'bg-surface text-on-surface-variant'}
        />
        <div className="min-w-0 flex-1 basis-20">
          <h3 className="text-sm font-semibold">{t(`selfcare.${type}`)}</h3>
          <p className={`line-clamp-2 text-sm ${meal ? '' : 'text-on-surface-variant'}`}>
            {meal?.content ?? planned ?? (isKnown ? t('selfcare.notRecorded') : '–')}
          </p>
        </div>
        <IconButton
          icon={meal ? 'edit' : 'add'}
          size={20}
          variant={meal ? 'plain' : 'tonal'}
          label={t(`selfcarePage.meals.${meal ? 'edit' : 'add'}`)}
          aria-description={t(`selfcare.${type}`)}
          onPress={onOpen}
        />
      </div>
      {slot && (
        <div className="flex gap-2">
          <AtePlannedButton key={slot.id} type={type} date={date} slot={slot} />
          <PillButton tone="outlined" onClick={onOpen}>
            {t('selfcarePage.meals.other')}
          </PillButton>
        </div>
      )}
    </li>
  );
}

/**
 * Here the slot is required, since the tile draws the button only when it has one.
 */
interface AtePlannedProps extends Pick<MealTileProps, 'type' | 'date'> {
  slot: PlannedMeal;
}

/**
 * The tile keys this button by slot id, so another planned meal starts with a fresh button and not
 * with the running state of the last.
 */
function AtePlannedButton({ type, date, slot }: AtePlannedProps) {
  const { t } = useTranslation();
  const logMeal = useLogPlannedMeal();
  const markEaten = useToggleMealCompleted();
  const { run, isRunning } = useRunOnce(reportFailure);

  // The order matters: the streak and the toast wait until the meal is stored, and a failure there
  // ends the function and goes to `reportFailure`. Marking the plan comes last and catches its own
  // error. The meal is logged by then, so the user only hears that the plan wasn't marked.
  const log = async () => {
    // The same title goes into the stored text and the toast, so both name the dish alike.
    const title = slot.recipe?.title || t('selfcarePage.meals.plannedRecipe');
    const content = t('selfcarePage.meals.fromPlan', { title });
    await logMeal.mutateAsync({ slotId: slot.id, type, content, meal_date: date });
    extendStreak(date);
    showToast({ message: t('selfcarePage.meals.logged', { title }), icon: 'restaurant' });
    await markEaten
      .mutateAsync({ slotId: slot.id, isCompleted: true })
      .catch(() => showError(t('selfcarePage.meals.notMarked')));
  };

  return (
    <PillButton
      icon="check"
      tone="filled"
      className="flex-1"
      disabled={isRunning}
      onClick={() => void run(log)}
    >
      {t('selfcarePage.meals.atePlanned')}
    </PillButton>
  );
}
