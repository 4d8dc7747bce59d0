/*
 * Draws projects and tasks as cards sorted into one place per task stage, and lets a card be moved
 * to another stage. The cards of each stage are worked out from the projects and joined to the
 * translated stage choices. A wide screen shows the stages side by side as drop areas, a narrow
 * one shows them as tabs with only the chosen stage below. Both layouts draw their cards through
 * the same helper and share one board state, which sends each move on to the workspace actions.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Tabs } from '@/ui/Tabs';
import { GrowingList } from '../page/GrowingList';
import { stageChoices } from '../page/options';
import { useWorkspaceActions } from '../page/useWorkspaceActions';
import { kanbanItemsForStage } from '../rules/boards';
import { statusForStage, TASK_STAGES, type TaskStage } from '../rules/vocabulary';
import { CountBadge, DROP_MARK, EmptyPlace, PlaceIcon } from './BoardParts';
import { KanbanCard } from './KanbanCard';
import { useBoard } from './useBoard';
import type { ViewProps } from './view';

export function KanbanBoard({ projects, ...links }: ViewProps) {
  const { t } = useTranslation();
  const actions = useWorkspaceActions();
  const [tab, setTab] = useState<TaskStage>('todo');
  const board = useBoard<TaskStage>({
    // A project stores a status, not a stage, so the stage is translated first. A task takes the
    // stage as it is.
    moveProject: (id, stage) => actions.setProjectStatus(id, statusForStage(stage)),
    moveTask: actions.setTaskStage,
    sourceKey: 'sourceStage',
  });
  // Depends on the projects alone, so a drag that only changes the highlighted place does not sort
  // the cards again.
  const cardLists = useMemo(
    () => TASK_STAGES.map((stage) => kanbanItemsForStage(projects, stage)),
    [projects],
  );
  // Lists and choices are paired by position, so stageChoices must keep the order of TASK_STAGES.
  // Were the two orders to differ, cards would stand under the wrong heading.
  const columns = stageChoices(t).map((stage, at) => ({ ...stage, cards: cardLists[at] ?? [] }));

  // The key matters in the tab layout: changing the tab gives the list a new key, so React mounts
  // a fresh one instead of keeping the state of the previous stage.
  const renderCards = ({ value, icon, cards }: (typeof columns)[number]) =>
    cards.length === 0 ? (
      <EmptyPlace
        key={value}
        icon={icon}
        isTarget={board.dropTarget === value}
        text={board.isWide ? undefined : t('projectsPage.kanban.noItems')}
      />
    ) : (
      <GrowingList key={value} items={cards} step={8} className="space-y-2">
        {(card) => <KanbanCard key={card.id} card={card} stage={value} board={board} {...links} />}
      </GrowingList>
    );

  // The tab state lives above this branch, so the chosen tab survives a change to the wide layout
  // and back.
  if (!board.isWide) {
    return (
      <Tabs
        label={t('projectsPage.views.kanban')}
        tabs={columns.map((column) => ({ ...column, badge: column.cards.length }))}
        value={tab}
        onChange={setTab}
      >
        {columns.filter(({ value }) => value === tab).map(renderCards)}
      </Tabs>
    );
  }
  return (
    <div className="flex gap-2 overflow-x-auto pb-2 xl:-mx-28">
      {columns.map((column) => (
        <section
          key={column.value}
          aria-label={column.label}
          {...board.dropProps(column.value)}
          className={`flex h-[max(22rem,100dvh-17rem)] min-w-56 flex-1 flex-col rounded-2xl bg-surface-container ${board.dropTarget === column.value ? DROP_MARK : ''}`}
        >
          <header className="flex items-center gap-2 p-3">
            <PlaceIcon icon={column.icon} color={column.color} />
            <h2 className="min-w-0 flex-1 text-xs font-bold tracking-wide uppercase">
              {column.label}
            </h2>
            <CountBadge count={column.cards.length} />
          </header>
          <div className="relative min-h-0 flex-1 overflow-y-auto px-2 pb-2">
            {renderCards(column)}
          </div>
        </section>
      ))}
    </div>
  );
}
