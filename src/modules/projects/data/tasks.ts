import { defineQuery, patchQuery, useUserMutation } from '@/core/data';
import { ownRows } from '@/core/data/ownRows';
import {
  DEFAULT_ESTIMATE,
  type ProjectTask,
  type TaskDraft,
  type TaskRow,
} from '../rules/projects';
import type { PriorityQuadrant, TaskStage } from '../rules/vocabulary';
import { unlessStored } from './unlessStored';

const COLUMNS =
  'id,project_id,title,text,completed,stage,priority,estimated_minutes,spent_minutes,due_date,position,created_at,updated_at';

export const taskRows = ownRows<'dev_project_tasks', TaskRow>('dev_project_tasks', {
  columns: COLUMNS,
});

const minuteRows = ownRows('dev_project_minutes');

export const tasksQuery = defineQuery('dev_project_tasks', (userId) => taskRows.list(userId), {
  // Tasks go and come back with their project.
  dependsOn: ['dev_projects', 'dev_project_minutes'],
});

export const patchTasks = (matches: (task: TaskRow) => boolean, changes: Partial<TaskRow>) =>
  patchQuery(tasksQuery, (tasks) =>
    tasks.map((task) => (matches(task) ? { ...task, ...changes } : task)),
  );

export const newTaskRows = (projectId: string, tasks: TaskDraft[], firstPosition = 0): TaskRow[] =>
  tasks.map(({ id, text, stage, priority }, index) => ({
    id,
    project_id: projectId,
    title: text,
    text: null,
    completed: stage === 'done',
    stage,
    priority,
    estimated_minutes: DEFAULT_ESTIMATE,
    spent_minutes: 0,
    due_date: null,
    position: firstPosition + index,
    created_at: new Date().toISOString(),
    updated_at: null,
  }));

interface TaskList {
  projectId: string;
  /** The list that the user started from. */
  seen: ProjectTask[];
  /** Those of an attempt that failed half way: some may be stored. */
  tried?: TaskDraft[];
  tasks: TaskDraft[];
}

function differenceOf({ projectId, seen, tried = [], tasks }: TaskList) {
  const isIn = (list: TaskDraft[], { id }: TaskDraft) => list.some((task) => task.id === id);
  const fresh = tasks.filter((task) => !isIn(seen, task));
  return {
    added: newTaskRows(projectId, fresh, (seen.at(-1)?.position ?? -1) + 1),
    removed: [...seen, ...tried].filter((task) => !isIn(tasks, task)).map(({ id }) => id),
  };
}

/**
 * Writes only what the user added to or removed from the list they saw. That list may be stale, and
 * rewriting it whole would drop or double what another tab or device has done since.
 */
export const useReplaceProjectTasks = () =>
  useUserMutation(
    async (userId, list: TaskList) => {
      const { added, removed } = differenceOf(list);
      // One by one: on a retry, a row that is already stored would have a whole batch refused.
      for (const row of added) await unlessStored(taskRows.insert(userId, row));
      for (const id of removed) await taskRows.remove(userId, id);
    },
    {
      optimistic(list) {
        const { added, removed } = differenceOf(list);
        const replaced = new Set([...removed, ...added.map(({ id }) => id)]);
        return [
          patchQuery(tasksQuery, (rows) => [
            ...rows.filter(({ id }) => !replaced.has(id)),
            ...added,
          ]),
        ];
      },
    },
  );

function useTaskChange<Input extends { taskId: string }>(
  toChanges: (input: Input) => Partial<TaskRow>,
) {
  return useUserMutation(
    (userId, input: Input) => taskRows.update(userId, { ...toChanges(input), id: input.taskId }),
    { optimistic: (input) => [patchTasks(({ id }) => id === input.taskId, toChanges(input))] },
  );
}

export const useUpdateTaskStage = () =>
  useTaskChange(({ stage }: { taskId: string; stage: TaskStage }) => ({
    stage,
    completed: stage === 'done',
  }));

export const useUpdateTaskPriority = () =>
  useTaskChange(({ priority }: { taskId: string; priority: PriorityQuadrant }) => ({ priority }));

interface FocusPeriod {
  /** Kept over a retry: a write that reported a failure may have been stored all the same. */
  id: string;
  taskId: string;
  minutes: number;
}

/** The database adds them to the task's total, which another device may have changed. */
export const useAddTaskFocusMinutes = () =>
  useUserMutation(
    (userId, { id, taskId, minutes }: FocusPeriod) =>
      unlessStored(minuteRows.insert(userId, { id, task_id: taskId, minutes })),
    {
      optimistic: ({ taskId, minutes }) => [
        patchQuery(tasksQuery, (tasks) =>
          tasks.map((task) =>
            task.id === taskId
              ? { ...task, spent_minutes: (task.spent_minutes ?? 0) + minutes }
              : task,
          ),
        ),
      ],
    },
  );
