/*
 * Shows projects and tasks as cards in quadrants by priority, lets them be dragged between
 * quadrants, and adds tasks directly to one. The cards are worked out from the projects passed in,
 * while the component itself keeps only which entry field is open and the text typed so far.
 * Drops, ticks and new tasks go out through the workspace actions, and the board changes when new
 * projects come back as props.
 */
import { useMemo, useState } from 'react';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { AddButton } from '@/ui/AddButton';
import { IconButton } from '@/ui/IconButton';
import { TextInput } from '@/ui/TextInput';
import { useRunOnce } from '@/ui/useRunOnce';
import { GrowingList } from '../page/GrowingList';
import { priorityChoices } from '../page/options';
import { TaskCheck } from '../page/TaskCheck';
import { onEnter } from '../page/TaskEntry';
import { useWorkspaceActions } from '../page/useWorkspaceActions';
import { matrixItemsForQuadrant, receivingProject, taskCardId } from '../rules/boards';
import { cutText, PRIORITY_QUADRANTS, type PriorityQuadrant } from '../rules/vocabulary';
import { CountBadge, DROP_MARK, EmptyPlace, PlaceIcon } from './BoardParts';
import { MatrixCard } from './MatrixCard';
import { useBoard } from './useBoard';
import type { ViewProps } from './view';

export function EisenhowerMatrix({ projects, ...links }: ViewProps) {
  const { t } = useTranslation();
  const actions = useWorkspaceActions();
  // One board handles both kinds of card: dropping a project sets the project's priority, dropping
  // a task sets only that task's.
  const board = useBoard<PriorityQuadrant>({
    moveProject: actions.setProjectPriority,
    moveTask: actions.setTaskPriority,
    sourceKey: 'sourcePriority',
  });
  // A single value, so opening the field in one quadrant closes it in another.
  const [addingTo, setAddingTo] = useState<PriorityQuadrant>();
  // Texts are kept per quadrant, so a half-typed task is still there after switching to another
  // quadrant and back.
  const [drafts, setDrafts] = useState<Partial<Record<PriorityQuadrant, string>>>({});
  // Shared by all quadrants. It also makes the field read-only while an entry is being saved, so
  // the text can't change under the save.
  const adding = useRunOnce();
  // Recomputed only when the projects change, not at each key typed or card dragged. The lists
  // follow the order of PRIORITY_QUADRANTS and are later picked by index, so priorityChoices has
  // to return the quadrants in that same order.
  const cardLists = useMemo(
    () => PRIORITY_QUADRANTS.map((one) => matrixItemsForQuadrant(projects, one)),
    [projects],
  );
  // Keeps the value, icon and colour of each priority but replaces its label with the matrix
  // title.
  const quadrants = priorityChoices(t).map((choice) => ({
    ...choice,
    label: t(`projectsPage.matrix.titles.${choice.value}`),
  }));

  const quickAddToQuadrant = (quadrant: PriorityQuadrant) =>
    adding.run(async () => {
      const text = cutText(drafts[quadrant] ?? '');
      // With no text left there is nothing to add, and the field stays open.
      if (!text) return;
      // A task needs a project to belong to, so one is chosen from the projects and the quadrant.
      // If there is none, a notice says so and nothing is stored. If storing fails, the early
      // return keeps the text and the open field for another try.
      const project = receivingProject(projects, quadrant);
      if (!project) showToast({ message: t('projectsPage.matrix.needsProject'), icon: 'folder' });
      else if (!(await actions.appendProjectTask(project, text, quadrant))) return;
      // Saving takes time and the user may have typed in another quadrant meanwhile. Working from
      // the current drafts clears this one text and leaves the others.
      setDrafts((now) => ({ ...now, [quadrant]: '' }));
      // Closes the field only if it is still the open one, so a field opened elsewhere during the
      // save stays open.
      setAddingTo((now) => (now === quadrant ? undefined : now));
    });

  return (
    <div className="grid grid-cols-1 gap-3 md:grid-cols-2">
      {quadrants.map(({ value, label, icon, color }, at) => {
        const cards = cardLists[at] ?? [];
        // A project's own card has no task and therefore always counts as open.
        const open = cards.filter(({ task }) => !task?.completed);
        // Unwraps the ticked cards into plain tasks and drops the rest. From a project card, an
        // open task and a ticked one, open gets the first two and completed gets the third; the
        // badge then shows 2.
        const completed = cards.flatMap(({ task }) => (task?.completed ? task : []));
        const isTarget = board.dropTarget === value;
        const placeholder = t('projectsPage.matrix.newTask', { quadrant: label });
        // The quadrant's colour is set as text colour on the section, from which border and
        // background take their tint, and the direct children are set back to the normal text
        // colour. The data-card values mark the quadrant and its completed tasks for lookup in the
        // page. Both lists grow in steps of 8, so a full quadrant doesn't draw every card at once.
        return (
          <section
            key={value}
            data-card={value}
            aria-label={label}
            {...board.dropProps(value)}
            className={`rounded-2xl border border-current/20 bg-current/4 *:text-on-surface md:min-h-60 ${color} ${isTarget ? DROP_MARK : ''}`}
          >
            <header className="flex flex-wrap items-center justify-end gap-x-2 p-3">
              <PlaceIcon icon={icon} color={color} />
              <div className="max-w-full flex-1 basis-24">
                <h2 className="text-sm font-bold tracking-wide uppercase">{label}</h2>
                <p className="text-xs text-on-surface-variant">
                  {t(`projectsPage.matrix.subtitles.${value}`)}
                </p>
              </div>
              <IconButton
                icon="add"
                label={t('projectsPage.matrix.add')}
                aria-expanded={addingTo === value}
                onPress={() => setAddingTo(addingTo === value ? undefined : value)}
              />
              <CountBadge count={open.length} />
            </header>
            {addingTo === value && (
              <div className="flex flex-wrap items-center justify-end gap-2 px-3 pb-3 *:first:flex-1 *:first:basis-32">
                <TextInput
                  autoFocus
                  aria-label={placeholder}
                  placeholder={placeholder}
                  readOnly={adding.isRunning}
                  value={drafts[value] ?? ''}
                  onChange={({ target }) => setDrafts({ ...drafts, [value]: target.value })}
                  onKeyDown={onEnter(() => quickAddToQuadrant(value))}
                />
                <AddButton onPress={() => quickAddToQuadrant(value)}>{t('common.add')}</AddButton>
              </div>
            )}
            <div className="relative px-3 pb-3">
              {cards.length === 0 && <EmptyPlace isTarget={isTarget} />}
              <div className="max-h-96 overflow-y-auto">
                <GrowingList items={open} step={8} className="space-y-2">
                  {(card) => (
                    <MatrixCard
                      key={card.id}
                      card={card}
                      quadrant={value}
                      quadrants={quadrants}
                      board={board}
                      onToggle={actions.toggleTask}
                      {...links}
                    />
                  )}
                </GrowingList>
              </div>
              {completed.length > 0 && (
                <h3 className="mt-3 text-xs font-semibold text-on-surface-variant">
                  {t('projectsPage.matrix.completed', { n: completed.length })}
                </h3>
              )}
              <div className="max-h-40 overflow-y-auto px-3">
                <GrowingList items={completed} step={8}>
                  {(task) => (
                    <li key={task.id} data-card={taskCardId(task)}>
                      <TaskCheck task={task} onToggle={() => actions.toggleTask(task)} />
                    </li>
                  )}
                </GrowingList>
              </div>
            </div>
          </section>
        );
      })}
    </div>
  );
}
