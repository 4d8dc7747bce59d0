/*
 * The folder of one subject: its resources with search and category filters, a delete button on
 * each row and a form for adding more. The list is filtered from the props on each render, and
 * both counts show what is left after filtering. Pressing a row opens the content, while pressing
 * delete stores the resource in `doomed`, which brings up a confirmation before anything is
 * removed.
 */
import { useState } from 'react';
import { finderOf } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { EmptyState } from '@/ui/EmptyState';
import { FilterChip } from '@/ui/FilterChip';
import { IconButton } from '@/ui/IconButton';
import { SearchInput } from '@/ui/SearchInput';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useSheet } from '@/ui/useSheet';
import { type Resource, useDeleteResource } from '../data/resources';
import type { Subject } from '../data/subjects';
import { formatLocalDate } from '../rules/dates';
import { type DetailActions, DetailSheet } from '../shared/DetailSheet';
import { Section } from '../shared/Section';
import { CATEGORY_CHIPS } from './fields';
import { openResource } from './openResource';
import { QuickAdd } from './QuickAdd';
import { describeContent, ResourceRow } from './ResourceRow';

/**
 * The category chips with 'all' in front, which is not a category of a resource but switches the
 * category test off.
 */
const FILTERS = [
  { value: 'all', icon: 'apps', text: 'academic.categoryAll' } as const,
  ...CATEGORY_CHIPS,
];

interface FolderProps extends DetailActions {
  subject: Subject;
  /**
   * May include resources of other subjects; the filter below picks out this folder's own.
   */
  resources: Resource[];
}

export function SubjectResourceFolderModal({ subject, resources, ...actions }: FolderProps) {
  const { t } = useTranslation();
  const remove = useDeleteResource();
  const [search, setSearch] = useState('');
  const [category, setCategory] = useState('all');
  // The resource waiting for confirmation. The dialog is on screen as long as this is set, and
  // `stopAsking` is what it calls on closing.
  const [doomed, askToDelete, stopAsking] = useSheet<Resource>();

  // Trimmed here and in `isFiltered` alike, so spaces alone neither narrow the list nor count as a
  // filter.
  const isFound = finderOf(search.trim());
  // A resource must pass all three tests: subject, category and title. One without a category
  // appears under 'all' and under no other chip.
  const shown = resources.filter(
    (resource) =>
      resource.subject_id === subject.id &&
      (category === 'all' || resource.category === category) &&
      isFound(resource.title),
  );
  // Tells an empty folder from a filter without matches, which need different messages.
  const isFiltered = search.trim() !== '' || category !== 'all';
  // Falls from 1 to 0 when both filters are cleared. The clear button disappears at that moment,
  // so the focus needs a new place, here the block with the search and the chips.
  const filters = useFocusAfterRemoval<HTMLDivElement>(Number(isFiltered));
  // Both must be reset together, since either one alone could keep the list empty.
  const clearFilters = () => {
    setSearch('');
    setCategory('all');
  };
  // Offers to clear the filters when they hide everything; a folder that is really empty has
  // nothing to clear and gets a plain message.
  const empty = isFiltered ? (
    <EmptyState
      icon="search_off"
      title={t('academic.noResourcesMatchFilter')}
      retryText={t('academic.clearFilters')}
      onRetry={clearFilters}
    />
  ) : (
    <EmptyState icon="inventory_2" title={t('academic.noResources')} />
  );

  return (
    <DetailSheet
      {...actions}
      color={subject.color}
      title={subject.name}
      tag={`${shown.length} ${t('academic.resources')}`}
    >
      <div ref={filters} tabIndex={-1} className="flex flex-col gap-2 outline-none">
        <SearchInput
          placeholder={t('academic.resourceSearchFolderPlaceholder')}
          value={search}
          onChange={setSearch}
        />
        <div className="scroll-row -mx-5 gap-2 px-5 py-1 md:flex-wrap">
          {FILTERS.map(({ value, icon, text }) => (
            <FilterChip
              key={value}
              icon={icon}
              label={t(text)}
              active={value === category}
              onPress={() => setCategory(value)}
            />
          ))}
        </div>
      </div>
      <Section title={t('academic.allResources')} counts={[shown.length]}>
        {shown.length === 0 && empty}
        {shown.map((resource) => (
          <ResourceRow
            key={resource.id}
            resource={resource}
            detail={`${formatLocalDate(new Date(resource.created_at))} • ${describeContent(resource, t)}`}
            onOpen={openResource}
          >
            <IconButton
              icon="delete"
              size={20}
              label={t('academicPage.resource.remove')}
              onPress={() => askToDelete(resource)}
              className="mr-1"
            />
          </ResourceRow>
        ))}
      </Section>
      <Section framed title={t('academic.addResource')}>
        <QuickAdd subjectId={subject.id} />
      </Section>
      {doomed && (
        <DeleteDialog
          title={t('academic.deleteResourceTitle')}
          message={t('academic.deleteResourceMessage')}
          onDelete={() => remove.mutateAsync(doomed)}
          onClose={stopAsking}
        />
      )}
    </DetailSheet>
  );
}
