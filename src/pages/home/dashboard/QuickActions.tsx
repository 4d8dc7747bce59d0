/*
 * Draws shortcuts for creating an expense, an event or a recipe. Each one links to its module's
 * page and hands over the name of a modal in the router state. Shortcuts whose path the caller's
 * canOpen refuses are left out, and with none left the empty grid hides itself.
 */
import { Link } from 'react-router';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';

/**
 * The path also serves as the React key, so two actions can't share one.
 */
const ACTIONS = [
  { label: 'dashboard.newExpense', icon: 'add_card', path: '/finance', openModal: 'transaction' },
  { label: 'dashboard.newEvent', icon: 'event', path: '/calendar', openModal: 'event' },
  { label: 'dashboard.newRecipe', icon: 'restaurant', path: '/recipes', openModal: 'recipe' },
] as const;

export function QuickActions({ canOpen }: { canOpen: (path: string) => boolean }) {
  const { t } = useTranslation();
  return (
    <div className="grid grid-cols-[repeat(auto-fit,minmax(5rem,1fr))] gap-3 empty:hidden">
      {ACTIONS.filter(({ path }) => canOpen(path)).map(({ label, icon, path, openModal }) => (
        <Link
          key={path}
          to={path}
          state={{ openModal }}
          className="control-card flex flex-col items-center gap-x-2 gap-y-1 px-1 py-3 text-center text-sm font-semibold transition hover:bg-surface-container active:scale-[0.98] sm:flex-row sm:justify-center"
        >
          <Icon name={icon} className="text-primary" />
          {t(label)}
        </Link>
      ))}
    </div>
  );
}
