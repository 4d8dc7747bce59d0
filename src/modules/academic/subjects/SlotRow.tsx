/*
 * Draws one class slot as a list item with its day, its hours and its place. It keeps no state,
 * which is what lets callers key the rows by position. Buttons come in as children, so the same
 * row serves the plain timetable and the editor.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { placeOf, type ScheduleSlot, weekdayOfSlot } from '../rules/schedule';

export function SlotRow({ slot, children }: { slot: ScheduleSlot; children?: ReactNode }) {
  const { t } = useTranslation();
  // An empty place leaves out the whole second line, icon included.
  const place = placeOf(slot);
  return (
    <li className="flex min-h-12 items-center rounded-xl bg-surface-container py-1 pr-1 pl-3">
      <div className="min-w-0 flex-1 py-1 text-sm">
        <p className="tabular-nums">
          <span className="font-semibold">{t(`academic.days.${weekdayOfSlot(slot)}`)}</span>
          {' • '}
          <span className="inline-block">{`${slot.startTime} - ${slot.endTime}`}</span>
        </p>
        {place && (
          <p className="flex items-center gap-1 text-on-surface-variant">
            <Icon name="location_on" size={16} />
            <span className="min-w-0 wrap-anywhere">{place}</span>
          </p>
        )}
      </div>
      {children}
    </li>
  );
}
