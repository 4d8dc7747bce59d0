/*
 * Lays out a recipe's macros, ingredients and steps, with the figures scaled by a factor.
 * `RecipeBody` multiplies the macros itself and passes the factor on to `IngredientList` for the
 * amounts. The chosen tab belongs to the caller and matters only on narrow screens, where it
 * decides which `ListCard` is visible. `IngredientList` is exported and works on its own with a
 * factor of 1.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { Tabs } from '@/ui/Tabs';
import { scaleAmount } from '../rules/amounts';
import type { Recipe, RecipeIngredient } from '../rules/recipeMapping';
import { translateUnits } from '../rules/units';
import { Figures } from '../shared/Figures';

export type RecipeTab = 'ingredients' | 'preparation';

interface RecipeBodyProps {
  recipe: Pick<Recipe, 'macros' | 'ingredients' | 'prep_steps'>;
  /** What amounts and macros are multiplied by. */
  factor?: number;
  /** Adds the cell for fat, of which recipes have no value. */
  showFat?: boolean;
  tab: RecipeTab;
  onTabChange: (tab: RecipeTab) => void;
  /** Controls above the ingredients. */
  children?: ReactNode;
}

/** Two columns on wide screens. On narrow ones they dissolve into one, with a tab for each list. */
export function RecipeBody({
  recipe,
  factor = 1,
  showFat,
  tab,
  onTabChange,
  children,
}: RecipeBodyProps) {
  const { t } = useTranslation();
  const { macros, ingredients, prep_steps: steps } = recipe;
  // Null and 0 both give a dash, so a macro stored as 0 looks the same as an unknown one. Rounding
  // comes after the multiplication: 33 with a factor of 1.5 is 49.5 and shows as 50g.
  const scaled = (value: number | null, unit = '') =>
    value ? `${Math.round(value * factor)}${unit}` : '-';
  const figures = [
    { label: t('recipes.macroKcal'), value: scaled(macros.calories) },
    { label: t('recipes.macroProtein'), value: scaled(macros.protein, 'g') },
    { label: t('recipes.macroCarbs'), value: scaled(macros.carbs, 'g') },
    ...(showFat ? [{ label: t('recipesPage.fat'), value: '-' }] : []),
  ];

  // On narrow screens `contents` removes the boxes of both columns, so their children become items
  // of the one outer flex column. The cards then move behind the rest by `order-last`, which gives
  // the caller's controls, nutrition, tabs and the chosen list. From `md` on, the columns are real
  // boxes again and the tabs are hidden.
  return (
    <div className="flex flex-col gap-4 md:grid md:grid-cols-[5fr_6fr] md:items-start">
      <div className="contents min-w-0 flex-col gap-4 md:flex">
        {children}
        <ListCard
          icon="grocery"
          title={t('recipes.tabIngredients')}
          isChosen={tab === 'ingredients'}
        >
          {ingredients.length > 0 ? (
            <IngredientList ingredients={ingredients} factor={factor} />
          ) : (
            <p className="text-on-surface-variant">{t('recipes.noIngredients')}</p>
          )}
        </ListCard>
      </div>
      <div className="contents min-w-0 flex-col gap-4 md:flex">
        <section>
          <h3 className="mb-2 text-sm font-semibold max-md:hidden">
            {t('recipesPage.detail.nutrition')}
          </h3>
          <Figures figures={figures} />
        </section>
        <Tabs
          className="md:hidden"
          label={`${t('recipes.tabIngredients')} / ${t('recipes.tabPreparation')}`}
          tabs={[
            { value: 'ingredients', label: t('recipes.tabIngredients') },
            { value: 'preparation', label: t('recipes.tabPreparation') },
          ]}
          value={tab}
          onChange={onTabChange}
        />
        <ListCard
          icon="format_list_numbered"
          title={t('recipes.tabPreparation')}
          isChosen={tab === 'preparation'}
        >
          {steps.length === 0 && <p className="text-on-surface-variant">{t('recipes.noSteps')}</p>}
          <ol className="flex flex-col gap-3">
            {steps.map(({ instruction }, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a step is known by its place
              <li key={at} className="flex gap-3">
                <span className="flex size-7 shrink-0 items-center justify-center rounded-full bg-primary/10 text-sm font-bold text-primary">
                  {at + 1}
                </span>
                <span className="min-w-0 pt-0.5 whitespace-pre-line">{instruction}</span>
              </li>
            ))}
          </ol>
        </ListCard>
      </div>
    </div>
  );
}

interface ListCardProps {
  icon: string;
  title: string;
  /**
   * Has no effect from `md` on, where both cards are visible.
   */
  isChosen: boolean;
  children: ReactNode;
}

/**
 * Both cards are rendered all the time and the one not chosen is hidden by CSS alone, so no script
 * has to know the screen width. The heading is hidden on narrow screens, where the tab already
 * names the list; `aria-label` keeps the name for screen readers.
 */
function ListCard({ icon, title, isChosen, children }: ListCardProps) {
  return (
    <section
      // biome-ignore lint/a11y/noNoninteractiveTabindex: lets the keyboard scroll to the end of the list
      tabIndex={0}
      aria-label={title}
      className={`control-card p-4 max-md:order-last ${isChosen ? '' : 'max-md:hidden'}`}
    >
      <h3 className="mb-3 flex items-center gap-2 font-semibold max-md:hidden">
        <Icon name={icon} size={20} className="text-primary" />
        {title}
      </h3>
      {children}
    </section>
  );
}

interface IngredientListProps {
  ingredients: RecipeIngredient[];
  factor?: number;
}

/**
 * The amount is scaled first and its units are translated afterwards, so `scaleAmount` works on
 * the text as stored and not on one in the user's language. Names are shown as they are. The
 * caller deals with an empty list, which would leave an empty `ul` here.
 */
export function IngredientList({ ingredients, factor = 1 }: IngredientListProps) {
  const { t } = useTranslation();
  return (
    <ul className="-my-2 divide-y divide-outline-variant/60">
      {ingredients.map(({ name, amount }, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an ingredient may stand there twice
        <li key={at} className="flex justify-between gap-3 py-2">
          <span className="min-w-0">{name}</span>
          <span className="max-w-1/2 shrink-0 text-right font-semibold tabular-nums">
            {translateUnits(t, scaleAmount(amount, factor))}
          </span>
        </li>
      ))}
    </ul>
  );
}
