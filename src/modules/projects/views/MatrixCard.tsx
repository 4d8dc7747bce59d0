/*
 * Draws one card of the priority board, for a task or for a whole project. A task card can be
 * ticked off, started in the timer or moved; a project card shows its task count and summary and
 * can be moved. The quadrant comes from the parent and the open picker from the shared board
 * object, so nothing is stored here. Drags and picker choices both go back through that board
 * object.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { Chip, ChipButton } from '../page/Chips';
import { ChoiceGrid } from '../page/ChoiceGrid';
import type { Choice } from '../page/options';
import type { BoardCard } from '../rules/boards';
import type { ProjectTask } from '../rules/projects';
import type { PriorityQuadrant } from '../rules/vocabulary';
import { CARD, ProjectLink, ProjectSummary } from './BoardParts';
import type { Board } from './useBoard';
import type { CardLinks } from './view';

interface MatrixCardProps extends CardLinks {
  card: BoardCard;
  /**
   * Where the card stands now: a drag records it as its source, and the picker marks it as the
   * current choice.
   */
  quadrant: PriorityQuadrant;
  /**
   * Handed in ready-made by the parent, so the card does not build the choices itself.
   */
  quadrants: Choice<PriorityQuadrant>[];
  board: Board<PriorityQuadrant>;
  /**
   * Gets the whole task, not just its id, when the checkbox is clicked.
   */
  onToggle: (task: ProjectTask) => void;
}

/**
 * The checkbox is controlled and fixed at unticked, so React sets it back after a click. The click
 * only reports the task through onToggle; any visible change must come from new props.
 */
export function MatrixCard({
  card,
  quadrant,
  quadrants,
  board,
  onToggle,
  onSelectProject,
  onOpenPomodoro,
}: MatrixCardProps) {
  const { t } = useTranslation();
  const { project, task } = card;
  // Serves as the button's name and as the picker's label. On a task card the button has only an
  // icon, so this text is its accessible name.
  const priority = t('projectsPage.priority');
  // Counts finished and open tasks alike. A count of 1 takes the singular text, while 0 and 2 take
  // the other one with the number filled in.
  const count = project.tasks.length;
  // Only a visual hint, shared by both layouts and hidden on narrow screens. The list item itself
  // carries the drag props, so the icon needs no handlers.
  const handle = (
    <Icon name="drag_indicator" size={18} className="text-on-surface-variant max-md:hidden" />
  );

  // The picker is drawn after either layout, inside the same list item, and choosing a quadrant
  // moves the card and closes the picker through board.choose.
  return (
    <li data-card={card.id} {...board.dragProps(card, quadrant)} className={CARD}>
      {task ? (
        <>
          <div className="-mb-2 flex items-start gap-2">
            <label
              title={t('projectsPage.matrix.markDone')}
              className="-m-3 flex size-11 shrink-0 cursor-pointer items-center justify-center"
            >
              <input
                type="checkbox"
                aria-label={task.text}
                checked={false}
                onChange={() => onToggle(task)}
                className="size-5 cursor-pointer"
              />
            </label>
            <p className="min-w-0 flex-1 pb-1 pl-1 text-sm font-medium">{task.text}</p>
            {handle}
          </div>
          <div className="flex flex-wrap items-center justify-end gap-2 @[13rem]:pl-8">
            <ProjectLink project={project} icon="folder" onSelect={onSelectProject} />
            <ChipButton
              icon="swap_horiz"
              aria-label={priority}
              title={priority}
              {...board.pickerButton(card)}
            />
            <ChipButton icon="timer" onClick={() => onOpenPomodoro(task)}>
              {t('projectsPage.focus')}
            </ChipButton>
          </div>
        </>
      ) : (
        <>
          <div className="flex flex-wrap items-center gap-2">
            <Chip icon="folder" label={t('projectsPage.matrix.project')} />
            <span className="mr-auto text-xs text-on-surface-variant">
              {t(count === 1 ? 'projectsPage.matrix.tasksOne' : 'projectsPage.matrix.tasks', {
                n: count,
              })}
            </span>
            <ChipButton icon="swap_horiz" {...board.pickerButton(card)}>
              {priority}
            </ChipButton>
            {handle}
          </div>
          <ProjectSummary project={project} onSelect={onSelectProject} />
        </>
      )}
      {board.pickerId === card.id && (
        <ChoiceGrid
          label={priority}
          choices={quadrants}
          value={quadrant}
          onChoose={(next) => board.choose(card, next)}
        />
      )}
    </li>
  );
}
