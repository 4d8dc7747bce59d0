/*
 * The resources overview: a search across all semesters on top, then either the matches or a few
 * recent resources followed by the subject folders. The typed text updates the input at once,
 * while a deferred copy of it drives the list and the choice between the two views. Pressing a row
 * or a folder calls `open` with the subject, so a resource is reached through its folder and not
 * opened from here.
 */
import { useDeferredValue, useMemo, useState } from 'react';
import { finderOf } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { IconTile } from '@/ui/IconTile';
import { Pill } from '@/ui/Pill';
import { SearchInput } from '@/ui/SearchInput';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import type { Resource } from '../data/resources';
import type { Subject } from '../data/subjects';
import type { Open } from '../page/places';
import { getSubjectStyles } from '../rules/colors';
import { CARD_BUTTON } from '../shared/buttons';
import { Section } from '../shared/Section';
import { ResourceRow } from './ResourceRow';

/**
 * How many resources show while nothing is searched. They are the first ones in the order
 * received, as nothing is sorted here.
 */
const RECENT = 4;

interface ResourcesTabProps {
  /** Of the active semester. */
  subjects: Subject[];
  /** Of all semesters. */
  resources: Resource[];
  /**
   * The memoised rows depend on this function, so passing a new one on each render would rebuild
   * them each time.
   */
  open: Open;
}

export function ResourcesTab({ subjects, resources, open }: ResourcesTabProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // Trimmed first, so a search of spaces counts as none. React may render with the old query while
  // the user types on, which means the rows can lag briefly behind the input.
  const query = useDeferredValue(search.trim());
  // The number falls from 1 to 0 when the search is cleared, which also takes away the clear
  // button that may hold the focus. The wrapper below has `tabIndex={-1}` so that it can receive
  // focus from code.
  const searchPlace = useFocusAfterRemoval<HTMLDivElement>(Number(query !== ''));

  // A single letter may match hundreds of rows, which must not hold up the typing.
  const rows = useMemo(() => {
    // Pairs each resource with its subject. One from another semester finds none, as `subjects`
    // covers the active semester alone; it can still be found by title, but its row is disabled
    // and has no subject line.
    const placed = resources.map((resource) => ({
      resource,
      subject: subjects.find(({ id }) => id === resource.subject_id),
    }));
    const isFound = finderOf(query);
    // A search runs over everything and matches the title or the subject's name, so typing a
    // subject lists its resources. The limit of four applies without a query.
    const shown = query
      ? placed.filter(({ resource, subject }) => isFound(resource.title, subject?.name))
      : placed.slice(0, RECENT);
    // The elements themselves are built inside the memo, so a render caused by a keystroke reuses
    // them while the query is unchanged. `content-visibility` lets the browser skip drawing rows
    // off screen, except one that holds the focus.
    return shown.map(({ resource, subject }) => (
      <div
        key={resource.id}
        className="[contain-intrinsic-size:auto_4.5rem] not-focus-within:[content-visibility:auto]"
      >
        <ResourceRow
          leadsToFolder
          resource={resource}
          detail={subject?.name}
          disabled={!subject}
          onOpen={() => subject && open({ name: 'folder', subject })}
        />
      </div>
    ));
  }, [resources, subjects, query, open]);

  return (
    <div className="flex flex-col gap-5">
      <div ref={searchPlace} tabIndex={-1} className="outline-none">
        <SearchInput
          placeholder={t('academic.resourceSearchAllPlaceholder')}
          value={search}
          onChange={setSearch}
        />
      </div>
      {rows.length > 0 && (
        <Section
          title={t(query ? 'academic.resourceSearchResults' : 'academic.recentResources')}
          action={query && <Pill>{`${rows.length} ${t('academic.resources')}`}</Pill>}
        >
          {rows}
        </Section>
      )}
      {query && rows.length === 0 && (
        <EmptyState
          icon="search_off"
          title={t('academic.noResourcesMatchFilter')}
          description={t('academic.noResourcesMatchFilterDesc')}
          retryText={t('academic.clearFilters')}
          onRetry={() => setSearch('')}
        />
      )}
      {!query && <Folders subjects={subjects} resources={resources} open={open} />}
    </div>
  );
}

/**
 * Shown while there is no search. It draws a folder for each subject of the active semester, even
 * an empty one, or a hint to add a subject when there are none.
 */
function Folders({ subjects, resources, open }: ResourcesTabProps) {
  const { t } = useTranslation();
  if (subjects.length === 0) {
    return (
      <EmptyState
        icon="folder_off"
        title={t('academic.noFolders')}
        description={t('academic.addSubjectToOrganize')}
      />
    );
  }
  // Walks the whole list once per subject. Resources whose subject is not among the folders are
  // counted nowhere.
  const countOf = ({ id }: Subject) => resources.filter((row) => row.subject_id === id).length;
  return (
    <Section title={t('academic.subjectFolders')}>
      <div className="grid grid-pairs gap-3">
        {subjects.map((subject) => (
          <button
            key={subject.id}
            type="button"
            onClick={() => open({ name: 'folder', subject })}
            className={`${CARD_BUTTON} flex min-w-0 flex-col items-start gap-1 p-4`}
          >
            <IconTile icon="folder" color={getSubjectStyles(subject.color).solid} />
            <span className="mt-2 line-clamp-2 max-w-full font-semibold hyphens-auto">
              {subject.name}
            </span>
            <Pill>{`${countOf(subject)} ${t('academic.items')}`}</Pill>
          </button>
        ))}
      </div>
    </Section>
  );
}
