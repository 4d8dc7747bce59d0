/**
 * Holds the values a status, stage, priority and view can have, derives their types from the
 * arrays, and converts between status and stage. The order of the arrays matters, because choices
 * and boards are built by mapping over them.
 */
export const PROJECT_STATUSES = ['Active', 'Backlog', 'Completed'] as const;
export const TASK_STAGES = ['backlog', 'todo', 'in_progress', 'review', 'done'] as const;
export const PRIORITY_QUADRANTS = [
  'urgent_important',
  'not_urgent_important',
  'urgent_not_important',
  'not_urgent_not_important',
] as const;
export const VIEW_MODES = ['list', 'kanban', 'eisenhower'] as const;

export type ProjectStatus = (typeof PROJECT_STATUSES)[number];
export type TaskStage = (typeof TASK_STAGES)[number];
export type PriorityQuadrant = (typeof PRIORITY_QUADRANTS)[number];
export type ViewMode = (typeof VIEW_MODES)[number];

export const DEFAULT_PRIORITY: PriorityQuadrant = 'not_urgent_important';

/** The columns are plain text, so a stored value may be none of the known ones. */
export const oneOf = <Value>(known: readonly Value[], stored: unknown, fallback: Value) =>
  known.includes(stored as Value) ? (stored as Value) : fallback;

export function statusForStage(stage: TaskStage): ProjectStatus {
  if (stage === 'backlog') return 'Backlog';
  return stage === 'done' ? 'Completed' : 'Active';
}

export function stageForStatus(status: ProjectStatus): TaskStage {
  if (status === 'Backlog') return 'backlog';
  return status === 'Completed' ? 'done' : 'todo';
}

/**
 * Counted in code points after trimming, so an emoji made of one surrogate pair uses up one, not
 * two.
 */
const TEXT_LIMITS = { title: 150, description: 1000, category: 50 };

/** Counts whole characters: the database refuses half of an emoji. */
export const cutText = (text: string, kind: keyof typeof TEXT_LIMITS = 'title') =>
  [...text.trim()].slice(0, TEXT_LIMITS[kind]).join('');
