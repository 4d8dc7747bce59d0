/*
 * Shows the subjects as a grid of cards that ends in a tile for adding one. It holds no state and
 * changes nothing itself: a press on a card passes the subject to open, and both ways of adding
 * call onAdd. Without subjects, an empty state with its own button takes the place of the grid.
 */
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { Pill } from '@/ui/Pill';
import type { Subject } from '../data/subjects';
import type { Open } from '../page/places';
import { getSubjectStyles } from '../rules/colors';
import { creditsOf } from '../rules/grades';
import { CARD_BUTTON, DASHED_BUTTON } from '../shared/buttons';

interface SubjectsTabProps {
  /**
   * Shown in the order given, and not narrowed to a semester here, so the caller passes just those
   * that belong on the page.
   */
  subjects: Subject[];
  onAdd: () => void;
  /**
   * Takes the name of a place and the whole row, so what it opens has the subject at hand without
   * looking it up.
   */
  open: Open;
}

export function SubjectsTab({ subjects, onAdd, open }: SubjectsTabProps) {
  const { t } = useTranslation();
  // Leaves before the grid, or the tile for adding would stand there alone without an explanation.
  // The button of the empty state is used for adding here, not for trying again.
  if (subjects.length === 0) {
    return (
      <EmptyState
        icon="menu_book"
        title={t('academic.emptySubjectsTitle')}
        description={t('academic.emptySubjectsDesc')}
        retryText={t('academic.addSubject')}
        onRetry={onAdd}
      />
    );
  }
  return (
    <div className="grid grid-pairs gap-3">
      {subjects.map((subject) => {
        // The editor writes the same name to both columns. The second one covers rows where the
        // first is null or empty; if both are, the card has no label for the professor.
        const professor = subject.professor_name || subject.professor;
        return (
          <button
            key={subject.id}
            type="button"
            onClick={() => open({ name: 'subject', subject })}
            className={`${CARD_BUTTON} flex min-w-0 flex-col items-start gap-1 p-4`}
          >
            <IconTile icon="menu_book" color={getSubjectStyles(subject.color).solid} />
            <span className="mt-2 line-clamp-2 max-w-full font-semibold hyphens-auto">
              {subject.name}
            </span>
            <span className="text-sm text-on-surface-variant">
              {`${creditsOf(subject.credits)} ${t('academic.credits')}`}
            </span>
            {professor && <Pill icon="person">{professor}</Pill>}
          </button>
        );
      })}
      <button
        type="button"
        aria-label={t('academic.addSubject')}
        onClick={onAdd}
        className={`${DASHED_BUTTON} min-h-36 flex-col`}
      >
        <Icon name="add" size={32} />
        {t('academic.add')}
      </button>
    </div>
  );
}
