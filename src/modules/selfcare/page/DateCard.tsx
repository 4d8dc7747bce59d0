/*
 * Lets the user choose a day by a button for today, a strip of days or a calendar of the month.
 * All three report through `onSelect`; the chosen day itself belongs to the parent and comes back
 * as `selected`. The only state kept here is whether the calendar is open.
 */
import type { DayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { DateSelector } from '@/ui/DateSelector';
import { FullCalendarModal } from '@/ui/FullCalendarModal';
import { PillButton } from '@/ui/PillButton';
import { useSheet } from '@/ui/useSheet';

interface DateCardProps {
  selected: Date;
  onSelect: (day: Date) => void;
  /** In per cent; a dash until the day has been read. */
  completion: number | '–';
  /**
   * Goes unchanged to the strip and the calendar, so that both mark a day alike.
   */
  dateProgress: Record<DayKey, number>;
}

export function DateCard({ selected, onSelect, completion, dateProgress }: DateCardProps) {
  const { t } = useTranslation();
  // The sheet state holds the value it was opened with, here just `true`, which is why `isOpen`
  // compares with `true`.
  const [isPicking, openPicker, closePicker] = useSheet();
  return (
    <div className="flex min-w-0 flex-col justify-between gap-3">
      <div className="flex flex-wrap items-center">
        <PillButton onClick={() => onSelect(new Date())}>{t('selfcarePage.today')}</PillButton>
        <PillButton
          tone="plain"
          icon="calendar_month"
          className="max-[22rem]:*:hidden"
          onClick={() => openPicker(true)}
        >
          {t('selfcarePage.wholeMonth')}
        </PillButton>
        <p className="ml-auto text-right text-xs text-on-surface-variant">
          <span className="block text-xl leading-6 font-bold text-primary tabular-nums">
            {completion}%
          </span>{' '}
          {t('selfcarePage.completed')}
        </p>
      </div>
      <DateSelector value={selected} onDateChange={onSelect} dateProgress={dateProgress} />
      <FullCalendarModal
        isOpen={isPicking === true}
        onClose={closePicker}
        selectedDate={selected}
        onDateSelect={onSelect}
        dateProgress={dateProgress}
      />
    </div>
  );
}
