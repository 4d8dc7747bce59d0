/*
 * Shows the sheet in which a project is created or edited; `initialData` decides which of the two.
 * The draft and the saving live in `useProjectForm`, while this component keeps only what concerns
 * the display: open details, a first attempt to save, and the state of the running save. Input
 * goes into the draft through `set`, and nothing is written until the user presses the save
 * button. `viewMode` chooses the fields that are offered.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Collapse } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter, type SheetProps } from '@/ui/Sheet';
import { SheetTitle } from '@/ui/SheetTitle';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useRunOnce } from '@/ui/useRunOnce';
import { ChoiceGrid } from '../page/ChoiceGrid';
import { priorityChoices, stageChoices, statusChoices } from '../page/options';
import { TaskEntry } from '../page/TaskEntry';
import type { WorkspaceProject } from '../rules/projects';
import { statusForStage, type ViewMode } from '../rules/vocabulary';
import { CategoryField } from './CategoryField';
import { useProjectForm } from './useProjectForm';

/**
 * `viewMode` is the view the sheet was opened from. It changes the fields and the subtitle, not
 * what a save can store.
 */
type Props = SheetProps<WorkspaceProject, 'initialData'> & { viewMode: ViewMode };

export function ProjectEditorModal({ initialData, viewMode, onClose }: Props) {
  const { t } = useTranslation();
  const { form, set, taskText, setTaskText, addTask, saveWorkspaceProject } =
    useProjectForm(initialData);
  // Open from the start for an existing project, so that its description and tasks can be seen; a
  // new project begins with the short form.
  const [showsDetails, setShowsDetails] = useState(initialData !== undefined);
  // Holds back the message about the missing title until the first attempt to save, so an
  // untouched form shows no error.
  const [wasSubmitted, setWasSubmitted] = useState(false);
  // Gets the number of tasks to notice a removal. The button that was pressed disappears with its
  // row, so the focus needs another place, and the heading takes it with `tabIndex={-1}`.
  const tasksHeading = useFocusAfterRemoval<HTMLHeadingElement>(form.tasks.length);
  const saving = useRunOnce();
  // Spaces alone are no title. This is worked out on each render, so the message goes away as soon
  // as the user types one.
  const lacksTitle = form.title.trim() === '';

  // The only check before a save. `saveWorkspaceProject` doesn't test the title itself, so any
  // other way to save must do it first.
  function save() {
    setWasSubmitted(true);
    // `onClose` runs only after every write has succeeded. After a failure the sheet stays open
    // with the draft, the footer shows the reason, and the user can press the button again.
    if (!lacksTitle) void saving.run(() => saveWorkspaceProject().then(onClose));
  }

  // The list offers status and priority, the board only the column, and the matrix only the
  // priority, as its quadrant. Fields that aren't offered keep the value from the draft. Choosing
  // a column sets the status along with the stage, because the project itself stores just the
  // status; the stage goes to the tasks added afterwards. Removing a task here only changes the
  // draft: with tasks A and B, removing B leaves A in the form, and B is deleted from the database
  // when the project is saved.
  return (
    <Sheet
      title={
        <SheetTitle icon={initialData ? 'edit_note' : 'add_task'}>
          {t(initialData ? 'projects.editProject' : 'projects.addProject')}
        </SheetTitle>
      }
      subtitle={t(`projectsPage.editor.subtitles.${viewMode}`)}
      onClose={onClose}
    >
      <TextInput
        autoFocus
        label={t('projectsPage.editor.name')}
        placeholder={t('projectsPage.editor.namePlaceholder')}
        error={wasSubmitted && lacksTitle && t('projects.enterTitleError')}
        value={form.title}
        onChange={set('title')}
      />
      <CategoryField value={form.category} onChange={set('category')} />
      {viewMode === 'kanban' && (
        <ChoiceGrid
          showsLabel
          label={t('projectsPage.editor.column')}
          choices={stageChoices(t)}
          value={form.stage}
          onChoose={(stage) => set({ stage, status: statusForStage(stage) })}
        />
      )}
      {viewMode === 'list' && (
        <ChoiceGrid
          showsLabel
          label={t('projects.status')}
          choices={statusChoices(t)}
          value={form.status}
          onChoose={set('status')}
        />
      )}
      {viewMode !== 'kanban' && (
        <ChoiceGrid
          showsLabel
          label={t(viewMode === 'list' ? 'projectsPage.priority' : 'projectsPage.editor.quadrant')}
          choices={priorityChoices(t)}
          value={form.priority}
          onChoose={set('priority')}
        />
      )}
      <div>
        <button
          type="button"
          aria-expanded={showsDetails}
          onClick={() => setShowsDetails(!showsDetails)}
          className="flex min-h-11 items-center gap-2 text-left text-sm font-semibold text-primary"
        >
          <Icon name={showsDetails ? 'expand_less' : 'tune'} size={20} />
          {t(showsDetails ? 'projectsPage.editor.hideDetails' : 'projectsPage.editor.showDetails')}
        </button>
        <Collapse isOpen={showsDetails}>
          <TextArea
            rows={2}
            label={t('projects.description')}
            placeholder={t('projectsPage.editor.notes')}
            value={form.description}
            onChange={set('description')}
          />
          <h3
            ref={tasksHeading}
            tabIndex={-1}
            className="mt-4 mb-1.5 text-sm font-medium text-on-surface-variant outline-none"
          >
            {t('projectsPage.editor.tasks', { n: form.tasks.length })}
          </h3>
          <TaskEntry
            placeholder={t('projectsPage.editor.subtask')}
            text={taskText}
            setText={setTaskText}
            onAdd={(text) => Boolean(addTask(text))}
          />
          <ul className="mt-2 max-h-56 space-y-1 overflow-y-auto">
            {form.tasks.map((task) => (
              <li
                key={task.id}
                className="flex items-center rounded-xl bg-surface-container pl-3 text-sm"
              >
                <span className="min-w-0 flex-1 py-2">{task.text}</span>
                <IconButton
                  icon="close"
                  size={18}
                  label={`${t('projectsPage.removeTask')}: ${task.text}`}
                  onPress={() => set({ tasks: form.tasks.filter((other) => other !== task) })}
                  onClickCapture={ignoreSecondPress}
                />
              </li>
            ))}
          </ul>
        </Collapse>
      </div>
      <SheetFooter>
        {saving.hasFailed && (
          <p
            role="alert"
            className="flex min-w-full items-center gap-2 rounded-xl bg-error/10 p-3 text-sm text-error"
          >
            <Icon name="error" size={20} />
            {t(saving.reason ?? 'projectsPage.editor.saveFailed')}
          </p>
        )}
        <PrimaryButton variant="secondary" onClick={onClose} className="min-w-fit px-4">
          {t('common.cancel')}
        </PrimaryButton>
        <PrimaryButton
          type="submit"
          icon="check"
          loading={saving.isRunning}
          onClick={save}
          className="min-w-fit px-4"
        >
          {t(initialData ? 'common.saveChanges' : 'projects.createProject')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
