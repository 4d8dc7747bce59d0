/*
 * Draws a row of chips that choose which calendars are shown. The caller owns the selection
 * through the filter object: a press writes a new id list with setActive, and the next render
 * reads it back to mark the active chips. An empty list means no restriction, so the first chip
 * both shows and restores that state.
 */
import { useId } from 'react';
import { toggled } from '@/core/lists';
import { useTranslation } from '@/core/texts';
import { FilterChip } from '@/ui/FilterChip';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { ACADEMIC } from '../rules/entry';
import type { useFilteredEntries } from './useFilteredEntries';

export function CalendarFilter({ filter }: { filter: ReturnType<typeof useFilteredEntries> }) {
  const { t } = useTranslation();
  const labelId = useId();
  const { calendars, hasAcademic, active, setActive } = filter;
  const academic = { id: ACADEMIC, name: t('calendar.academicLabel') };
  const chips = [...calendars, ...(hasAcademic ? [academic] : [])];
  // The ref goes to the fieldset, whose tabIndex of -1 lets code focus it without adding a tab
  // stop.
  const place = useFocusAfterRemoval<HTMLFieldSetElement>(chips.length);
  const toggle = (id: string) => setActive(toggled(active, id));

  return (
    <div className="flex items-center gap-3 lg:flex-col lg:items-stretch lg:gap-1">
      <span id={labelId} className="text-sm font-medium text-on-surface-variant">
        {t('calendar.filterLabel')}
      </span>
      <fieldset
        ref={place}
        tabIndex={-1}
        aria-labelledby={labelId}
        className="min-w-0 outline-none"
      >
        <div className="scroll-row gap-2 p-1 lg:flex-wrap">
          <FilterChip
            label={t('calendar.filterAll')}
            active={active.length === 0}
            onPress={() => setActive([])}
          />
          {chips.map(({ id, name }) => (
            <FilterChip
              key={id}
              label={name}
              active={active.includes(id)}
              onPress={() => toggle(id)}
            />
          ))}
        </div>
      </fieldset>
    </div>
  );
}
