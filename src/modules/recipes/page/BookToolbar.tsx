/*
 * Renders the toolbar of the recipe book: a search row with a settings button, and shortcuts to
 * the meal planner and the community. It keeps no state; the planner opens through a callback,
 * while the other two targets are routes.
 */
import { Link, useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { Icon } from '@/ui/Icon';
import { SearchRow, type SearchRowProps } from '../shared/SearchRow';

/**
 * Shared by a button and a link, so the two look alike and split the width evenly.
 */
const SHORTCUT =
  'flex min-h-12 flex-1 items-center justify-center gap-1.5 rounded-2xl bg-primary/10 px-2 text-sm font-semibold whitespace-nowrap text-primary transition hover:bg-primary/20 active:scale-[0.98]';

/**
 * Everything except `onOpenPlanner` goes on to SearchRow. `showFavorites` and `placeholder` are
 * set after the spread and so win over values from the caller.
 */
export function BookToolbar({
  onOpenPlanner,
  ...search
}: SearchRowProps & { onOpenPlanner: () => void }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  return (
    <div className="flex flex-col gap-3 lg:flex-row">
      <SearchRow {...search} showFavorites placeholder={t('recipes.searchPlaceholder')}>
        <HeaderActionButton
          icon="settings"
          label={t('recipesPage.settings')}
          onPress={() => void navigate('/settings/recipes')}
        />
      </SearchRow>
      <div className="flex flex-wrap gap-2 lg:w-80">
        <button type="button" onClick={onOpenPlanner} className={SHORTCUT}>
          <Icon name="calendar_month" size={20} />
          {t('recipes.mealPlan')}
        </button>
        <Link to="/recipes/explore" className={SHORTCUT}>
          <Icon name="public" size={20} />
          {t('recipes.community')}
        </Link>
      </div>
    </div>
  );
}
