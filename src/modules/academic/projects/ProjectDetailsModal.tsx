/*
 * Shows one project in full: details, subtasks, attachments, due date, status and members. The
 * header button and the status cards both change the same number, `progress`, through
 * `setProgress`, and the sheet redraws from the `project` it is given. The due badge is worked out
 * by `dueCountdownBadge` from the current time. `Members` is a component of its own that also
 * opens the invitation sheet and keeps the name typed there.
 */
import { useState } from 'react';
import { type Translate, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { OptionPicker } from '@/ui/OptionPicker';
import { Pill } from '@/ui/Pill';
import { PillButton } from '@/ui/PillButton';
import { useNow } from '@/ui/useClock';
import { useSheet } from '@/ui/useSheet';
import type { Project } from '../data/projects';
import type { Resource } from '../data/resources';
import type { Subject } from '../data/subjects';
import { daysUntilDue, formatDue, isCompleted, isOverdue, splitMembers } from '../rules/projects';
import { type DetailActions, DetailSheet } from '../shared/DetailSheet';
import { Section } from '../shared/Section';
import { Attachments } from './Attachments';
import { InviteCollaboratorModal } from './InviteCollaboratorModal';
import { Subtasks } from './Subtasks';
import { useProjectStatus } from './useProjectStatus';

/**
 * `value` is the progress that gets written, and `name` completes the text key. The picker
 * compares `value` with the project's progress, so a value in between, such as 30, matches none of
 * the three.
 */
const STATUSES = [
  { value: 0, name: 'pending', icon: 'pending', iconColor: 'text-blue-500' },
  { value: 50, name: 'inProgress', icon: 'trending_up', iconColor: 'text-amber-500' },
  { value: 100, name: 'completed', icon: 'check_circle', iconColor: 'text-emerald-500' },
] as const;

interface ProjectDetailsProps extends DetailActions {
  project: Project;
  /**
   * Undefined when no subject was found. The sheet then takes the project's own colour and the tag
   * for a missing subject.
   */
  subject: Subject | undefined;
  resources: Resource[];
}

/**
 * The props not named here are gathered in `actions` and handed on to `DetailSheet` untouched.
 */
export function ProjectDetailsModal({
  project,
  subject,
  resources,
  ...actions
}: ProjectDetailsProps) {
  const { t } = useTranslation();
  const setProgress = useProjectStatus(t('academic.statusUpdated'));
  const now = useNow();
  // Undefined leaves the badge out, and so does a progress of 100. The check must be against
  // undefined, because 0 is a valid value and means due today.
  const days = daysUntilDue(project, now);
  // Decides what the header button writes: 100 for an open project, 0 for a completed one.
  // Reopening therefore starts from nothing; a project that stood at 50 before completion does not
  // return to 50.
  const isDone = isCompleted(project);

  return (
    <DetailSheet
      {...actions}
      color={subject?.color || project.color}
      title={project.title}
      tag={subject?.name ?? t('academic.noSubject')}
      action={
        <button
          type="button"
          title={t(isDone ? 'academicPage.project.reopen' : 'academic.projectCompleteTitle')}
          onClick={() => setProgress(project.id, isDone ? 0 : 100)}
          className={`flex min-h-11 shrink-0 items-center gap-1.5 rounded-full px-4 text-sm font-semibold shadow-sm transition focus-visible:outline-white active:scale-95 ${isDone ? 'bg-success text-on-success' : 'bg-surface text-on-surface'}`}
        >
          <Icon name={isDone ? 'check_circle' : 'radio_button_unchecked'} size={20} />
          {t(isDone ? 'academicPage.project.status.completed' : 'academic.markComplete')}
        </button>
      }
    >
      <div className="grid grid-cols-1 items-start gap-3 *:flex *:flex-col *:gap-3 md:grid-cols-[minmax(0,1fr)_15rem]">
        <div>
          {project.details && (
            <Section framed icon="description" title={t('academic.detailsTitle')}>
              <p className="whitespace-pre-wrap text-on-surface-variant">{project.details}</p>
            </Section>
          )}
          <Subtasks project={project} />
          <Attachments project={project} resources={resources} />
        </div>
        <div>
          <Section framed icon="calendar_month" title={t('academic.finalDelivery')}>
            <div className="flex flex-wrap items-center justify-between gap-2">
              <p className="font-medium tabular-nums">
                {project.due_date ? formatDue(project) : t('academic.noDate')}
              </p>
              {days !== undefined && project.progress !== 100 && (
                <Pill icon="schedule" {...dueCountdownBadge(days, isOverdue(project, now), t)} />
              )}
            </div>
          </Section>
          <Section framed icon="flag" title={t('academic.statusLabel')}>
            <OptionPicker<number>
              variant="cards"
              ariaLabel={t('academic.statusLabel')}
              value={project.progress}
              onChange={(progress) => setProgress(project.id, progress)}
              options={STATUSES.map(({ name, ...option }) => ({
                ...option,
                label: t(`academicPage.project.status.${name}`),
              }))}
            />
          </Section>
          <Members project={project} />
        </div>
      </div>
    </DetailSheet>
  );
}

/**
 * Gives the text and colour of the due badge as props for `Pill`. The checks run from most to
 * least urgent and the first match wins, so their order is part of the result.
 */
function dueCountdownBadge(days: number, isLate: boolean, t: Translate) {
  // Negative days are past days and are shown as a positive count: -3 gives `late` with n = 3,
  // while -1 takes the singular text `lateOne`.
  if (days < 0) {
    const children = t(`academicPage.project.${days === -1 ? 'lateOne' : 'late'}`, { n: -days });
    return { children, color: 'bg-error/10 text-error' };
  }
  // Reached with 0 or more days left, for a project that already counts as overdue. It has to come
  // before the check for 0, or such a project would be shown as merely due today.
  if (isLate) {
    const children = t('academicPage.project.status.overdue');
    return { children, color: 'bg-error/10 text-error' };
  }
  if (days === 0) {
    return {
      children: t('academicPage.project.dueToday'),
      color: 'bg-orange-500/15 text-orange-500',
    };
  }
  // From here on `days` is at least 1: 1 reads as tomorrow, 2 and more as a number of days left.
  return days === 1
    ? { children: t('academic.tomorrow'), color: 'bg-amber-500/20 text-amber-500' }
    : {
        children: t('academicPage.project.daysLeft', { n: days }),
        color: 'bg-primary/10 text-primary',
      };
}

function Members({ project }: { project: Project }) {
  const { t } = useTranslation();
  const [isInviting, invite, stopInviting] = useSheet();
  // Held here and not in the invitation sheet, which is unmounted on closing. A name typed halfway
  // is thus still there when the sheet is opened again.
  const [handle, setHandle] = useState('');
  // The stored text can name a member twice. The names serve as keys below, so duplicates are
  // dropped first; the `Set` keeps the order of first appearance.
  const members = [...new Set(splitMembers(project.members))];

  return (
    <Section framed icon="group" title={t('collaboration.teamMembers')}>
      <div className="flex flex-wrap gap-1.5 text-sm text-on-surface-variant">
        {members.length === 0 && t('academic.individualWork')}
        {members.map((member) => (
          <Pill key={member} icon="person">
            {member}
          </Pill>
        ))}
      </div>
      <PillButton icon="person_add" onClick={() => invite(true)}>
        {t('collaboration.inviteButton')}
      </PillButton>
      {isInviting && (
        <InviteCollaboratorModal
          project={project}
          typed={handle}
          onType={setHandle}
          onClose={stopInviting}
        />
      )}
    </Section>
  );
}
