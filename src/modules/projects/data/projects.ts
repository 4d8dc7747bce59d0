import { useMemo } from 'react';
import {
  defineQuery,
  isDuplicateRow,
  must,
  patchQuery,
  queryClient,
  useUserMutation,
  useUserQuery,
} from '@/core/data';
import { removeCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import { db } from '@/core/data/database';
import { ownRows, type RowVersion } from '@/core/data/ownRows';
import { drainQueue } from '@/core/offline/drainQueue';
import { dropQueuedDeletion } from '@/core/offline/dropQueuedDeletion';
import {
  joinProjects,
  type ProjectRow,
  type TaskDraft,
  type TaskRow,
  type WorkspaceProject,
} from '../rules/projects';
import type { PriorityQuadrant, ProjectStatus } from '../rules/vocabulary';
import { newTaskRows, patchTasks, taskRows, tasksQuery } from './tasks';
import { unlessStored } from './unlessStored';

export type ProjectFields = Pick<
  WorkspaceProject,
  'title' | 'description' | 'status' | 'category' | 'tags' | 'priority'
>;

const projectRows = ownRows('dev_projects');
const binRows = ownRows('dev_project_bin');

const projectsQuery = defineQuery('projects', (userId) => projectRows.list(userId), {
  table: 'dev_projects',
});

/** There is no data until both lists are there: a failed read of the tasks must not look like none. */
export function useWorkspaceProjects() {
  const projects = useUserQuery(projectsQuery());
  const tasks = useUserQuery(tasksQuery());
  const data = useMemo(
    () => projects.data && tasks.data && joinProjects(projects.data, tasks.data),
    [projects.data, tasks.data],
  );
  const { isPending, fetchStatus } = projects.data ? tasks : projects;
  async function refetch() {
    const [rows, taskList] = await Promise.all([projects.refetch(), tasks.refetch()]);
    return rows.data && taskList.data && joinProjects(rows.data, taskList.data);
  }
  return { data, isPending, fetchStatus, refetch };
}

const patchProject = (id: string, changes: Partial<ProjectRow>) =>
  patchQuery(projectsQuery, (rows) =>
    rows.map((row) => (row.id === id ? { ...row, ...changes } : row)),
  );

function showSaved(row: ProjectRow, tasks: TaskRow[]) {
  upsertCachedRows('dev_project_tasks', tasks);
  upsertCachedRows('dev_projects', [row]);
}

async function insertFirstTasks(userId: string, projectId: string, tasks: TaskDraft[]) {
  const insert = () => taskRows.insertMany(userId, newTaskRows(projectId, tasks));
  return insert().catch(async (error) => {
    if (!isDuplicateRow(error)) throw error;
    // An earlier attempt has stored the list as it was then.
    await taskRows.removeWhere(userId, { project_id: projectId });
    return insert();
  });
}

export const useCreateWorkspaceProject = () =>
  useUserMutation(
    async (userId, { tasks, ...fields }: ProjectFields & { id: string; tasks: TaskDraft[] }) => {
      const row = await projectRows.insertOnce(userId, { ...fields, theme: 'light' });
      try {
        showSaved(row, await insertFirstTasks(userId, row.id, tasks));
      } catch (error) {
        // The form stays open with everything in it, so no project without its tasks is left behind.
        await projectRows.remove(userId, row.id);
        throw error;
      }
      return row;
    },
  );

/** Takes the changed fields only. */
export const useUpdateWorkspaceProject = () =>
  useUserMutation(
    (userId, edit: Partial<ProjectFields> & RowVersion) => projectRows.update(userId, edit),
    { optimistic: ({ seen: _, ...edit }) => [patchProject(edit.id, edit)] },
  );

export const useUpdateProjectStatus = () =>
  useUserMutation(
    (userId, { projectId, status }: { projectId: string; status: ProjectStatus }) =>
      projectRows.update(userId, { id: projectId, status }),
    { optimistic: ({ projectId, status }) => [patchProject(projectId, { status })] },
  );

/** The project's tasks take the priority too. */
export const useUpdateProjectPriority = () =>
  useUserMutation(
    async (userId, { projectId, priority }: { projectId: string; priority: PriorityQuadrant }) => {
      await projectRows.update(userId, { id: projectId, priority });
      await must(
        db
          .from('dev_project_tasks')
          .update({ priority })
          .eq('project_id', projectId)
          .eq('user_id', userId),
      );
    },
    {
      optimistic: ({ projectId, priority }) => [
        patchProject(projectId, { priority }),
        patchTasks((task) => task.project_id === projectId, { priority }),
      ],
    },
  );

/** The database deletes the tasks with it, and keeps everything in its bin. */
export const useDeleteWorkspaceProject = () =>
  useUserMutation(async (userId, id: string) => {
    await projectRows.remove(userId, id);
    removeCachedRow('dev_projects', id);
  });

/**
 * Takes the project as it was shown. The database puts back what it had itself, with the changes of
 * other devices.
 */
export const useRestoreWorkspaceProject = () =>
  useUserMutation(
    async (userId, { tasks, ...row }: WorkspaceProject) => {
      if (row.user_id !== userId) throw new Error('The project belongs to another account');
      if (!(await dropQueuedDeletion('dev_projects', row.id))) {
        await unlessStored(projectRows.insert(userId, row));
      }
      showSaved(row, tasks);
    },
    { refreshes: ['dev_projects'] },
  );

/** Call it when the time to undo a deletion is over. */
export const useEmptyProjectBin = () => useUserMutation(binRows.remove);

/** Reads first, so that it fails without a connection: sent days later, it would take newer projects too. */
async function purgeAllProjects(userId: string) {
  await drainQueue();
  const some = await must(projectRows.select(userId, 'id').limit(1));
  if (some.length > 0) await projectRows.removeWhere(userId, { user_id: userId });
  await binRows.removeWhere(userId, { user_id: userId });
  queryClient.setQueryData(projectsQuery().queryKey, []);
}

export const usePurgeAllProjects = () =>
  useUserMutation(purgeAllProjects, { refreshes: [projectsQuery, tasksQuery] });
