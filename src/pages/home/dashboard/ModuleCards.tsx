/*
 * Shows the modules chosen for the dashboard as a grid of links and lets the user add or remove
 * them. The choice lives in the preferences store; what is drawn is its overlap with the modules
 * the user may open. Adding goes through a sheet that loads on demand and removing through a
 * confirmation, and both write a whole new list back to the store. Until the preferences are known
 * a fallback takes the grid's place, so an unloaded choice isn't mistaken for an empty one.
 */
import { Link } from 'react-router';
import { usePreferencesStore } from '@/core/preferences';
import type { ModuleId } from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import type { ModuleEntry } from '@/ui/chrome/modules';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { QueryFallback } from '@/ui/ListState';
import { lazySheet } from '@/ui/lazySheet';
import { useSheet } from '@/ui/useSheet';

/**
 * The import runs inside the callback, which keeps the sheet's code out of this module's own
 * bundle until it is asked for.
 */
const AddModuleModal = lazySheet(async () => (await import('./AddModuleModal')).AddModuleModal);

/**
 * Typed as a full Record, so a new ModuleId fails to compile until it has a tint.
 */
const TINTS: Record<ModuleId, string> = {
  finance: 'text-emerald-500',
  projects: 'text-blue-500',
  calendar: 'text-indigo-500',
  fitness: 'text-amber-500',
  recipes: 'text-orange-500',
  academic: 'text-purple-500',
  selfcare: 'text-rose-500',
};

/** `modules` are those that the user may open; the stored choice keeps the others too. */
export function ModuleCards({ modules }: { modules: ModuleEntry[] }) {
  const { t } = useTranslation();
  const chosen = usePreferencesStore(({ preferences }) => preferences.dashboard_modules);
  const { known, loading, userId, fetchPreferences, updatePreferences } = usePreferencesStore();
  const [isAdding, openAdd, closeAdd] = useSheet();
  // Holds the id of the module waiting for confirmation; undefined means that no removal is being
  // asked about.
  const [leaving, askRemoval, closeRemoval] = useSheet<ModuleId>();
  // The cards follow the order of modules, not the order in which they were chosen.
  const activeModules = modules.filter(({ id }) => chosen.includes(id));

  const add = (id: ModuleId) => {
    // Builds on chosen and not on activeModules, or modules hidden at the moment would be lost.
    // With finance and fitness stored and fitness hidden, adding recipes stores finance, fitness
    // and recipes. The sheet closes without waiting for the update.
    void updatePreferences({ dashboard_modules: [...chosen, id] });
    closeAdd();
  };
  const remove = () => {
    // Filters the full stored list for the same reason: only the confirmed id goes, and hidden
    // choices stay.
    void updatePreferences({ dashboard_modules: chosen.filter((id) => id !== leaving) });
    closeRemoval();
  };

  return (
    <section>
      <h2 className="mb-3 text-lg font-bold">{t('dashboard.myModules')}</h2>
      {!known ? (
        <QueryFallback
          query={{
            isPending: loading,
            fetchStatus: 'idle',
            // The store isn't a query, so its loading flag and fetch function are put into the
            // shape the fallback expects.
            refetch: () => fetchPreferences(userId),
          }}
        />
      ) : activeModules.length === 0 ? (
        <EmptyState
          icon="dashboard_customize"
          title={t('dashboard.startAdding')}
          retryText={t('dashboard.addModuleBtn')}
          onRetry={() => openAdd(true)}
        />
      ) : (
        <ul className="grid auto-rows-fr grid-cols-[repeat(auto-fill,minmax(max(8rem,40%),1fr))] gap-3 md:grid-cols-3">
          {activeModules.map((module) => (
            <ModuleCard key={module.id} {...module} onDelete={() => askRemoval(module.id)} />
          ))}
          <li>
            <button
              type="button"
              onClick={() => openAdd(true)}
              className="flex size-full flex-col items-center justify-center gap-1 rounded-2xl border-2 border-dashed border-outline-variant p-4 text-sm font-semibold whitespace-pre-line text-on-surface-variant transition hover:bg-surface-container active:scale-[0.98]"
            >
              <Icon name="add" />
              {t('dashboard.addModule')}
            </button>
          </li>
        </ul>
      )}
      {isAdding && (
        <AddModuleModal
          availableModules={modules.filter(({ id }) => !chosen.includes(id))}
          onAddModule={add}
          onClose={closeAdd}
        />
      )}
      <ConfirmationModal
        isOpen={leaving !== undefined}
        title={t('dashboard.removeModule')}
        message={t('dashboard.confirmRemove')}
        onConfirm={remove}
        onClose={closeRemoval}
      />
    </section>
  );
}

/**
 * The remove button is a sibling of the link and not its child, so pressing it doesn't open the
 * module. On large screens with a fine pointer it stays transparent until the card is hovered or
 * holds the focus.
 */
function ModuleCard({ id, icon, title, path, onDelete }: ModuleEntry & { onDelete: () => void }) {
  const { t } = useTranslation();
  return (
    <li className="group relative">
      <Link
        to={path}
        className="control-card flex h-full min-h-32 flex-col justify-between gap-4 p-4 font-semibold wrap-anywhere transition hover:bg-surface-container active:scale-[0.98]"
      >
        <span
          className={`flex size-11 items-center justify-center rounded-xl bg-current/15 ${TINTS[id]}`}
        >
          <Icon name={icon} />
        </span>
        {title}
      </Link>
      <IconButton
        icon="close"
        size={18}
        label={`${t('dashboard.removeModule')}: ${title}`}
        onPress={onDelete}
        className="absolute top-1 right-1 lg:pointer-fine:not-group-focus-within:not-group-hover:opacity-0"
      />
    </li>
  );
}
