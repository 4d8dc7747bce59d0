/*
 * Wraps the project and task mutations in plain functions that share one reporter. A rejected
 * write is logged, shown as a notice and turned into false, so callers can use the result without
 * catching. Ticking a task goes through the stage change, and adding or removing one replaces the
 * project's task list.
 */
import { randomUuid } from '@/core/ids';
import { showFailure } from '@/core/notices/failure';
import { useTranslation } from '@/core/texts';
import { useUpdateProjectPriority, useUpdateProjectStatus } from '../data/projects';
import { useReplaceProjectTasks, useUpdateTaskPriority, useUpdateTaskStage } from '../data/tasks';
import type { ProjectTask, TaskDraft, WorkspaceProject } from '../rules/projects';
import type { PriorityQuadrant, ProjectStatus, TaskStage } from '../rules/vocabulary';

export type WorkspaceActions = ReturnType<typeof useWorkspaceActions>;

/** The changes made in place, without a form. Each shows at once and resolves to whether it was saved. */
export function useWorkspaceActions() {
  const { t } = useTranslation();
  const taskStage = useUpdateTaskStage();
  const taskPriority = useUpdateTaskPriority();
  const projectStatus = useUpdateProjectStatus();
  const projectPriority = useUpdateProjectPriority();
  const taskList = useReplaceProjectTasks();

  const report = (write: Promise<unknown>) =>
    write.then(
      () => true,
      (error) => {
        console.error('Error saving a change to a project:', error);
        showFailure(t('projectsPage.changeFailed'), error);
        return false;
      },
    );
  // `seen` is the list the caller was looking at; it travels with the new list, and both must come
  // from the same project object.
  const setTasks = ({ id, tasks: seen }: WorkspaceProject, tasks: TaskDraft[]) =>
    report(taskList.mutateAsync({ projectId: id, seen, tasks }));
  const setTaskStage = (taskId: string, stage: TaskStage) =>
    report(taskStage.mutateAsync({ taskId, stage }));

  return {
    setTaskStage,
    toggleTask: (task: ProjectTask) => setTaskStage(task.id, task.completed ? 'todo' : 'done'),
    setTaskPriority: (taskId: string, priority: PriorityQuadrant) =>
      report(taskPriority.mutateAsync({ taskId, priority })),
    setProjectStatus: (projectId: string, status: ProjectStatus) =>
      report(projectStatus.mutateAsync({ projectId, status })),
    setProjectPriority: (projectId: string, priority: PriorityQuadrant) =>
      report(projectPriority.mutateAsync({ projectId, priority })),
    // The new task goes last and takes the project's priority unless another is given.
    appendProjectTask: (project: WorkspaceProject, text: string, priority = project.priority) =>
      setTasks(project, [...project.tasks, { id: randomUuid(), text, stage: 'todo', priority }]),
    removeTask: (project: WorkspaceProject, taskId: string) =>
      setTasks(
        project,
        project.tasks.filter(({ id }) => id !== taskId),
      ),
  };
}
