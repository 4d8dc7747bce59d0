import type { FocusTask } from '../focus/useFocusTimer';
import type { WorkspaceProject } from '../rules/projects';

/** What the page gives to each of its three views. */
export interface ViewProps {
  projects: WorkspaceProject[];
  onSelectProject: (project: WorkspaceProject) => void;
  onOpenPomodoro: (task: FocusTask) => void;
}

export type CardLinks = Omit<ViewProps, 'projects'>;
