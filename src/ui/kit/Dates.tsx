/*
 * Shows the date and time controls with sample marks. The selector and the full calendar share one
 * `date` and the same marks, so a day chosen in either shows in both, while the time is kept apart
 * from them.
 */
import { useState } from 'react';
import { addDays, toDayKey } from '@/core/dates';
import { DateSelector } from '../DateSelector';
import { FullCalendarModal } from '../FullCalendarModal';
import { PrimaryButton } from '../PrimaryButton';
import { TimeInput } from '../TimeInput';

const near = (days: number) => toDayKey(addDays(new Date(), days));

/**
 * No day has two kinds of mark: statuses fall on yesterday and the day before, progress on -3, 1
 * and 2, and the colour given to the selector on 3. The progress values cover half, full and none.
 */
const MARKS = {
  dateStatuses: { [near(-1)]: 'done', [near(-2)]: 'failed' },
  dateProgress: { [near(1)]: 0.5, [near(-3)]: 1, [near(2)]: 0 },
};

export function Dates() {
  const [date, setDate] = useState(() => new Date());
  const [time, setTime] = useState('18:00');
  const [open, setOpen] = useState(false);
  return (
    <div className="grid grid-cols-1 items-start gap-4 md:grid-cols-2">
      <div className="space-y-4">
        <DateSelector
          value={date}
          onDateChange={setDate}
          dateColors={{ [near(3)]: 'rose' }}
          {...MARKS}
        />
        <PrimaryButton variant="secondary" icon="calendar_month" onClick={() => setOpen(true)}>
          Calendario
        </PrimaryButton>
      </div>
      <TimeInput label="Recordatorio" allowNone value={time} onChange={setTime} />
      <FullCalendarModal
        isOpen={open}
        onClose={() => setOpen(false)}
        selectedDate={date}
        onDateSelect={setDate}
        {...MARKS}
      />
    </div>
  );
}
