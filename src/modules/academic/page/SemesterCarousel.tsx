/*
 * Lists the unarchived semesters as a row of snapping cards that ends with a button for adding
 * one, and keeps the active card centred. Choosing a card reports its id to the parent, which
 * sends it back as activeId; that moves the highlight and triggers the scroll. Adding, archiving
 * and viewing archived semesters go through open, so no dialog is rendered here. Each card gets
 * its GPA worked out by the carousel and derives its own week and progress from the semester.
 */
import { useEffect, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Pill } from '@/ui/Pill';
import { PillButton } from '@/ui/PillButton';
import { ProgressBar } from '@/ui/Progress';
import { useGradingScale } from '../data/preferences';
import type { Semester } from '../data/semesters';
import type { Studies } from '../data/studies';
import { getSubjectStyles } from '../rules/colors';
import { semesterGpa } from '../rules/grades';
import { fixed } from '../rules/numbers';
import { semesterProgress } from '../rules/semesters';
import { DASHED_BUTTON } from '../shared/buttons';
import type { Open } from './places';

/**
 * Shared by the semester cards and the add button, so that both snap alike. The button takes the
 * full width instead when there are no cards.
 */
const CARD_PLACE = 'flex w-64 max-w-[85%] shrink-0 snap-center';

interface SemesterCarouselProps {
  studies: Studies;
  activeId: string | undefined;
  onChoose: (id: string) => void;
  open: Open;
}

export function SemesterCarousel(props: SemesterCarouselProps) {
  const { studies, activeId, onChoose, open } = props;
  const { semesters, subjects, grades } = studies;
  const { t } = useTranslation();
  const { max } = useGradingScale();
  const row = useRef<HTMLUListElement>(null);
  const current = semesters.filter((semester) => !semester.is_archived);
  // This is -1 when no semester is active or the active one is archived; the effect below relies
  // on that and then scrolls nowhere.
  const activeAt = current.findIndex(({ id }) => id === activeId);

  // Only a semester from a backup can have a stored GPA; the page creates them with 0.
  const gpaOf = ({ id, gpa }: Semester) => {
    // The active semester is computed from its grades even if a GPA is stored. A stored 0 counts
    // as absent, so such semesters are computed too.
    if (gpa && id !== activeId) return fixed(gpa, 2);
    const own = subjects.filter((subject) => subject.semester_id === id);
    return semesterGpa(own, grades, max);
  };

  // Runs after the first render and again when the active position changes, not on every new list,
  // so a refresh of the data doesn't pull the row back while someone is scrolling it.
  useEffect(() => {
    const list = row.current;
    // The first card is visible without scrolling, and measuring it would force a second layout.
    if (!list || (activeAt <= 0 && !list.dataset.hasMoved)) return;
    // The position in current is also the position in the list, because the cards come first and
    // the add button last. Anything placed before the cards would break this.
    const card = list.children[activeAt];
    // Once the row has been moved, going back to the first card has to scroll as well, so the
    // early return above no longer applies. The mark sits on the element because changing it needs
    // no render.
    list.dataset.hasMoved = 'true';
    // Centres the card: at offset 600 and 256 wide, in a row 400 wide, the result is 600 - 72 =
    // 528. The browser limits values beyond either end. The offset counts from the list only
    // because the list is positioned, so its relative class must stay.
    if (card instanceof HTMLElement) {
      list.scrollLeft = card.offsetLeft - (list.clientWidth - card.offsetWidth) / 2;
    }
  }, [activeAt]);

  const openArchived = () => {
    // A semester that comes back may be the first, and would then open in place of this one.
    if (activeId) onChoose(activeId);
    open({ name: 'archivedSemesters' });
  };

  return (
    <section>
      <div className="flex flex-wrap items-center gap-x-2">
        <h2 className="text-lg font-semibold">{t('academic.semesters')}</h2>
        <Pill>{t('academicPage.activeCount', { n: current.length })}</Pill>
        <PillButton
          tone="plain"
          icon="inventory_2"
          title={t('academic.archivedSemestersTitle')}
          onClick={openArchived}
          className="ml-auto"
        >
          <span className="max-[22rem]:sr-only">{t('academic.archived')}</span>
        </PillButton>
      </div>
      <ul
        ref={row}
        className="scroll-row relative -mx-4 snap-x snap-mandatory scroll-smooth gap-3 px-4 py-2 lg:-mx-2 lg:px-2 pointer-fine:[scrollbar-width:thin]"
      >
        {current.map((semester) => (
          <li key={semester.id} className={CARD_PLACE}>
            <SemesterCard
              semester={semester}
              isActive={semester.id === activeId}
              gpa={gpaOf(semester)}
              onChoose={() => onChoose(semester.id)}
              onArchive={
                semesters.length > 1 ? () => open({ name: 'archiveSemester', semester }) : undefined
              }
            />
          </li>
        ))}
        <li className={current.length > 0 ? CARD_PLACE : 'flex w-full'}>
          <button
            type="button"
            onClick={() => open({ name: 'addSemester' })}
            className={`${DASHED_BUTTON} min-h-36 w-full flex-col`}
          >
            <Icon name="add" size={32} />
            {t('academic.addSemester')}
          </button>
        </li>
      </ul>
    </section>
  );
}

interface SemesterCardProps {
  semester: Semester;
  isActive: boolean;
  gpa: string;
  onChoose: () => void;
  /**
   * Undefined when studies holds a single semester, archived ones included in the count; the card
   * then has no archive button.
   */
  onArchive: (() => void) | undefined;
}

/**
 * The card is one large button for choosing, with the archive button laid over its corner as a
 * sibling, since HTML doesn't allow a button inside a button. A click on archive therefore doesn't
 * also choose the semester.
 */
function SemesterCard({ semester, isActive, gpa, onChoose, onArchive }: SemesterCardProps) {
  const { t } = useTranslation();
  // The time is read at each render and no timer runs, so the week and percentage move on only
  // when something renders the card again.
  const { week, weeks, percent } = semesterProgress(semester, Date.now());
  const { tint, text, border } = getSubjectStyles(semester.color);

  return (
    <div
      className={`relative w-full overflow-hidden rounded-2xl border bg-surface transition duration-300 ${isActive ? `${border} shadow-black/10 shadow-md` : 'scale-95 border-outline-variant/60 text-on-surface-variant saturate-50'}`}
    >
      <span className={`absolute -top-10 -right-10 size-36 rounded-full blur-2xl ${tint}`} />
      <button
        type="button"
        aria-pressed={isActive}
        onClick={onChoose}
        className="relative flex size-full min-h-36 flex-col rounded-2xl p-4 text-left -outline-offset-2"
      >
        <span className="line-clamp-2 w-full pr-[calc(var(--glyph)*8)] text-lg leading-snug font-bold">
          {semester.name}
        </span>
        <span className="flex items-center gap-2 text-sm text-on-surface-variant">
          {isActive && (
            <span
              title={t('academicPage.active')}
              className="size-2 shrink-0 animate-pulse rounded-full bg-success"
            />
          )}
          {`${t('academic.week')} ${week} ${t('academic.of')} ${weeks}`}
        </span>
        <span className="mt-auto mb-2 flex w-full flex-wrap items-center justify-between gap-2 pt-3 text-sm tabular-nums">
          {`${percent}% ${t('academic.completed')}`}
          <Pill color={`${tint} ${text}`}>GPA {gpa}</Pill>
        </span>
        <ProgressBar value={percent} className={`w-full ${text}`} />
      </button>
      {onArchive && (
        <IconButton
          icon="inventory_2"
          size={20}
          label={t('academicPage.archiveNamed', { name: semester.name })}
          onPress={onArchive}
          className="absolute top-1.5 right-1.5"
        />
      )}
    </div>
  );
}
