/*
 * Offers recipes as cards in a strip that scrolls sideways, with `recipesFor` choosing them by
 * meal type and search text. Cards are rendered in portions, and more follow as the end of the
 * strip comes near. Choosing a card marks it here and hands the recipe to the parent, which
 * decides what to take from it.
 */
import { useMemo, useState } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '@/core/texts';
import {
  type MealType,
  type Recipe,
  translateRecipeCategory,
  usePublicRecipes,
  useRecipes,
} from '@/modules/recipes';
import { Icon } from '@/ui/Icon';
import { SearchInput } from '@/ui/SearchInput';
import { recipesFor } from '../rules/meals';

/** The community has no end; more cards are added as the strip is scrolled. */
const CARDS_AT_ONCE = 30;

interface RecipeStripProps {
  type: MealType;
  onChoose: (recipe: Pick<Recipe, 'title' | 'macros'>) => void;
}

/** The user's own recipes, then the community's. */
export function RecipeStrip({ type, onChoose }: RecipeStripProps) {
  const { t } = useTranslation();
  // Undefined until the recipes have been read. Either list then counts as empty, so one can
  // already be shown while the other is loading.
  const own = useRecipes().data;
  const shared = usePublicRecipes().data;
  const [search, setSearch] = useState('');
  // Only marks the card. Changing the draft by hand afterwards doesn't remove the mark.
  const [chosenId, setChosenId] = useState<string>();
  // Keeps its size when the type or the search changes. A count beyond the end does no harm, as
  // `slice(0, 60)` of 12 recipes gives 12.
  const [cards, setCards] = useState(CARDS_AT_ONCE);
  // Scrolling and choosing change only `cards` and `chosenId`, so those renders reuse the list.
  // The two sources are joined inside the callback, because a new array among the dependencies
  // would defeat the memo.
  const recipes = useMemo(
    () => recipesFor([...(own ?? []), ...(shared ?? [])], type, search),
    [own, shared, type, search],
  );

  return (
    <div className="space-y-2">
      <div className="flex items-center justify-between gap-3 text-sm font-medium">
        <h3 className="text-on-surface-variant">{t('selfcare.fromRecipeBook')}</h3>
        <Link replace to="/recipes" className="-my-3 flex min-h-11 items-center text-primary">
          {t('common.viewAll')}
        </Link>
      </div>
      <SearchInput
        placeholder={t('selfcarePage.meals.search')}
        value={search}
        onChange={setSearch}
      />
      {recipes.length === 0 ? (
        <p className="rounded-xl bg-surface-container p-4 text-center text-sm text-on-surface-variant">
          {t(`selfcarePage.meals.${search ? 'noMatches' : 'noRecipes'}`)}
        </p>
      ) : (
        <div
          onScroll={({ currentTarget: { scrollLeft, scrollWidth, clientWidth } }) => {
            // Measures from the visible left edge to the end of the strip. At a width of 400, a
            // scroll width of 4600 and a position of 3500, 1100 is less than 1200, so 30 cards
            // become 60. Several events before the next render set the same count, since they all
            // read the same `cards`.
            if (scrollWidth - scrollLeft < 3 * clientWidth) setCards(cards + CARDS_AT_ONCE);
          }}
          className="-mx-5 flex gap-2 overflow-x-auto overscroll-x-contain px-5 py-1"
        >
          {recipes.slice(0, cards).map((recipe) => (
            <button
              key={recipe.id}
              type="button"
              aria-pressed={recipe.id === chosenId}
              onClick={() => {
                // Kept by id, so the mark stays on the right recipe when a search reorders or
                // shortens the strip.
                setChosenId(recipe.id);
                onChoose(recipe);
              }}
              className="flex w-36 shrink-0 flex-col gap-1 rounded-xl border border-outline-variant p-3 text-left transition-colors hover:bg-surface-container aria-pressed:border-primary aria-pressed:bg-primary/10"
            >
              <span className="flex items-center justify-between text-xs font-semibold text-primary">
                <Icon name="restaurant" size={18} />
                {recipe.macros.calories ? `${recipe.macros.calories} kcal` : null}
              </span>
              <span className="line-clamp-2 text-sm font-semibold">{recipe.title}</span>
              <span className="mt-auto truncate text-xs text-on-surface-variant uppercase">
                {translateRecipeCategory(t, recipe.category)}
              </span>
            </button>
          ))}
        </div>
      )}
    </div>
  );
}
