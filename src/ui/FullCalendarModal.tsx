/*
 * Shows a whole month in a sheet, lets the user leaf through the months and pick a day. The month
 * on view is separate from the selection: the arrows change only the first, and a pick goes to the
 * caller and closes the sheet.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { MonthGrid } from './dates/MonthGrid';
import type { DayMarks } from './dates/marks';
import { Icon } from './Icon';
import { Sheet } from './Sheet';

interface FullCalendarModalProps extends DayMarks {
  isOpen: boolean;
  onClose: () => void;
  selectedDate?: Date;
  /** Receives the local midnight of the picked day. */
  onDateSelect: (date: Date) => void;
}

/** Keeps the month it shows while it is closed. */
export function FullCalendarModal({
  isOpen,
  onClose,
  selectedDate,
  onDateSelect,
  ...marks
}: FullCalendarModalProps) {
  const { t } = useTranslation();
  // Read from `selectedDate` on the first render only; a later selection doesn't turn the page.
  const [month, setMonth] = useState(() => selectedDate ?? new Date());
  // Undefined until an arrow is pressed, so that the first month appears without sliding in.
  const [direction, setDirection] = useState<'forward' | 'back'>();
  if (!isOpen) return null;

  const move = (months: -1 | 1) => {
    // The first of the month exists in all months; from 31 January, a step with the same day would
    // land in March. Month -1 or 12 rolls over into the neighbouring year.
    setMonth(new Date(month.getFullYear(), month.getMonth() + months, 1));
    setDirection(months > 0 ? 'forward' : 'back');
  };
  const pick = (day: Date) => {
    onDateSelect(day);
    onClose();
  };
  // Also the key of the grid's wrapper: a new heading mounts it afresh, which starts the animation
  // again.
  const heading = `${t('common.months')[month.getMonth()]} ${month.getFullYear()}`;
  const arrow =
    'flex size-11 items-center justify-center rounded-full text-primary transition-colors hover:bg-primary/10';

  return (
    <Sheet title={t('calendar.fullCalendarTitle')} onClose={onClose} tall>
      <div className="flex items-center justify-between">
        <button
          type="button"
          aria-label={t('common.prev')}
          onClick={() => move(-1)}
          className={arrow}
        >
          <Icon name="chevron_left" />
        </button>
        <h3 aria-live="polite" className="text-lg font-semibold">
          {heading}
        </h3>
        <button
          type="button"
          aria-label={t('common.next')}
          onClick={() => move(1)}
          className={arrow}
        >
          <Icon name="chevron_right" />
        </button>
      </div>
      <div
        key={heading}
        className={`flex flex-col gap-2 ${direction ? 'animate-step-in' : ''} ${direction === 'back' ? '[--step-from:-2rem]' : ''}`}
      >
        <MonthGrid month={month} selected={selectedDate} marks={marks} onPick={pick} />
      </div>
    </Sheet>
  );
}
