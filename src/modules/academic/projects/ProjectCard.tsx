/*
 * Draws one project as a list item with its subject, status, progress, due date and subtasks.
 * Nothing is stored or saved here: the caller supplies the status bucket and handles both presses.
 * The card is one large button for opening, and the round toggle lies over its corner as a
 * sibling, because buttons must not be nested; a press on the toggle therefore does not open the
 * project as well.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Pill } from '@/ui/Pill';
import { ProgressBar } from '@/ui/Progress';
import type { Project } from '../data/projects';
import type { Subject } from '../data/subjects';
import { getSubjectStyles } from '../rules/colors';
import { formatDue, type ProjectBucket, percentDone } from '../rules/projects';
import { CARD_BUTTON } from '../shared/buttons';

/**
 * Keyed by bucket, so a new bucket needs an entry here. Each entry is spread into `Pill`, which
 * means that its field names must be props of that component.
 */
const PROJECT_STATUS_META = {
  pending: { icon: 'schedule', color: 'bg-blue-500/10 text-blue-500' },
  upcoming: { icon: 'warning', color: 'bg-yellow-500/20 text-yellow-500' },
  overdue: { icon: 'error', color: 'bg-error/10 text-error' },
  completed: { icon: 'check_circle', color: 'bg-success/10 text-success' },
};

interface ProjectCardProps {
  project: Project;
  subject: Subject;
  /**
   * Worked out by the caller, so that the card and the list it is sorted into agree on the status.
   */
  bucket: ProjectBucket;
  onOpen: () => void;
  /**
   * Called for completing as well as for reopening; the caller tells them apart by the bucket.
   */
  onToggle: () => void;
}

export function ProjectCard({ project, subject, bucket, onOpen, onToggle }: ProjectCardProps) {
  const { t } = useTranslation();
  // Each subtask becomes one segment of equal width, green when completed, followed by a count
  // such as 2/5. A project without subtasks shows no such row.
  const { subtasks } = project;
  const percent = percentDone(project);
  // Follows the bucket and not the percentage, so the struck title, the green bar and the toggle's
  // icon change together with the list the card is in.
  const isDone = bucket === 'completed';
  // Affects the text of the pill alone. A pending project at 40 percent reads as in progress but
  // keeps the icon and colour of `pending`, since the styles are looked up by bucket. An overdue
  // project at 40 percent still reads as overdue.
  const status = bucket === 'pending' && percent > 0 ? 'inProgress' : bucket;

  return (
    <li className="relative">
      <button type="button" onClick={onOpen} className={`${CARD_BUTTON} flex flex-col gap-2 p-4`}>
        <span
          className={`line-clamp-2 max-w-full pr-10 font-semibold ${isDone ? 'text-on-surface-variant line-through' : ''}`}
        >
          {project.title}
        </span>
        <span className="flex max-w-full flex-wrap gap-1.5 pr-8">
          <Pill color={getSubjectStyles(subject.color).solid}>{subject.name}</Pill>
          <Pill {...PROJECT_STATUS_META[bucket]}>{t(`academicPage.project.status.${status}`)}</Pill>
        </span>
        <span className="mt-1 flex w-full flex-wrap justify-between gap-x-3 text-xs text-on-surface-variant tabular-nums">
          <span>{t('academicPage.project.percentDone', { n: percent })}</span>
          {project.due_date && (
            <span>{t('academicPage.project.due', { date: formatDue(project) })}</span>
          )}
        </span>
        <ProgressBar
          value={percent}
          height={6}
          className={`w-full ${isDone ? 'text-success' : 'text-primary'}`}
        />
        {subtasks.length > 0 && (
          <span className="flex w-full items-center gap-2 text-xs text-on-surface-variant tabular-nums">
            <Icon name="assignment_turned_in" size={16} label={t('academic.subtasks')} />
            <span className="flex min-w-0 flex-1 gap-0.5">
              {subtasks.map(({ id, title, is_completed }) => (
                <span
                  key={id}
                  title={title}
                  className={`h-1.5 flex-1 rounded-full ${is_completed ? 'bg-success' : 'bg-surface-container-highest'}`}
                />
              ))}
            </span>
            {`${subtasks.filter((subtask) => subtask.is_completed).length}/${subtasks.length}`}
          </span>
        )}
      </button>
      <IconButton
        icon={isDone ? 'check_circle' : 'radio_button_unchecked'}
        label={t(isDone ? 'academic.projectReopenTitle' : 'academic.projectCompleteTitle')}
        onPress={onToggle}
        className={`absolute top-1.5 right-1.5 ${isDone ? 'text-success!' : ''}`}
      />
    </li>
  );
}
