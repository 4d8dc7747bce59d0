/*
 * Shows the projects as a grid of cards under a row of status filters. The chosen filter narrows
 * the list, and an empty result brings up a notice. The list also holds what its cards must share:
 * which picker is open, which card is expanded and the text being typed for a new subtask. Each
 * card gets its own view of that state and reports changes back by project id.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { FilterChip } from '@/ui/FilterChip';
import { GrowingList } from '../page/GrowingList';
import { TaskEntry } from '../page/TaskEntry';
import { useWorkspaceActions } from '../page/useWorkspaceActions';
import { PROJECT_STATUSES } from '../rules/vocabulary';
import { type CardPicker, ProjectCard } from './ProjectCard';
import type { ViewProps } from './view';

/**
 * Each value is also the end of a text key, such as projects.filterAll, so a new status needs a
 * matching text.
 */
const FILTERS = ['All', ...PROJECT_STATUSES] as const;
/**
 * On large screens the grid has 12 columns: the first two cards take 7 + 5 and fill a row, and
 * later ones take 4 each, three to a row. Eleven cards, the step of the list, thus make four full
 * rows.
 */
const LEADING_SPANS = ['lg:col-span-7', 'lg:col-span-5'];

export function ProjectList({ projects, ...links }: ViewProps) {
  const { t } = useTranslation();
  const actions = useWorkspaceActions();
  const [filter, setFilter] = useState<(typeof FILTERS)[number]>('All');
  // Kept with the project's id so that opening a picker on one card closes that of another. An
  // entry without a kind means closed.
  const [picker, setPicker] = useState<{ id: string; kind?: CardPicker }>();
  // A single id, so expanding one card collapses the one before it.
  const [expandedId, setExpandedId] = useState<string>();
  const [draft, setDraft] = useState('');
  // The key on the list below is the filter, so another filter mounts a new list rather than
  // carrying over how far the old one had grown.
  const shown = projects.filter(({ status }) => filter === 'All' || status === filter);

  return (
    <>
      <div className="scroll-row -mx-1 gap-2 p-1">
        {FILTERS.map((one) => (
          <FilterChip
            key={one}
            label={t(`projects.filter${one}`)}
            active={one === filter}
            onPress={() => setFilter(one)}
          />
        ))}
      </div>
      {shown.length === 0 && (
        <EmptyState
          icon="folder_open"
          title={t('projects.emptyState')}
          description={t('projects.emptyStateHint')}
        />
      )}
      <GrowingList
        key={filter}
        items={shown}
        step={11}
        className="stagger grid grid-cols-1 gap-3 md:grid-cols-2 lg:grid-cols-12"
      >
        {(project, index) => (
          <li
            key={project.id}
            data-card={project.id}
            className={
              shown.length === 1 ? 'col-span-full' : (LEADING_SPANS[index] ?? 'lg:col-span-4')
            }
          >
            <ProjectCard
              {...links}
              project={project}
              actions={actions}
              picker={picker?.id === project.id ? picker.kind : undefined}
              onPicker={(kind) => setPicker({ id: project.id, kind })}
              isExpanded={expandedId === project.id}
              onExpand={() => setExpandedId(expandedId === project.id ? undefined : project.id)}
              entry={
                <TaskEntry
                  placeholder={t('projectsPage.card.addSubtask')}
                  text={draft}
                  setText={setDraft}
                  onAdd={(text) => actions.appendProjectTask(project, text)}
                />
              }
            />
          </li>
        )}
      </GrowingList>
    </>
  );
}
