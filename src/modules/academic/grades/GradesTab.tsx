/*
 * Lists the subjects as buttons, each with its current average as a number and as a bar, and opens
 * a subject's grades when pressed. The averages are not stored on the subjects: they are worked
 * out on each render from the shared list of grades. Without subjects an empty state takes the
 * place of the list.
 */
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { IconTile } from '@/ui/IconTile';
import { ProgressBar } from '@/ui/Progress';
import type { Grade } from '../data/grades';
import { useGradingScale } from '../data/preferences';
import type { Subject } from '../data/subjects';
import type { Open } from '../page/places';
import { getSubjectStyles } from '../rules/colors';
import { cutsOf, standingOf } from '../rules/grades';
import { fixed } from '../rules/numbers';
import { CARD_BUTTON } from '../shared/buttons';
import { Section } from '../shared/Section';

interface GradesTabProps {
  subjects: Subject[];
  /**
   * Grades of the various subjects together; cutsOf picks out those of one subject by its id.
   */
  grades: Grade[];
  open: Open;
}

export function GradesTab({ subjects, grades, open }: GradesTabProps) {
  const { t } = useTranslation();
  const { max } = useGradingScale();
  return (
    <Section
      icon="analytics"
      title={t('academic.gradesSummary')}
      description={t('academic.tapSubjectToEdit')}
    >
      {subjects.length === 0 && (
        <EmptyState
          icon="grade"
          title={t('academic.noSubjectsRegistered')}
          description={t('academic.noSubjects')}
        />
      )}
      {subjects.map((subject) => {
        // The average is null while there is nothing to average. The bar then falls back to 0, but
        // the figure shows a dash, so an ungraded subject can be told from one that really
        // averages 0.
        const { average } = standingOf(cutsOf(subject.id, grades));
        // The two styles come from the subject's own color: solid fills the icon tile, and text
        // colors both the bar and the figure. The color therefore says nothing about passing,
        // unlike gradeColor in the summary.
        const { solid, text } = getSubjectStyles(subject.color);
        return (
          <button
            key={subject.id}
            type="button"
            onClick={() => open({ name: 'grades', subject })}
            className={`${CARD_BUTTON} @container flex flex-wrap items-center justify-end gap-3 p-4`}
          >
            <span className="contents @max-[13rem]:hidden">
              <IconTile icon="menu_book" color={solid} />
            </span>
            <span className="min-w-0 flex-1 basis-28">
              <span className="mb-2 line-clamp-2 font-semibold">{subject.name}</span>
              <ProgressBar value={average ?? 0} max={max} height={6} className={text} />
            </span>
            <span className={`text-right text-2xl font-bold tabular-nums ${text}`}>
              {average === null ? '-' : fixed(average, 1)}
            </span>
          </button>
        );
      })}
    </Section>
  );
}
