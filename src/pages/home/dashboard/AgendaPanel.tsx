/*
 * Lists one day's agenda under a heading with a count, and stands in a loading or empty notice
 * where there is nothing to list. The entries arrive already merged, filtered and sorted; the
 * calendar query comes along only so that the panel can tell an empty day from one that hasn't
 * loaded.
 */
import { useId } from 'react';
import type { DayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { shownDescription } from '@/modules/calendar';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { QueryFallback } from '@/ui/ListState';
import { type AgendaEntry, timeLabelOf } from './agenda';
import { EntryCard } from './EntryCard';
import type { Agenda } from './useAgenda';

interface AgendaPanelProps extends Agenda {
  /**
   * Also the key of the list and of the empty state, so another day remounts them and a scrolled
   * list starts at its top again.
   */
  day: DayKey;
  isToday: boolean;
  className: string;
}

export function AgendaPanel({ day, isToday, entries, calendar, className }: AgendaPanelProps) {
  const { t } = useTranslation();
  const id = useId();
  // Entries can exist without calendar data: with the calendar still loading and one workout
  // planned, n is 1 and the fallback stands above a list of one. The empty state needs loaded data
  // as well as n === 0, so a day isn't called free too early.
  const n = entries.length;
  return (
    <section aria-labelledby={id} className={`control-card flex flex-col gap-3 p-4 ${className}`}>
      <div className="flex flex-wrap items-center gap-2">
        <Icon name="view_timeline" size={22} className="text-primary" />
        <h2 id={id} className="flex-1 text-lg font-bold">
          {t('dashboard.dailyAgenda')}
        </h2>
        {n > 0 && (
          <span className="rounded-full bg-surface-container-high px-2.5 py-1 text-xs font-semibold whitespace-nowrap">
            {n === 1 ? t('dashboard.eventCountOne') : t('dashboard.eventCount', { n })}
          </span>
        )}
      </div>
      {!calendar.data && <QueryFallback query={calendar} />}
      {n > 0 && (
        <ul key={day} className="stagger flex max-h-95 flex-col gap-2 overflow-y-auto lg:max-h-160">
          {entries.map((entry) => (
            <AgendaItemCard key={entry.id} entry={entry} />
          ))}
        </ul>
      )}
      {n === 0 && calendar.data && (
        <EmptyState
          key={day}
          icon="event_available"
          title={t(isToday ? 'dashboard.noEventsToday' : 'dashboard.noEvents')}
          description={t('dashboard.freeDay')}
          className="my-auto border-none py-4!"
        />
      )}
    </section>
  );
}

/**
 * Category and icon fall back through ||, so an empty string gets the default just as a missing
 * value does.
 */
function AgendaItemCard({ entry }: { entry: AgendaEntry }) {
  const { t } = useTranslation();
  return (
    <EntryCard
      timeLabel={timeLabelOf(entry, t)}
      categoryLabel={entry.calendar || t('dashboard.eventLabel')}
      title={entry.title}
      subtitle={shownDescription(entry)}
      icon={entry.icon || 'event'}
      color={entry.color}
      target={entry.target}
    />
  );
}
