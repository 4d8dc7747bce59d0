/*
 * Decides which modules of the app a user sees and which are pinned to the bottom bar. The catalog
 * supplies the translated entries in a fixed order, and the visible modules are that catalog
 * filtered by the settings and the user's roles. Pinned modules are kept apart from this as bare
 * ids in the preferences, so a pinned id may belong to a module that the user can't open, and
 * whoever shows pins has to match them with the visible ones.
 */
import { savePreferences, usePreferencesStore } from '@/core/preferences';
import { PINNED_LIMIT } from '@/core/preferences/document';
import {
  findModule,
  isModuleActive,
  type ModuleId,
  roleNames,
  useModules,
  useUserRoles,
} from '@/core/system/settings';
import { useTranslation } from '@/core/texts';

export interface ModuleEntry {
  id: ModuleId;
  icon: string;
  title: string;
  description: string;
  path: string;
}

/** Every module in the order in which people see them. The bar renders the icon of the open one filled. */
export function useModuleCatalog(): ModuleEntry[] {
  const { t } = useTranslation();
  return [
    {
      id: 'calendar',
      icon: 'calendar_today',
      title: t('dashboard.moduleCalendar'),
      description: t('dashboard.calendarDesc'),
      path: '/calendar',
    },
    {
      id: 'projects',
      icon: 'code',
      title: t('dashboard.moduleProjects'),
      description: t('dashboard.projectsDesc'),
      path: '/projects',
    },
    {
      id: 'fitness',
      icon: 'fitness_center',
      title: t('dashboard.moduleFitness'),
      description: t('dashboard.fitnessDesc'),
      path: '/fitness',
    },
    {
      id: 'finance',
      icon: 'payments',
      title: t('dashboard.moduleFinance'),
      description: t('dashboard.financesDesc'),
      path: '/finance',
    },
    {
      id: 'recipes',
      icon: 'restaurant_menu',
      title: t('dashboard.moduleRecipes'),
      description: t('dashboard.recipesDesc'),
      path: '/recipes',
    },
    {
      id: 'academic',
      icon: 'school',
      title: t('dashboard.moduleAcademic'),
      description: t('dashboard.academicDesc'),
      path: '/academic',
    },
    {
      id: 'selfcare',
      icon: 'self_improvement',
      title: t('dashboard.moduleSelfCare'),
      description: t('dashboard.moduleSelfCareDesc'),
      path: '/selfcare',
    },
  ];
}

/** Tells which modules this user is offered: admins and beta testers also see those that are switched off. */
export function useOpenModules(): (id: ModuleId) => boolean {
  // The settings and the roles come from separate queries, and the returned check uses whatever
  // both hold at this render.
  const { data } = useModules();
  const roles = useUserRoles(usePreferencesStore(({ userId }) => userId));
  const isPreviewer = roleNames(roles.data).some(
    (name) => name === 'admin' || name === 'beta_tester',
  );
  return (id) => isPreviewer || isModuleActive(findModule(data, id));
}

export function useVisibleModules(): ModuleEntry[] {
  const catalog = useModuleCatalog();
  const isOpen = useOpenModules();
  return catalog.filter(({ id }) => isOpen(id));
}

/** The modules a user keeps in the bottom bar. */
export function usePinnedModules() {
  const pinned = usePreferencesStore(({ preferences }) => preferences.bottom_nav_modules);

  const updatePinnedModules = (ids: unknown) => {
    // Anything but an array counts as an empty list and so removes all pins. The ids themselves
    // are not checked against the catalog.
    const kept: ModuleId[] = Array.isArray(ids) ? ids.slice(0, PINNED_LIMIT) : [];
    void savePreferences({ bottom_nav_modules: kept });
    // Sent without waiting for the save to finish, so a listener can't take the event as proof
    // that the preferences were stored.
    window.dispatchEvent(new Event('bottom_nav_updated'));
  };

  // Cut again on reading, so a stored list that is longer than the limit still shows only its
  // first entries.
  return { pinnedModules: pinned.slice(0, PINNED_LIMIT), updatePinnedModules };
}
