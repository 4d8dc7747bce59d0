/*
 * Shows the selected day as a list, with the habits panel on top and a card for each event below.
 * Events come from the `days` map under the day's key, while the panel gets the same props and
 * picks its own logs. Pressing a card passes its entry to `onEventClick`.
 */
import { toDayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { inDayListOrder } from '../rules/days';
import { type CalendarEntry, isAllDay, shownDescription } from '../rules/entry';
import { ENTRY_CARD, EntryMark, timeText, ZoneBadge } from './entryParts';
import { HabitsDayPanel } from './HabitsDayPanel';
import type { ViewProps } from './viewProps';

export function DayEventList(props: ViewProps) {
  const { days, habits, selectedDate, onEventClick } = props;
  const { t } = useTranslation();
  // A day without entries may have no key in the map, so it counts as an empty list.
  const all = days.get(toDayKey(selectedDate)) ?? [];
  // Logs of habits are left out because the panel above already shows them.
  const entries = inDayListOrder(all.filter((entry) => !entry.isTracking));

  // The empty state needs both lists to be empty. With habits but no events the panel stands
  // alone, and `empty:hidden` removes the list that has no items.
  if (entries.length === 0 && habits.length === 0) {
    return <EmptyState icon="event_busy" title={t('calendar.noEvents')} />;
  }
  return (
    <>
      <HabitsDayPanel {...props} />
      <ul className="space-y-3 empty:hidden">
        {entries.map((entry) => (
          <li key={entry.id}>
            <EntryCard entry={entry} onPress={() => onEventClick(entry)} />
          </li>
        ))}
      </ul>
    </>
  );
}

function EntryCard({ entry, onPress }: { entry: CalendarEntry; onPress: () => void }) {
  const { t } = useTranslation();
  // The description is shown only if it differs from the location, so an entry with the same text
  // in both shows it once.
  const description = shownDescription(entry);
  return (
    <button type="button" onClick={onPress} className={ENTRY_CARD}>
      <EntryMark entry={entry} />
      <span className="flex min-w-0 flex-1 flex-col gap-1">
        <span className="line-clamp-2 font-semibold">{entry.title}</span>
        <span className="flex flex-wrap items-center gap-x-2 gap-y-1 text-xs font-medium text-on-surface-variant">
          <span className="flex items-center gap-1 rounded-full bg-surface-container px-2 py-1 text-on-surface tabular-nums">
            <Icon name={isAllDay(entry) ? 'wb_sunny' : 'schedule'} size={14} />
            {timeText(entry, t)}
          </span>
          <ZoneBadge zone={entry.timezone} />
          <span className="truncate">{entry.calendar}</span>
        </span>
        {entry.location && (
          <span className="flex items-center gap-1 text-sm text-on-surface-variant">
            <Icon name="place" size={16} />
            <span className="truncate">{entry.location}</span>
          </span>
        )}
        {description && description !== entry.location && (
          <span className="line-clamp-2 text-sm text-on-surface-variant">{description}</span>
        )}
      </span>
    </button>
  );
}
