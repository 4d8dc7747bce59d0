/*
 * Lists the projects of the active semester as cards, with chips to filter by status and subject.
 * Projects are first paired with their subject and status bucket, then narrowed by subject, and
 * last split into a main list and a folded list of completed ones. The filters belong to the
 * parent and change through `onFilter`, and editor and details are opened through `open`. The
 * toggle on a card writes a progress of 0 or 100.
 */
import { useTranslation } from '@/core/texts';
import { Disclosure } from '@/ui/Collapse';
import { EmptyState } from '@/ui/EmptyState';
import { FilterChip } from '@/ui/FilterChip';
import { useNow } from '@/ui/useClock';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import type { Project } from '../data/projects';
import type { Subject } from '../data/subjects';
import type { Open } from '../page/places';
import { PROJECT_BUCKETS, type ProjectBucket, projectStatusBucket } from '../rules/projects';
import { SubjectChip } from '../shared/buttons';
import { ProjectCard } from './ProjectCard';
import { useProjectStatus } from './useProjectStatus';

export interface ProjectFilters {
  status: ProjectBucket | 'all';
  /**
   * Left out when all subjects are shown. The chip for all subjects clears it by passing on
   * `status` alone.
   */
  subjectId?: string;
}

interface ProjectsTabProps {
  /** Of the active semester. */
  subjects: Subject[];
  /** Of all semesters. */
  projects: Project[];
  filters: ProjectFilters;
  onFilter: (filters: ProjectFilters) => void;
  open: Open;
}

const CHIP_ROW = 'scroll-row -mx-4 gap-2 px-4 py-1 lg:-mx-1 lg:flex-wrap lg:px-1';

export function ProjectsTab({ subjects, projects, filters, onFilter, open }: ProjectsTabProps) {
  const { t } = useTranslation();
  // One time for the whole render, so that every card is sorted into its bucket by the same
  // moment.
  const now = useNow();
  const setProgress = useProjectStatus(t('academic.projectReopenedToast'));
  const { status, subjectId } = filters;

  // The projects span all semesters but the subjects just the active one, so a project whose
  // subject is not found is dropped. This is what limits the tab to the active semester. Returning
  // an empty or one-element array lets `flatMap` filter and pair in a single pass.
  const cards = projects.flatMap((project) => {
    const subject = subjects.find(({ id }) => id === project.subject_id);
    return subject ? [{ project, subject, bucket: projectStatusBucket(project, now) }] : [];
  });
  const listed = cards.filter(({ subject }) => !subjectId || subject.id === subjectId);
  // Under 'all' the completed projects are held back for the folded list. Any other status shows
  // exactly its own bucket, so choosing 'completed' puts those projects in the main list.
  const main = listed.filter(({ bucket }) =>
    status === 'all' ? bucket !== 'completed' : bucket === status,
  );
  // Empty unless the status is 'all', so no project is listed twice. With two pending and three
  // completed projects, 'all' gives a main list of two and a folded one of three, while
  // 'completed' gives three and none.
  const completed = status === 'all' ? listed.filter(({ bucket }) => bucket === 'completed') : [];
  // Has to stay above the early return below, since hooks must run in the same order on every
  // render. The element it refers to takes focus by script through `tabIndex={-1}`.
  const page = useFocusAfterRemoval<HTMLDivElement>(main.length, completed.length);

  // Tests `cards` and not `listed`: a filter without matches must keep the chips on screen, or
  // there would be no way to undo it here.
  if (cards.length === 0) {
    return (
      <EmptyState
        icon="task"
        title={t('academic.noProjectsPending')}
        description={t('academic.upToDate')}
        retryText={t('academic.newProject')}
        onRetry={() => open({ name: 'projectEditor' })}
      />
    );
  }

  // Subjects without projects get no chip, except the chosen one, whose chip must stay visible
  // while it filters. Comparing the objects themselves works because each card took its subject
  // from this same array.
  const busySubjects = subjects.filter(
    (subject) => subject.id === subjectId || cards.some((card) => card.subject === subject),
  );
  // Shared by the main and the folded list. The bucket decides what the toggle writes: 0 reopens a
  // completed project, 100 completes any other.
  const list = (shown: typeof cards) => (
    <ul className="flex flex-col gap-3 py-1">
      {shown.map((card) => (
        <ProjectCard
          key={card.project.id}
          {...card}
          onOpen={() => open({ name: 'project', project: card.project })}
          onToggle={() => setProgress(card.project.id, card.bucket === 'completed' ? 0 : 100)}
        />
      ))}
    </ul>
  );

  return (
    <div ref={page} tabIndex={-1} className="flex flex-col gap-2 outline-none">
      <div className={CHIP_ROW}>
        {(['all', ...PROJECT_BUCKETS] as const).map((one) => (
          <FilterChip
            key={one}
            variant="primary"
            label={t(`academic.projectStatus.${one}`)}
            active={one === status}
            onPress={() => onFilter({ ...filters, status: one })}
          />
        ))}
      </div>
      {(busySubjects.length > 1 || subjectId) && (
        <div className={CHIP_ROW}>
          <FilterChip
            label={t('academic.all')}
            active={!subjectId}
            onPress={() => onFilter({ status })}
          />
          {busySubjects.map((subject) => (
            <SubjectChip
              key={subject.id}
              subject={subject}
              isChosen={subject.id === subjectId}
              onPress={() => onFilter({ status, subjectId: subject.id })}
            />
          ))}
        </div>
      )}
      {main.length > 0 && list(main)}
      {main.length === 0 && status !== 'all' && status !== 'pending' && (
        <EmptyState
          icon="filter_list_off"
          title={t('academic.noProjectsMatching')}
          description={t('academic.noProjectsMatchingDesc')}
        />
      )}
      {completed.length > 0 && (
        <Disclosure
          title={`${t('academic.completedTitle')} (${completed.length})`}
          className="mt-2 border-outline-variant/60 border-t pt-2"
        >
          {list(completed)}
        </Disclosure>
      )}
    </div>
  );
}
