/*
 * Turns stored project and task rows into the projects the rest of the module works on.
 * joinProjects fills the gaps and narrows the values once, so progress, search and the due check
 * can read its result without testing each field again. None of these functions changes the rows
 * it is given.
 */
import type { Row } from '@/core/data/database.types';
import type { DayKey } from '@/core/dates';
import { finderOf } from '@/core/formats';
import { percentOf } from '@/core/numbers';
import {
  DEFAULT_PRIORITY,
  oneOf,
  PRIORITY_QUADRANTS,
  PROJECT_STATUSES,
  type PriorityQuadrant,
  type ProjectStatus,
  TASK_STAGES,
  type TaskStage,
} from './vocabulary';

export type ProjectRow = Row<'dev_projects'>;
export type TaskRow = Omit<Row<'dev_project_tasks'>, 'user_id'>;

export interface ProjectTask extends TaskRow {
  title: string;
  text: string;
  stage: TaskStage;
  priority: PriorityQuadrant;
  estimated_minutes: number;
  spent_minutes: number;
}

export interface WorkspaceProject extends ProjectRow {
  status: ProjectStatus;
  category: string;
  priority: PriorityQuadrant;
  tasks: ProjectTask[];
}

/** A task as a form holds it. Its id is made on the device, so saving it twice stores it once. */
export type TaskDraft = Pick<ProjectTask, 'id' | 'text' | 'stage' | 'priority'>;

export const DEFAULT_ESTIMATE = 25;

/**
 * The completed flag and the stage can each fill in for the other. Stage 'done' makes a task
 * completed, and a completed task without a known stage reads as 'done', but a known stage such as
 * 'review' stays as it is.
 */
function toTask(row: TaskRow): ProjectTask {
  // `||` lets an empty title fall through to the text; both fields then hold the same words.
  const text = row.title || row.text || '';
  return {
    ...row,
    text,
    title: text,
    completed: row.completed || row.stage === 'done',
    stage: oneOf(TASK_STAGES, row.stage, row.completed ? 'done' : 'todo'),
    priority: oneOf(PRIORITY_QUADRANTS, row.priority, DEFAULT_PRIORITY),
    estimated_minutes: row.estimated_minutes || DEFAULT_ESTIMATE,
    spent_minutes: row.spent_minutes ?? 0,
  };
}

const byAge = (one: { created_at: string }, other: { created_at: string }) =>
  Date.parse(one.created_at) - Date.parse(other.created_at);

/** Newest project first. Two devices may give their new tasks the same position: the older one leads. */
export function joinProjects(projects: ProjectRow[], tasks: TaskRow[]): WorkspaceProject[] {
  // Every project starts with an empty list, and a task whose project is not among them is
  // dropped.
  const tasksOf = new Map(projects.map(({ id }) => [id, [] as ProjectTask[]]));
  for (const task of tasks) tasksOf.get(task.project_id)?.push(toTask(task));
  return projects
    .map((row) => ({
      ...row,
      status: oneOf(PROJECT_STATUSES, row.status, 'Active'),
      category: row.category || row.tags?.[0] || 'dev',
      priority: oneOf(PRIORITY_QUADRANTS, row.priority, DEFAULT_PRIORITY),
      tasks: (tasksOf.get(row.id) ?? []).sort(
        (one, other) => one.position - other.position || byAge(one, other),
      ),
    }))
    .sort((one, other) => byAge(other, one));
}

export function projectProgress({ tasks }: WorkspaceProject) {
  const done = tasks.filter((task) => task.completed).length;
  const total = tasks.length;
  return { done, total, percent: percentOf(done, total) };
}

/** Without a category, all of them match. */
export function searchProjects(projects: WorkspaceProject[], search: string, category?: string) {
  // Title and description are both searched, and the category must match as well.
  const isFound = finderOf(search.trim());
  return projects.filter(
    (project) =>
      isFound(project.title, project.description) &&
      (!category || project.category === category || project.tags?.includes(category)),
  );
}

/**
 * Day keys are written as YYYY-MM-DD, so comparing them as strings follows the calendar. A project
 * due today counts; one without a date does not.
 */
export const dueProjects = (projects: WorkspaceProject[], today: DayKey) =>
  projects.filter(
    ({ status, due_date }) => status !== 'Completed' && due_date && due_date <= today,
  );
