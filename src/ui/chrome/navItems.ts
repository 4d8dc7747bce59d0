import { type Translate, useTranslation } from '@/core/texts';
import { usePinnedModules, useVisibleModules } from './modules';

export interface NavItem {
  id: string;
  path: string;
  /** Rendered filled on its own page. */
  icon: string;
  title?: string;
  label?: string;
}

/** Parts of a title, and what the bar has room to say instead. */
const shortLabels = [
  [/inicio|home|dashboard/, 'home'],
  [/finanz|finance/, 'finance'],
  [/calend|agenda/, 'calendar'],
  [/acad|univers/, 'academic'],
  [/proyect|project|tarea/, 'projects'],
  [/recet|recipe|nutri/, 'recipes'],
  [/fit|ejercic|gym/, 'fitness'],
  [/bienestar|selfcare|autocuid/, 'selfcare'],
] as const;

export function shortNavLabel(
  { title, label }: Pick<NavItem, 'title' | 'label'>,
  t: Translate,
): string {
  const text = (title || label || '').trim();
  const known = shortLabels.find(([parts]) => parts.test(text.toLowerCase()));
  return known ? t(`common.bars.short.${known[1]}`) : (text.split(/[\s&/]+/).find(Boolean) ?? '');
}

const HOME = '/dashboard';

/** The dashboard and the pinned modules that this user may open. */
export function useNavItems(): NavItem[] {
  const { t } = useTranslation();
  const visible = useVisibleModules();
  const { pinnedModules } = usePinnedModules();
  const shown = pinnedModules
    .flatMap((id) => visible.find((module) => module.id === id) ?? [])
    .map(({ path, icon, title }) => ({ id: path, path, icon, title }));
  return [{ id: HOME, path: HOME, icon: 'home', title: t('dashboard.title') }, ...shown];
}
