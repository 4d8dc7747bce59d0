/*
 * Shows one subject in a sheet: its professor, timetable, standing, and a preview of its projects
 * and resources. The rows come from studies, already loaded by the caller, and are narrowed here
 * to those with the subject's id. Nothing is written here: the sheet's own actions are passed on
 * to DetailSheet, and a press on a project leads away to the list of projects. Standing works out
 * the average and the grade still needed from the subject's cuts and the grading scale.
 */
import { config } from '@/core/config';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { PillButton } from '@/ui/PillButton';
import type { Grade } from '../data/grades';
import { useGradingScale } from '../data/preferences';
import type { Studies } from '../data/studies';
import type { Subject } from '../data/subjects';
import { openResource } from '../resources/openResource';
import { ResourceRow } from '../resources/ResourceRow';
import { formatLocalDate } from '../rules/dates';
import { computeNeededGrade } from '../rules/grades';
import { fixed } from '../rules/numbers';
import { sortScheduleByDay } from '../rules/schedule';
import { CARD_BUTTON } from '../shared/buttons';
import { type DetailActions, DetailSheet } from '../shared/DetailSheet';
import { Section } from '../shared/Section';
import { SlotRow } from './SlotRow';

/**
 * The limit for the projects and, separately, for the resources.
 */
const PREVIEWED = 3;

interface SubjectDetailsProps extends DetailActions {
  subject: Subject;
  studies: Studies;
  /**
   * Called after the sheet has been closed. It takes no project, so the caller cannot tell which
   * row was pressed.
   */
  onNavigateToProjects: () => void;
}

export function SubjectDetailsModal(props: SubjectDetailsProps) {
  // What remains in actions is the set that DetailSheet needs, so an action added to DetailActions
  // gets there without a change here.
  const { subject, studies, onNavigateToProjects, ...actions } = props;
  const { t } = useTranslation();
  // Serves projects, resources and grades alike. A row without a subject holds null and so belongs
  // to none.
  const isOwn = (row: { subject_id: string | null }) => row.subject_id === subject.id;
  // Keeps the order that studies has and cuts after the third: of five projects, the last two are
  // reached through the button that shows all.
  const projects = studies.projects.filter(isOwn).slice(0, PREVIEWED);
  const resources = studies.resources.filter(isOwn).slice(0, PREVIEWED);
  // Undefined for a subject without a semester, in which case the tag shows the general word for
  // one instead of a name.
  const semester = studies.semesters.find(({ id }) => id === subject.semester_id);
  // Used by the button that shows all and by each project row, so a row opens the list of projects
  // and not the project itself.
  const showProjects = () => {
    actions.onClose();
    onNavigateToProjects();
  };

  return (
    <DetailSheet
      {...actions}
      color={subject.color}
      title={subject.name}
      tag={`${semester?.name ?? t('academic.semester')} • ${subject.credits ?? 0} ${t('academic.credits')}`}
    >
      <Professor subject={subject} />
      {subject.schedule.length > 0 && (
        <Section title={t('academic.classSchedule')}>
          <ul className="grid grid-cols-1 gap-2 md:grid-cols-2">
            {sortScheduleByDay(subject.schedule).map((slot, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: slots have no id, and their rows no state
              <SlotRow key={at} slot={slot} />
            ))}
          </ul>
        </Section>
      )}
      <Standing cuts={studies.grades.filter(isOwn)} />
      {projects.length > 0 && (
        <Section
          title={t('academic.upcomingDeliveries')}
          action={
            <PillButton tone="plain" onClick={showProjects}>
              {t('academic.viewAll')}
            </PillButton>
          }
        >
          {projects.map((project) => (
            <button
              key={project.id}
              type="button"
              onClick={showProjects}
              className={`${CARD_BUTTON} flex items-center gap-3 p-3`}
            >
              <IconTile icon="science" />
              <span className="min-w-0">
                <span className="block truncate font-medium">{project.title}</span>
                <span className="text-sm text-on-surface-variant">
                  {formatLocalDate(project.due_date)}
                </span>
              </span>
            </button>
          ))}
        </Section>
      )}
      {resources.length > 0 && (
        <Section title={t('academic.recentResourcesTitle')}>
          {resources.map((resource) => (
            <ResourceRow
              key={resource.id}
              resource={resource}
              detail={t(resource.type === 'link' ? 'academic.webLink' : 'academic.document')}
              onOpen={openResource}
            />
          ))}
        </Section>
      )}
    </DetailSheet>
  );
}

/**
 * Shown even when nothing is known of the professor, with a text in place of the name and the
 * address. Both fall back on an empty text as well as on null, since the editor stores a cleared
 * field as an empty text.
 */
function Professor({ subject }: { subject: Subject }) {
  const { t } = useTranslation();
  // Without an address there is no mail link. In the link it is encoded, or an ampersand or a plus
  // sign in it would be read as part of the query.
  const email = subject.professor_email;
  return (
    <Section title={t('academic.professorDetails')}>
      <div className="flex items-center gap-3">
        <IconTile icon="person" color="bg-surface-container-high text-on-surface-variant" />
        <div className="min-w-0 flex-1">
          <p className="font-medium">{subject.professor_name || t('academic.unassigned')}</p>
          <p className="text-sm text-on-surface-variant">{email || t('academic.noEmail')}</p>
        </div>
        {email && (
          <a
            href={`https://${config.webMailHost}/mail/?view=cm&fs=1&to=${encodeURIComponent(email)}`}
            target="_blank"
            rel="noopener noreferrer"
            title={t('academicPage.subject.openWebMail')}
            aria-label={t('academicPage.subject.openWebMail')}
            className="flex min-h-11 shrink-0 items-center gap-1.5 rounded-full bg-primary/10 px-3 text-sm font-semibold text-primary transition hover:bg-primary/20"
          >
            <Icon name="mail" size={20} />
            <span className="max-sm:hidden">{t('academicPage.subject.webMail')}</span>
          </a>
        )}
      </div>
    </Section>
  );
}

/**
 * Shows the current average and, where there is one to reach, the grade needed in the weight that
 * is left. Without a needed grade the second card is left out.
 */
function Standing({ cuts }: { cuts: Grade[] }) {
  const { t } = useTranslation();
  const scale = useGradingScale();
  // For example, on a scale to 5 with a pass mark of 3.0, a 4.0 worth 40% and a 3.0 worth 20% have
  // earned 220 of the 300 points needed. The other 80 over the remaining 40% make a needed grade
  // of 2.00, and the average so far is 220 / 60, about 3.7.
  const { currentAvg, neededGrade, isOutOfReach, remainingWeight, isPassing } = computeNeededGrade(
    cuts,
    scale,
  );
  // A grade can exist while there is still no average, so the two cases get different texts: cuts
  // that are graded but have no weight yet, and no graded cut at all. An average of 0 counts as
  // graded, since the test is against null.
  const isGraded = cuts.some((cut) => cut.average !== null);
  // The const assertion keeps the type a union of the two possible keys; a plain template would
  // widen it to string.
  const noAverage = `academicPage.subject.${isGraded ? 'noWeightYet' : 'noGradesYet'}` as const;
  const card = 'control-card flex flex-1 basis-64 items-center gap-3 p-4';
  return (
    <div className="flex flex-wrap gap-3">
      <div className={card}>
        <IconTile
          icon="analytics"
          color={isPassing ? 'bg-primary/10 text-primary' : 'bg-error/10 text-error'}
        />
        <div>
          <p className="text-xl font-bold tabular-nums">
            {currentAvg ?? t('academicPage.subject.notEvaluated')}
          </p>
          <p className="text-sm text-on-surface-variant">
            {t(currentAvg ? 'academic.currentAverage' : noAverage)}
          </p>
        </div>
      </div>
      {neededGrade && (
        <div className={card}>
          <IconTile icon="calculate" />
          <div className="text-sm">
            <p className="text-on-surface-variant">
              {t('academic.neededGradeLabel', { pass: fixed(scale.passMark, 1) })}
            </p>
            <p className="font-semibold">
              {isOutOfReach
                ? t('academic.calculator.unachievableTitle')
                : t('academic.neededGradeDescription', { neededGrade, remainingWeight })}
            </p>
          </div>
        </div>
      )}
    </div>
  );
}
