/*
 * Checks the project rules against one shared set of three projects and four tasks. The rows are
 * cast from partial ones, so fields can be missing as in incomplete data. joinProjects runs once
 * while the module loads and the tests read its result, so changing a row can shift the
 * expectations of several tests.
 */
import { expect, test } from 'vitest';
import { kanbanItemsForStage, matrixItemsForQuadrant, receivingProject } from './boards';
import { DEFAULT_PROJECT_CATEGORIES, resolveProjectCategory } from './categories';
import {
  dueProjects,
  joinProjects,
  type ProjectRow,
  projectProgress,
  searchProjects,
  type TaskRow,
} from './projects';
import { cutText, PRIORITY_QUADRANTS, TASK_STAGES } from './vocabulary';

/**
 * Takes a single digit from 1 to 9; a larger number would not make a valid date.
 */
const day = (n: number) => `2026-03-0${n}T10:00:00Z`;
const ids = (rows: { id: string }[]) => rows.map(({ id }) => id);

/**
 * 'odd' has an unknown status, 'c' has no stage, and 'orphan' belongs to a project that is not in
 * the list. 'b' and 'c' share position 1, so their age decides: 'b' is a day older and leads.
 */
const projects = joinProjects(
  [
    {
      id: 'old',
      title: 'Tesis',
      description: 'Capítulo final',
      tags: ['design'],
      status: 'Backlog',
      priority: 'urgent_important',
      due_date: '2026-03-10',
      created_at: day(1),
    },
    {
      id: 'new',
      title: 'Mudanza',
      category: 'custom_1',
      status: 'Completed',
      priority: 'urgent_important',
      due_date: '2026-03-01',
      created_at: day(3),
    },
    { id: 'odd', title: 'Huerto', status: 'Paused', due_date: '2026-03-11', created_at: day(2) },
  ] as Partial<ProjectRow>[] as ProjectRow[],
  [
    { id: 'c', project_id: 'new', title: 'C', completed: true, position: 1, created_at: day(5) },
    {
      id: 'b',
      project_id: 'new',
      title: 'B',
      completed: false,
      stage: 'done',
      priority: 'urgent_important',
      position: 1,
      created_at: day(4),
    },
    {
      id: 'a',
      project_id: 'new',
      title: '',
      text: 'A',
      completed: false,
      estimated_minutes: 0,
      position: 0,
      created_at: day(6),
    },
    { id: 'orphan', project_id: 'deleted', title: 'X', position: 0, created_at: day(1) },
  ] as Partial<TaskRow>[] as TaskRow[],
);

test('incomplete and older rows are read with their defaults, in order', () => {
  expect(projects).toMatchObject([
    {
      id: 'new',
      tasks: [
        { text: 'A', title: 'A', stage: 'todo', estimated_minutes: 25, spent_minutes: 0 },
        { text: 'B', completed: true },
        { text: 'C', stage: 'done', priority: 'not_urgent_important' },
      ],
    },
    { id: 'odd', status: 'Active', category: 'dev', tasks: [] },
    { id: 'old', category: 'design' },
  ]);
  // 'new' has two of its three tasks done, 'c' by its flag and 'b' by its stage, which rounds to
  // 67. The other two have no tasks and count as 0.
  expect(projects.map((one) => projectProgress(one).percent)).toEqual([67, 0, 0]);
  expect(
    projects.map((one) => resolveProjectCategory(one, DEFAULT_PROJECT_CATEGORIES).name),
  ).toEqual(['General', 'Desarrollo', 'Diseño']);
});

test('every task has one place on each board', () => {
  // 'new' has tasks, so it gets no card of its own. 'old' and 'odd' have none and stand in the
  // column that fits their status.
  expect(TASK_STAGES.map((stage) => ids(kanbanItemsForStage(projects, stage)))).toEqual([
    ['project-old'],
    ['task-a', 'project-odd'],
    [],
    [],
    ['task-b', 'task-c'],
  ]);
  // 'new' is urgent and important too, but it is completed, so only its tasks appear.
  expect(PRIORITY_QUADRANTS.map((one) => ids(matrixItemsForQuadrant(projects, one)))).toEqual([
    ['task-b', 'project-old'],
    ['task-a', 'task-c', 'project-odd'],
    [],
    [],
  ]);
  // No open project has either of the last two priorities, so the first in the list takes the
  // task, though it is completed.
  expect(PRIORITY_QUADRANTS.map((one) => receivingProject(projects, one)?.id)).toEqual([
    'old',
    'odd',
    'new',
    'new',
  ]);
});

test.each([
  ['', undefined, ['new', 'odd', 'old']],
  ['CAPÍTULO', undefined, ['old']],
  ['', 'custom_1', ['new']],
  ['tesis', 'dev', []],
])('a search for "%s" in %s', (text, category, found) => {
  expect(ids(searchProjects(projects, text, category))).toEqual(found);
});

test('open projects are due from their day on', () => {
  // 'new' was due on the first but is completed, so it is left out.
  expect(ids(dueProjects(projects, '2026-03-09'))).toEqual([]);
  expect(ids(dueProjects(projects, '2026-03-10'))).toEqual(['old']);
});

test('a long text is cut after trimming, never inside a character', () => {
  // 149 letters and one emoji make 150 characters but 151 UTF-16 units, so cutting by string
  // length would split the emoji.
  expect(cutText(`  ${'a'.repeat(149)}🌱🌱`)).toBe(`${'a'.repeat(149)}🌱`);
});
