/*
 * Loads a user's projects together with their subtasks and gives the hooks that read and change
 * them. The cache holds the rows as the database returns them; `shown` turns them into sorted
 * projects on each read, so optimistic patches work on the raw rows. Progress and subtask changes
 * appear in the cached list before the server answers. Writes to one subtask also pass through
 * `inTurn`, which keeps them in the order in which they were made.
 */
import { defineQuery, patchQuery, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { type NewRow, ownRows } from '@/core/data/ownRows';
import { compareTexts, oldestFirst } from '@/core/lists';
import { type ProjectState, readState, stateAt } from '../rules/projects';
import { projectRows } from './tables';

export type Subtask = Row<'academic_project_subtasks'>;
/** A row that was just added has no `subtasks` yet. */
type CachedProject = Row<'academic_projects'> & { subtasks?: Subtask[] };
/**
 * The stored state fields are swapped for the ones that `readState` makes of them.
 */
export type Project = Omit<CachedProject, keyof ProjectState> &
  ProjectState & { subtasks: Subtask[] };

const subtaskRows = ownRows('academic_project_subtasks', { owner: null });
const withSubtasks = ownRows<'academic_projects', CachedProject>('academic_projects', {
  columns: '*, subtasks:academic_project_subtasks(*)',
});

const projectsQuery = defineQuery('academic_projects', (userId) => withSubtasks.list(userId), {
  dependsOn: ['academic_project_subtasks'],
});

/**
 * The sort is stable, so projects with equal due dates stay oldest first. `readState(row)` is
 * spread last and thereby replaces the stored state fields.
 */
const shown = (rows: CachedProject[]): Project[] =>
  oldestFirst(rows)
    .sort((one, other) => compareTexts(one.due_date, other.due_date))
    .map((row) => ({ ...row, ...readState(row), subtasks: oldestFirst(row.subtasks ?? []) }));

export const useProjectsQuery = () => useUserQuery(projectsQuery(), { select: shown });

/**
 * Changes one row of the cached list and hands the others on as they are. `change` gets the row as
 * it is cached, where `subtasks` may be absent.
 */
const patchProject = (id: string, change: (project: CachedProject) => Partial<CachedProject>) => [
  patchQuery(projectsQuery, (rows) =>
    rows.map((row) => (row.id === id ? { ...row, ...change(row) } : row)),
  ),
];

/**
 * `stateAt(0)` is spread last, so a new project starts at progress 0 whatever state its row
 * carries.
 */
export const useAddProject = () =>
  useUserMutation(
    (userId, row: NewRow<'academic_projects'> & { id: string }) =>
      projectRows.add(userId, { ...row, ...stateAt(0) }),
    { refreshes: ['calendar_events'] },
  );

export const useUpdateProject = () =>
  useUserMutation(projectRows.update, { refreshes: ['calendar_events'] });

export const useSetProjectProgress = () =>
  useUserMutation(
    (userId, { id, progress }: { id: string; progress: number }) =>
      withSubtasks.update(userId, { id, ...stateAt(progress) }),
    {
      // The patch and the write both take their fields from `stateAt(progress)`, so the list shows
      // what will be stored.
      optimistic: ({ id, progress }) => patchProject(id, () => stateAt(progress)),
      refreshes: ['calendar_events'],
    },
  );

export const useDeleteProject = () =>
  useUserMutation(projectRows.remove, { refreshes: ['academic_resources', 'calendar_events'] });

const lastWrites = new Map<string, Promise<unknown>>();

/** The writes to one subtask, one after another: it can be ticked before its insert has arrived. */
function inTurn<Result>(id: string, write: () => Promise<Result>) {
  // Without an earlier write the map gives undefined, and `write` starts at once in a microtask.
  // Otherwise it waits until the earlier one has settled.
  const result = Promise.resolve(lastWrites.get(id)).then(write);
  // The next write waits on a copy that never rejects, so one failed write doesn't stop those
  // behind it. The caller still gets the failure through `result`.
  lastWrites.set(
    id,
    result.catch(() => {}),
  );
  return result;
}

const patchSubtasks = (projectId: string, change: (subtasks: Subtask[]) => Subtask[]) =>
  patchProject(projectId, ({ subtasks = [] }) => ({ subtasks: change(subtasks) }));

/** An upsert, so that a retry after a lost response adds nothing. */
export const useAddSubtask = () =>
  useUserMutation(
    (userId, subtask: Pick<Subtask, 'id' | 'project_id' | 'title'>) =>
      inTurn(subtask.id, () => subtaskRows.upsert(userId, subtask)),
    {
      optimistic: (subtask) => {
        // Fills in the fields that the caller doesn't give, so that the list can show the subtask
        // before its insert returns.
        const added = { ...subtask, is_completed: false, created_at: '' };
        return patchSubtasks(subtask.project_id, (subtasks) =>
          subtasks.some(({ id }) => id === added.id) ? subtasks : [...subtasks, added],
        );
      },
    },
  );

export const useToggleSubtask = () =>
  useUserMutation(
    (userId, { id, is_completed }: Subtask) =>
      inTurn(id, () => subtaskRows.update(userId, { id, is_completed: !is_completed })),
    {
      // The caller passes the subtask as it was before the tick. Write and patch both negate that
      // value rather than the cached one, so patching twice doesn't flip it back.
      optimistic: ({ id, project_id, is_completed }) =>
        patchSubtasks(project_id, (subtasks) =>
          subtasks.map((one) => (one.id === id ? { ...one, is_completed: !is_completed } : one)),
        ),
    },
  );

export const useDeleteSubtask = () =>
  useUserMutation((userId, { id }: Subtask) => inTurn(id, () => subtaskRows.remove(userId, id)), {
    optimistic: ({ id, project_id }) =>
      patchSubtasks(project_id, (subtasks) => subtasks.filter((one) => one.id !== id)),
  });
