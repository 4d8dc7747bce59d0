import { usePreferencesStore } from '@/core/preferences';
import { roleNames, useModules, useUserRoles } from '@/core/settings';
import { useTranslation } from '@/core/texts';
import { useModuleCatalog, usePinnedModules } from './modules';

export interface NavItem {
  id: string;
  path: string;
  /** Drawn filled on its own page. */
  icon: string;
  title?: string;
  label?: string;
}

/** Parts of a title, and what the bar has room to say instead. */
const shortLabels: [RegExp, string][] = [
  [/inicio|home|dashboard/, 'Inicio'],
  [/finanz|finance/, 'Finanzas'],
  [/calend|agenda/, 'Calendario'],
  [/acad|univers/, 'Académico'],
  [/proyect|project|tarea/, 'Proyectos'],
  [/recet|recipe|nutri/, 'Recetas'],
  [/fit|ejercic|gym/, 'Fitness'],
  [/bienestar|selfcare|autocuid/, 'Bienestar'],
];

export function shortNavLabel({ title, label }: Pick<NavItem, 'title' | 'label'>): string {
  const text = (title || label || '').trim();
  const known = shortLabels.find(([parts]) => parts.test(text.toLowerCase()));
  return known?.[1] ?? text.split(/[\s&/]+/).find(Boolean) ?? '';
}

const HOME = '/dashboard';

/** The dashboard and the pinned modules that this user may open. */
export function useNavItems(): NavItem[] {
  const { t } = useTranslation();
  const catalog = useModuleCatalog();
  const { pinnedModules } = usePinnedModules();
  const modules = useModules();
  const roles = useUserRoles(usePreferencesStore(({ userId }) => userId));

  const previews = roleNames(roles.data).some((name) => name === 'admin' || name === 'beta_tester');
  const switchedOff = modules.data?.filter((row) => !row.is_active).map(({ id }) => id) ?? [];
  const shown = pinnedModules
    .filter((id) => previews || !switchedOff.includes(id))
    .flatMap((id) => catalog.find((module) => module.id === id) ?? [])
    .map(({ path, icon, title }) => ({ id: path, path, icon, title }));
  return [{ id: HOME, path: HOME, icon: 'home', title: t('dashboard.title') }, ...shown];
}
