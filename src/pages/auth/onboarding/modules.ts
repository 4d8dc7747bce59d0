/*
 * Holds the fixed list of modules as plain data, with the icon, the text key and the colour name
 * for each. The order of the array carries meaning, so moving an entry is a visible change.
 */
import type { ModuleId } from '@/core/system/settings';
import type { TextKey } from '@/core/texts';

interface ModuleCard {
  /**
   * The type ties each entry to a module that the settings know, so a misspelt id fails to
   * compile.
   */
  id: ModuleId;
  icon: string;
  name: TextKey;
  /** A name that the palette knows. */
  colour: string;
}

/** The dashboard shows the chosen ones in this order. */
export const moduleCards: ModuleCard[] = [
  { id: 'finance', icon: 'payments', name: 'dashboard.moduleFinance', colour: 'emerald' },
  { id: 'projects', icon: 'assignment', name: 'dashboard.moduleProjects', colour: 'blue' },
  { id: 'calendar', icon: 'calendar_month', name: 'dashboard.moduleCalendar', colour: 'indigo' },
  { id: 'fitness', icon: 'fitness_center', name: 'dashboard.moduleFitness', colour: 'amber' },
  { id: 'recipes', icon: 'restaurant_menu', name: 'dashboard.moduleRecipes', colour: 'orange' },
  { id: 'academic', icon: 'school', name: 'dashboard.moduleAcademic', colour: 'purple' },
  { id: 'selfcare', icon: 'spa', name: 'dashboard.moduleSelfCare', colour: 'rose' },
];
