/*
 * Draws one card of the stage board, either for a task or for a whole project. The presence of a
 * task in the card decides which: a task shows its text, a link to its project and a timer button,
 * a project shows its category and summary. Dragging and the stage picker both come from the
 * shared board object, so the card holds no state of its own. Whichever way a move is made, it
 * ends in the board's move functions.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { useProjectCategories } from '../data/categories';
import { Chip, ChipButton } from '../page/Chips';
import { ChoiceGrid } from '../page/ChoiceGrid';
import { stageChoices } from '../page/options';
import type { BoardCard } from '../rules/boards';
import { resolveProjectCategory } from '../rules/categories';
import type { TaskStage } from '../rules/vocabulary';
import { CARD, ProjectLink, ProjectSummary } from './BoardParts';
import type { Board } from './useBoard';
import type { CardLinks } from './view';

interface KanbanCardProps extends CardLinks {
  card: BoardCard;
  /**
   * The place where the card now stands. It is both the source recorded by a drag and the choice
   * marked in the picker.
   */
  stage: TaskStage;
  /**
   * Must be the same object for all cards of a board, because its single pickerId is what keeps
   * two pickers from being open at once.
   */
  board: Board<TaskStage>;
}

/**
 * A task with 25 spent minutes shows "25m" on its timer button, while one with 0 shows the focus
 * text. Either way the button passes on the task itself.
 */
export function KanbanCard({
  card,
  stage,
  board,
  onSelectProject,
  onOpenPomodoro,
}: KanbanCardProps) {
  const { t } = useTranslation();
  const { project, task } = card;
  // The category is needed for task cards too, where its icon marks the project link. The hook
  // therefore runs on each render, before the layouts part.
  const category = resolveProjectCategory(project, useProjectCategories());
  // Names both the button and the grid that it opens, so the two stay in step for screen readers.
  const moveLabel = t(task ? 'projectsPage.kanban.stage' : 'projectsPage.kanban.move');

  // The drag props sit on the whole list item, so a drag can start outside the handle as well. The
  // picker opens only in the card whose id equals pickerId.
  return (
    <li data-card={card.id} {...board.dragProps(card, stage)} className={CARD}>
      <div className="flex items-start justify-between gap-2 @max-[11rem]:flex-wrap">
        {task ? (
          <p className="flex min-w-0 items-baseline gap-2 pt-1 text-sm font-medium">
            <span
              className={`size-2 shrink-0 rounded-full md:hidden ${task.completed ? 'bg-emerald-500' : 'bg-primary'}`}
            />
            <span className="min-w-0 md:line-clamp-2">{task.text}</span>
          </p>
        ) : (
          <Chip label={category.name} icon={category.icon} />
        )}
        {board.isWide ? (
          // The handle also opens the picker, for keyboards and touch screens.
          <button
            type="button"
            aria-label={moveLabel}
            title={moveLabel}
            {...board.pickerButton(card)}
            className="-mr-1 flex size-7 shrink-0 items-center justify-center rounded-lg text-on-surface-variant hover:bg-surface-container"
          >
            <Icon name="drag_indicator" size={18} />
          </button>
        ) : (
          <ChipButton
            endIcon={task ? 'expand_more' : 'unfold_more'}
            className="shrink-0"
            {...board.pickerButton(card)}
          >
            {moveLabel}
          </ChipButton>
        )}
      </div>
      {task ? (
        <div className="flex flex-wrap items-center justify-end gap-x-2 border-t border-outline-variant/60 pt-2">
          <ProjectLink project={project} icon={category.icon} onSelect={onSelectProject} />
          <ChipButton
            icon="timer"
            title={t('projectsPage.startPomodoroOnTask')}
            onClick={() => onOpenPomodoro(task)}
          >
            {task.spent_minutes > 0 ? `${task.spent_minutes}m` : t('projectsPage.focus')}
          </ChipButton>
        </div>
      ) : (
        <ProjectSummary
          project={project}
          onSelect={onSelectProject}
          clamp="line-clamp-2 md:line-clamp-1"
        />
      )}
      {board.pickerId === card.id && (
        <ChoiceGrid
          label={moveLabel}
          choices={stageChoices(t)}
          value={stage}
          onChoose={(next) => board.choose(card, next)}
        />
      )}
    </li>
  );
}
