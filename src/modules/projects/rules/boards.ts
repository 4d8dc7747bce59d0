import type { ProjectTask, WorkspaceProject } from './projects';
import { type PriorityQuadrant, stageForStatus, type TaskStage } from './vocabulary';

/** A card of the kanban board or the matrix. Without a task it stands for the project itself. */
export interface BoardCard {
  id: string;
  project: WorkspaceProject;
  task?: ProjectTask;
}

/** What a move needs to know of a card; it is also the payload of a drag. */
export interface CardTarget {
  type: 'project' | 'task';
  projectId?: string;
  taskId?: string;
}

export const targetOf = ({ project, task }: BoardCard): CardTarget =>
  task ? { type: 'task', taskId: task.id } : { type: 'project', projectId: project.id };

export const taskCardId = ({ id }: ProjectTask) => `task-${id}`;

const cardsOf = (project: WorkspaceProject, hasOwnCard: boolean, tasks: ProjectTask[]) => {
  const cards: BoardCard[] = tasks.map((task) => ({ id: taskCardId(task), project, task }));
  return hasOwnCard ? [{ id: `project-${project.id}`, project }, ...cards] : cards;
};

export const kanbanItemsForStage = (projects: WorkspaceProject[], stage: TaskStage): BoardCard[] =>
  projects.flatMap((project) =>
    cardsOf(
      project,
      project.tasks.length === 0 && stageForStatus(project.status) === stage,
      project.tasks.filter((task) => task.stage === stage),
    ),
  );

const isOpenIn = (project: WorkspaceProject, quadrant: PriorityQuadrant) =>
  project.priority === quadrant && project.status !== 'Completed';

export const matrixItemsForQuadrant = (
  projects: WorkspaceProject[],
  quadrant: PriorityQuadrant,
): BoardCard[] =>
  projects.flatMap((project) =>
    cardsOf(
      project,
      isOpenIn(project, quadrant),
      project.tasks.filter((task) => task.priority === quadrant),
    ),
  );

/** The project that gets a task added straight into a quadrant. */
export const receivingProject = (projects: WorkspaceProject[], quadrant: PriorityQuadrant) =>
  projects.find((project) => isOpenIn(project, quadrant)) ?? projects[0];
