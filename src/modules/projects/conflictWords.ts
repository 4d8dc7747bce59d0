/*
 * Tells the offline conflict code how to name the fields of projects and their tasks. An entry is
 * either a text key for the label, or a pair of that key and a function that turns the stored code
 * into words.
 */
import type { ConflictWords } from '@/core/offline/names';
import { usePreferencesStore } from '@/core/preferences';
import type { Translate } from '@/core/texts';
import type { PriorityQuadrant, ProjectStatus, TaskStage } from './rules/vocabulary';

/**
 * Shared by both tables. It stands outside the checked object, so it needs `as const` to stay a
 * pair and its own parameter types.
 */
const priority = [
  'projectsPage.priority',
  (t: Translate, code: PriorityQuadrant) => t(`projectsPage.priorities.${code}`),
] as const;

export default {
  dev_projects: {
    title: 'projectsPage.editor.name',
    description: 'projects.description',
    category: [
      'projectsPage.category.label',
      (t, id: 'dev') => {
        // Read through `getState`, since this runs as a plain function where no hook may be
        // called.
        const { project_custom_categories: own } = usePreferencesStore.getState().preferences;
        // The user's own categories come first: `custom_17` gives the name stored with it, while
        // `dev`, absent from that list, gets its translated name.
        return (
          own?.find((category) => category.id === id)?.name ?? t(`projectsPage.categories.${id}`)
        );
      },
    ],
    status: ['projects.status', (t, code: ProjectStatus) => t(`projectsPage.statuses.${code}`)],
    priority,
  },
  dev_project_tasks: {
    stage: [
      'projectsPage.overview.stage',
      (t, code: TaskStage) => t(`projectsPage.stages.${code}`),
    ],
    priority,
  },
} satisfies ConflictWords;
