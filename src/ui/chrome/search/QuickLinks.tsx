/*
 * Offers shortcuts to the modules, limited to those that are open to this user. A click passes the
 * module's path to onChoose and does nothing else, so navigating and closing the search are left
 * to the caller.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '../../Icon';
import { useOpenModules } from '../modules';

/**
 * Each id serves as the module's id in the check, as its path and as part of its text keys, so
 * "finance" leads to "/finance" and "search.modules.finance.name". The constant assertion keeps
 * the ids as literal types, which those typed uses rely on. The order here is the order on screen.
 */
const quickLinks = [
  { id: 'finance', icon: 'payments' },
  { id: 'projects', icon: 'assignment' },
  { id: 'calendar', icon: 'calendar_today' },
  { id: 'recipes', icon: 'restaurant_menu' },
  { id: 'fitness', icon: 'fitness_center' },
  { id: 'academic', icon: 'school' },
  { id: 'selfcare', icon: 'spa' },
] as const;

export function QuickLinks({ onChoose }: { onChoose: (path: string) => void }) {
  const { t } = useTranslation();
  const isOpen = useOpenModules();
  return (
    <section>
      <h2 className="pt-1 pb-3 text-sm font-semibold text-on-surface-variant">
        {t('search.links')}
      </h2>
      <div className="grid gap-2 sm:grid-cols-2">
        {quickLinks
          .filter(({ id }) => isOpen(id))
          .map(({ id, icon }) => (
            <button
              key={id}
              type="button"
              onClick={() => onChoose(`/${id}`)}
              className="flex min-h-14 items-center gap-3 rounded-2xl border border-outline-variant/60 p-3 text-left transition-colors hover:bg-surface-container"
            >
              <span className="flex size-10 shrink-0 items-center justify-center rounded-xl bg-primary/15 text-primary">
                <Icon name={icon} size={20} />
              </span>
              <span className="min-w-0">
                <span className="block font-semibold">{t(`search.modules.${id}.name`)}</span>
                <span className="block truncate text-sm text-on-surface-variant">
                  {t(`search.modules.${id}.about`)}
                </span>
              </span>
            </button>
          ))}
      </div>
    </section>
  );
}
