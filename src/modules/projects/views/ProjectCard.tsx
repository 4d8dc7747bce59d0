/*
 * Draws a project as a card with its category, status, priority, progress, an expandable task list
 * and buttons to open it or start the timer. Clicking the status or priority chip asks the parent
 * to open the matching picker, and a choice there is saved through the workspace actions before
 * the picker closes. Which picker is open and whether the tasks are shown are the parent's to
 * decide, so the card reports clicks and waits for new props. The only thing it keeps is a
 * reference to the chip row, used to give the focus back.
 */
import { type ReactNode, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { Collapse } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import { ProgressBar } from '@/ui/Progress';
import { CategoryChip, ChipButton } from '../page/Chips';
import { ChoiceGrid } from '../page/ChoiceGrid';
import { GrowingList } from '../page/GrowingList';
import { priorityChoice, priorityChoices, statusChoice, statusChoices } from '../page/options';
import { TaskCheck } from '../page/TaskCheck';
import type { WorkspaceActions } from '../page/useWorkspaceActions';
import { projectProgress, type WorkspaceProject } from '../rules/projects';
import type { CardLinks } from './view';

/**
 * One value for both pickers, so a card can never show the status and the priority grid together.
 */
export type CardPicker = 'status' | 'priority';

interface ProjectCardProps extends CardLinks {
  project: WorkspaceProject;
  actions: WorkspaceActions;
  /**
   * Undefined means that no picker is open on this card.
   */
  picker: CardPicker | undefined;
  /**
   * Asks for the given picker to be opened; a call without an argument closes the open one.
   */
  onPicker: (picker?: CardPicker) => void;
  isExpanded: boolean;
  /**
   * Called on each click of the subtasks button, whether the list is open or not. The parent has
   * to turn that into a toggle.
   */
  onExpand: () => void;
  /** The field above the subtasks. */
  entry: ReactNode;
}

/**
 * The timer button at the bottom offers the first task that is not completed: with tasks done,
 * open, open it passes the second. If every task is done, or there are none, it passes an object
 * with just the project's title as its text. The focus buttons inside the list pass their own task
 * instead.
 */
export function ProjectCard({
  project,
  actions,
  picker,
  onPicker,
  isExpanded,
  onExpand,
  entry,
  onSelectProject,
  onOpenPomodoro,
}: ProjectCardProps) {
  const { t } = useTranslation();
  // The done and total counts fill the line beside the chips, total also goes into the subtasks
  // button, and percent sets the bar.
  const { done, total, percent } = projectProgress(project);
  // The constant assertion keeps each kind as its literal, so it can be compared with the picker
  // and passed to onPicker without a cast.
  const chips = [
    { kind: 'status', ...statusChoice(t, project.status) },
    { kind: 'priority', ...priorityChoice(t, project.priority) },
  ] as const;
  // Limits the search for the open chip to this row. The subtasks button below also carries
  // aria-expanded, and a search of the whole card could meet it.
  const chipRow = useRef<HTMLDivElement>(null);

  // The chosen button leaves with the picker, which would drop the focus.
  function closePicker() {
    // Finds the chip by its expanded mark, which it bears only while its picker is open, so this
    // has to come before the parent is told to close it.
    chipRow.current?.querySelector<HTMLElement>('[aria-expanded="true"]')?.focus();
    onPicker();
  }

  return (
    <article
      aria-label={project.title}
      className="control-card flex h-full flex-col gap-3 px-4 pt-4 pb-1"
    >
      <div ref={chipRow} className="flex flex-wrap items-center gap-x-1.5 gap-y-2">
        <CategoryChip project={project} />
        {chips.map(({ kind, label, icon, color }) => (
          <ChipButton
            key={kind}
            icon={icon}
            color={color}
            endIcon="unfold_more"
            aria-expanded={picker === kind}
            onClick={() => onPicker(picker === kind ? undefined : kind)}
          >
            {label}
          </ChipButton>
        ))}
        <span className="ml-auto text-xs text-on-surface-variant tabular-nums">
          {t('projectsPage.card.tasks', { done, total })}
        </span>
      </div>
      {picker === 'status' && (
        <ChoiceGrid
          label={t('projects.status')}
          choices={statusChoices(t)}
          value={project.status}
          onChoose={(status) => {
            // The result is not waited for: the picker closes at once, while the chip's label
            // follows project.status whenever that changes.
            void actions.setProjectStatus(project.id, status);
            closePicker();
          }}
        />
      )}
      {picker === 'priority' && (
        <ChoiceGrid
          label={t('projectsPage.priority')}
          choices={priorityChoices(t)}
          value={project.priority}
          onChoose={(priority) => {
            // Works like the status choice above, with the priority chip getting the focus back.
            void actions.setProjectPriority(project.id, priority);
            closePicker();
          }}
        />
      )}
      <button type="button" onClick={() => onSelectProject(project)} className="group text-left">
        <span className="block text-lg font-semibold group-hover:text-primary">
          {project.title}
        </span>
        <span className="line-clamp-2 text-sm text-on-surface-variant">{project.description}</span>
      </button>
      <div>
        <ProgressBar value={percent} height={6} />
        <button
          type="button"
          aria-expanded={isExpanded}
          onClick={onExpand}
          className="mt-1 flex min-h-11 w-full items-center gap-2 text-left text-sm font-medium text-on-surface-variant"
        >
          <Icon name="checklist" size={20} />
          {t('projectsPage.card.subtasks', { n: total })}
          <Icon name={isExpanded ? 'expand_less' : 'expand_more'} size={20} className="ml-auto" />
        </button>
        <Collapse isOpen={isExpanded}>
          {entry}
          <div className="-mx-1 mt-1 max-h-64 overflow-y-auto px-1">
            <GrowingList items={project.tasks} step={30}>
              {(task) => (
                <li key={task.id} className="flex flex-wrap items-center justify-end gap-x-2">
                  <TaskCheck task={task} onToggle={() => actions.toggleTask(task)} />
                  <ChipButton onClick={() => onOpenPomodoro(task)}>
                    {t('projectsPage.focus')}
                  </ChipButton>
                </li>
              )}
            </GrowingList>
          </div>
        </Collapse>
      </div>
      <div className="mt-auto flex flex-wrap items-center justify-between gap-x-2 border-t border-outline-variant/60 pt-1">
        <button
          type="button"
          onClick={() => onSelectProject(project)}
          className="min-h-11 text-left text-sm font-semibold text-primary"
        >
          {t('projectsPage.card.details')}
        </button>
        <ChipButton
          icon="timer"
          title={t('projectsPage.startPomodoro')}
          onClick={() =>
            onOpenPomodoro(project.tasks.find((task) => !task.completed) ?? { text: project.title })
          }
        >
          {t('projectsPage.focus')}
        </ChipButton>
      </div>
    </article>
  );
}
