/*
 * Shows one project with its progress and tasks, and lets the user add, complete, remove and sort
 * tasks on the spot. Task changes go through useWorkspaceActions, while editing, deleting and the
 * timer are handed to the parent by callbacks. Apart from the text of the task being typed,
 * nothing is kept in state: the sheet draws the project it is given, so a change shows once the
 * parent passes a newer one. The view mode decides which badge the project gets and what can be
 * set on each task.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { ProgressBar } from '@/ui/Progress';
import { Sheet } from '@/ui/Sheet';
import { type ProjectTask, projectProgress, type WorkspaceProject } from '../rules/projects';
import type { ViewMode } from '../rules/vocabulary';
import { CategoryChip, Chip, ChipButton } from './Chips';
import { GrowingList } from './GrowingList';
import { keepFocus } from './keepFocus';
import {
  type Choice,
  priorityChoice,
  priorityChoices,
  stageChoices,
  statusChoice,
} from './options';
import { TaskCheck } from './TaskCheck';
import { TaskEntry } from './TaskEntry';
import { useWorkspaceActions } from './useWorkspaceActions';

/**
 * The parent has to pass the latest project on each render. A copy taken at opening would leave
 * the ticks, stages and progress as they were.
 */
interface Props {
  project: WorkspaceProject;
  viewMode: ViewMode;
  onEdit: () => void;
  onDelete: () => void;
  /**
   * Receives the whole task; the timer needs its id to credit the minutes and its text for the
   * subtitle.
   */
  onOpenPomodoro: (task: ProjectTask) => void;
  onClose: () => void;
}

export function ProjectOverviewModal({
  project,
  viewMode,
  onEdit,
  onDelete,
  onOpenPomodoro,
  onClose,
}: Props) {
  const { t } = useTranslation();
  const actions = useWorkspaceActions();
  // TaskEntry clears this as soon as a task is added, and puts the title back in front of anything
  // typed since if appendProjectTask reports false.
  const [text, setText] = useState('');
  // total also decides whether the hint for an empty project is shown in place of tasks.
  const { done, total, percent } = projectProgress(project);
  // The Eisenhower view sorts by priority, so the badge shows that; the other views show the
  // status.
  const badge =
    viewMode === 'eisenhower'
      ? priorityChoice(t, project.priority)
      : statusChoice(t, project.status);
  // Replaces only the badge's label. The colour still comes from the status, so an active project
  // keeps its usual colour on the board.
  const isOnBoard = viewMode === 'kanban' && project.status === 'Active';

  // Completion is changed by way of the stage, so that the check box and the stage select act on
  // the same value. An open task goes to 'done' whatever its stage.
  function toggle({ id, completed, stage }: ProjectTask) {
    const reopened = stage === 'done' ? 'todo' : stage;
    void actions.setTaskStage(id, completed ? reopened : 'done');
  }

  // Tasks appear 30 at a time: of 70, first 30, then 60, then all. Below each one, the Kanban view
  // offers its stage and the Eisenhower view its priority, while the list view only states whether
  // it is done, as the check box already changes that.
  return (
    <Sheet
      wide
      tall
      title={<span className="line-clamp-2">{project.title}</span>}
      onClose={onClose}
      actions={
        <div className="-mr-2 flex">
          <IconButton icon="edit" label={t('projects.editProject')} onPress={onEdit} />
          <IconButton
            icon="delete"
            variant="danger"
            label={t('projects.deleteTitle')}
            onPress={onDelete}
          />
        </div>
      }
    >
      <div className="flex flex-wrap gap-1.5">
        <CategoryChip project={project} />
        <Chip
          color={badge.color}
          label={isOnBoard ? t('projectsPage.overview.onBoard') : badge.label}
        />
      </div>
      {project.description && (
        <p className="text-sm whitespace-pre-line text-on-surface-variant">{project.description}</p>
      )}
      <div className="rounded-2xl bg-surface-container p-4">
        <p className="mb-2 flex flex-wrap justify-between gap-x-2 text-sm font-semibold">
          {t('projectsPage.overview.progress')}
          <span className="tabular-nums">{`${done}/${total} (${percent}%)`}</span>
        </p>
        <ProgressBar value={percent} />
      </div>
      <div className="flex flex-wrap items-baseline justify-between gap-x-3">
        <h3 className="font-semibold">{t('projectsPage.overview.tasks', { n: total })}</h3>
        <span className="text-xs text-on-surface-variant">
          {t(`projectsPage.overview.modes.${viewMode}`)}
        </span>
      </div>
      <TaskEntry
        placeholder={t('projectsPage.overview.newTask')}
        text={text}
        setText={setText}
        onAdd={(title) => actions.appendProjectTask(project, title)}
      />
      {total === 0 && (
        <p className="py-6 text-center text-sm text-on-surface-variant">
          {t('projectsPage.overview.noTasks')}
        </p>
      )}
      <div ref={keepFocus} className="outline-none">
        <GrowingList items={project.tasks} step={30} className="space-y-2">
          {(task) => (
            <li key={task.id} data-card={task.id} className="control-card pb-2 pl-3">
              <div className="flex flex-wrap items-center justify-end gap-x-1">
                <TaskCheck task={task} onToggle={() => toggle(task)} />
                <ChipButton
                  icon="timer"
                  title={t('projectsPage.startPomodoroOnTask')}
                  onClick={() => onOpenPomodoro(task)}
                >
                  {t('projectsPage.focus')}
                </ChipButton>
                <IconButton
                  icon="close"
                  size={18}
                  label={t('projectsPage.removeTask')}
                  onPress={() => actions.removeTask(project, task.id)}
                  onClickCapture={ignoreSecondPress}
                />
              </div>
              <div className="pr-3 pl-8 text-xs text-on-surface-variant">
                {viewMode === 'kanban' && (
                  <InlineSelect
                    label={t('projectsPage.overview.stage')}
                    choices={stageChoices(t)}
                    value={task.stage}
                    onChange={(stage) => actions.setTaskStage(task.id, stage)}
                  />
                )}
                {viewMode === 'eisenhower' && (
                  <InlineSelect
                    label={t('projectsPage.overview.quadrant')}
                    choices={priorityChoices(t)}
                    value={task.priority}
                    onChange={(priority) => actions.setTaskPriority(task.id, priority)}
                  />
                )}
                {viewMode === 'list' && (
                  <>
                    {t('projectsPage.overview.state')}{' '}
                    <span className={`font-semibold ${task.completed ? 'text-emerald-600' : ''}`}>
                      {t(
                        task.completed
                          ? 'projectsPage.stages.done'
                          : 'projectsPage.overview.pending',
                      )}
                    </span>
                  </>
                )}
              </div>
            </li>
          )}
        </GrowingList>
      </div>
    </Sheet>
  );
}

interface InlineSelectProps<Value> {
  label: string;
  choices: Choice<Value>[];
  /**
   * Should be among the choices, since a select can only show an option it has.
   */
  value: Value;
  onChange: (value: Value) => void;
}

/**
 * The select is controlled: after a pick, React shows the old option again until the parent passes
 * the new value.
 */
function InlineSelect<Value extends string>({
  label,
  choices,
  value,
  onChange,
}: InlineSelectProps<Value>) {
  // The DOM hands back a plain string. The cast to Value holds because the options are built from
  // choices alone.
  return (
    <label className="flex flex-wrap items-center gap-x-2">
      {label}
      <select
        value={value}
        onChange={(event) => onChange(event.target.value as Value)}
        className="min-h-11 max-w-full rounded-lg bg-surface-container px-2 text-base text-on-surface pointer-fine:min-h-8 pointer-fine:text-sm"
      >
        {choices.map((choice) => (
          <option key={choice.value} value={choice.value}>
            {choice.label}
          </option>
        ))}
      </select>
    </label>
  );
}
