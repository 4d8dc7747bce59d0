/*
 * Holds the draft of a project with its tasks and saves it. A new project goes out in one
 * mutation, an existing one in two: first its changed fields, then the difference in its tasks.
 * What earlier attempts may have stored is remembered, so that a save can be repeated after a
 * failure.
 */
import { useState } from 'react';
import { randomUuid } from '@/core/ids';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { changesSince, useDraft } from '@/ui/useDraft';
import {
  type ProjectFields,
  useCreateWorkspaceProject,
  useUpdateWorkspaceProject,
} from '../data/projects';
import { useReplaceProjectTasks } from '../data/tasks';
import type { TaskDraft, WorkspaceProject } from '../rules/projects';
import { cutText, DEFAULT_PRIORITY, stageForStatus } from '../rules/vocabulary';

/**
 * A new project gets its id with the draft, not on saving, so a repeated attempt sends the same
 * id.
 */
const formOf = (project: WorkspaceProject | undefined) => ({
  id: project?.id ?? randomUuid(),
  title: project?.title ?? '',
  description: project?.description ?? '',
  category: project?.category ?? 'dev',
  status: project?.status ?? 'Active',
  stage: stageForStatus(project?.status ?? 'Active'),
  priority: project?.priority ?? DEFAULT_PRIORITY,
  tasks: (project?.tasks ?? []) as TaskDraft[],
});

/**
 * Leaves out the stage and the tasks, which aren't fields of the project row. The tags follow from
 * the category.
 */
const toFields = (form: ReturnType<typeof formOf>): ProjectFields => ({
  title: cutText(form.title),
  description: cutText(form.description, 'description'),
  category: form.category,
  tags: [form.category],
  status: form.status,
  priority: form.priority,
});

/** `project` is the version that the editor opened with: only what differs from it is saved. */
export function useProjectForm(project: WorkspaceProject | undefined) {
  const { t } = useTranslation();
  const create = useCreateWorkspaceProject();
  const update = useUpdateWorkspaceProject();
  const replaceTasks = useReplaceProjectTasks();
  const [form, set] = useDraft(() => formOf(project));
  const [taskText, setTaskText] = useState('');
  // A Save that failed half way has stored these fields, and perhaps some of these tasks.
  const [storedFields, setStoredFields] = useState(() => toFields(formOf(project)));
  const [triedTasks, setTriedTasks] = useState<TaskDraft[]>([]);

  // Returns the new list because `form` keeps its old tasks until the next render, and a save in
  // progress can't wait for that.
  function addTask(text: string) {
    const tasks = [
      ...form.tasks,
      { id: randomUuid(), text, stage: form.stage, priority: form.priority },
    ];
    set({ tasks });
    return tasks;
  }

  async function saveWorkspaceProject() {
    // A task that was typed but not yet added is meant too.
    const tasks = cutText(taskText) ? addTask(cutText(taskText)) : form.tasks;
    // The text is a task in the draft by now; left here, it would be added again on a retry.
    setTaskText('');
    if (project) {
      const fields = toFields(form);
      const changes = changesSince(storedFields, fields);
      await update.mutateAsync({ ...changes, id: project.id, seen: project });
      // Set once the fields are stored. If the tasks then fail, the next attempt compares with
      // these and not with the opening version.
      setStoredFields(fields);
      // Noted before the write, as a failure may leave some of them stored. The call below still
      // passes the earlier attempts only. Say the first attempt with A and B fails and the user
      // removes B: the second gets A and B as `tried` and A as `tasks`, so B is deleted.
      setTriedTasks([...triedTasks, ...tasks]);
      const seen = project.tasks;
      await replaceTasks.mutateAsync({ projectId: project.id, seen, tried: triedTasks, tasks });
      showToast({ message: t('projects.projectUpdatedToast'), icon: 'check_circle' });
    } else {
      await create.mutateAsync({ ...toFields(form), id: form.id, tasks });
      showToast({ message: t('projects.projectCreatedToast'), icon: 'folder' });
    }
  }

  return { form, set, taskText, setTaskText, addTask, saveWorkspaceProject };
}
