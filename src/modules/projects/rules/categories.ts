/**
 * Gives the shape of a project category, the built-in categories, the icons to choose from and the
 * lookup from a project to its category. The lookup is handed its list, so it works the same for
 * built-in categories and for others.
 */
export interface ProjectCategory {
  id: string;
  name: string;
  icon: string;
  color: string;
}

export const DEFAULT_PROJECT_CATEGORIES = [
  {
    id: 'dev',
    name: 'Desarrollo',
    icon: 'code',
    color: 'bg-blue-500/10 text-blue-500 border-blue-500/20',
  },
  {
    id: 'design',
    name: 'Diseño',
    icon: 'palette',
    color: 'bg-purple-500/10 text-purple-500 border-purple-500/20',
  },
  {
    id: 'study',
    name: 'Estudio',
    icon: 'school',
    color: 'bg-emerald-500/10 text-emerald-500 border-emerald-500/20',
  },
  {
    id: 'business',
    name: 'Negocios',
    icon: 'rocket_launch',
    color: 'bg-amber-500/10 text-amber-500 border-amber-500/20',
  },
  {
    id: 'personal',
    name: 'Personal',
    icon: 'person',
    color: 'bg-rose-500/10 text-rose-500 border-rose-500/20',
  },
  {
    id: 'work',
    name: 'Trabajo',
    icon: 'work',
    color: 'bg-cyan-500/10 text-cyan-500 border-cyan-500/20',
  },
] as const satisfies ProjectCategory[];

/** The project editor offers the first eight. */
export const CATEGORY_ICONS = [
  'folder',
  'code',
  'palette',
  'school',
  'rocket_launch',
  'person',
  'work',
  'star',
  'terminal',
  'design_services',
  'science',
  'psychology',
  'lightbulb',
  'monitoring',
  'fitness_center',
  'laptop',
  'book',
  'draw',
  'shopping_bag',
  'home',
  'travel_explore',
  'build',
  'favorite',
  'verified',
] as const;

/**
 * Has no id and no colour, so a caller of resolveProjectCategory can count on a name and an icon
 * only.
 */
const GENERAL = { name: 'General', icon: 'folder' };

/**
 * Only the first tag counts. With the default list, an empty category and the tags ['design',
 * 'dev'] give 'Diseño'.
 */
export const resolveProjectCategory = (
  { category, tags }: { category: string; tags: string[] | null },
  categories: readonly ProjectCategory[],
) => categories.find(({ id }) => id === category || id === tags?.[0]) ?? GENERAL;
