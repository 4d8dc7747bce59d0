/*
 * Lists the pages of the recipes module for the shell, with the text groups that go with each
 * page.
 */
import type { PageRoute } from '@/shell/pageRoute';

export default [
  {
    path: '/recipes',
    // The dynamic import stays inside a function, so the page's code is requested when `load` is
    // called and not along with this list.
    load: () => import('./RecipesPage'),
    texts: ['mealPlanner', 'publicRecipes', 'recipes', 'recipesPage', 'recipesPreferences'],
    module: 'recipes',
  },
  {
    path: '/recipes/explore',
    load: () => import('./PublicRecipes'),
    texts: ['myPublications', 'publicRecipes', 'recipes', 'recipesPage'],
    module: 'recipes',
  },
  {
    path: '/settings/recipes',
    load: () => import('./RecipesSettings'),
    texts: [
      'myPublications',
      'publicRecipes',
      'recipes',
      'recipesPage',
      'recipesPreferences',
      'recipesSettings',
    ],
    settingsRow: { label: 'settings.recipes', icon: 'restaurant_menu', order: 50 },
  },
] satisfies PageRoute[];
