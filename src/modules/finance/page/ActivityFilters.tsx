/*
 * Shows the chips that narrow the activity list by day, current month and kind. The filters belong
 * to the parent: a press reports a whole new `Filters` object through `onChange`, with one field
 * replaced and the rest copied. Only whether the calendar is open is kept here.
 */
import { useState } from 'react';
import { type DayKey, parseDay, toDayKey } from '@/core/dates';
import { formatDayAndMonth } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';
import { FilterChip } from '@/ui/FilterChip';
import { lazySheet } from '@/ui/lazySheet';
import type { FinanceCategory } from '../data/categories';

export interface Filters {
  /** `all`, `incomes`, `expenses` or a category's id. */
  kind: string;
  /** Overrides `day`, which applies again once the month is cleared. */
  month: string | undefined;
  /**
   * Kept while a month is set, so both period chips can look active at once.
   */
  day: DayKey | undefined;
}

/**
 * The calendar's code is loaded through a dynamic import, apart from this module.
 */
const FullCalendarModal = lazySheet(
  async () => (await import('@/ui/FullCalendarModal')).FullCalendarModal,
);

interface ActivityFiltersProps {
  filters: Filters;
  onChange: (filters: Filters) => void;
  categories: FinanceCategory[];
}

export function ActivityFilters({ filters, onChange, categories }: ActivityFiltersProps) {
  const { t, language } = useTranslation();
  const [isCalendarOpen, setCalendarOpen] = useState(false);
  const { kind, month, day } = filters;
  // Undefined when no day is set; the chip then shows its general label and the calendar starts
  // from today.
  const date = parseDay(day);
  // The fixed kinds and the categories share one space of ids, so a category's id must not equal
  // `all`, `incomes` or `expenses`.
  const kinds = [
    { id: 'all', label: t('financeFilters.all') },
    { id: 'incomes', label: t('financeFilters.incomes') },
    { id: 'expenses', label: t('financeFilters.expenses') },
    ...categories.map(({ id, name }) => ({ id, label: translateCategoryName(name, language) })),
  ];

  // The month chip toggles: a press stores the first seven characters of today's key, so
  // 2026-01-31 gives 2026-01, and a second press clears it. The stored value does not move on when
  // a new month begins. Pressing the active kind again changes nothing; 'all' is the way back.
  return (
    <div className="scroll-row -mx-4 gap-2 px-4 py-1 lg:-mx-1 lg:px-1 pointer-fine:flex-wrap">
      <FilterChip
        icon="calendar_month"
        variant="primary"
        label={date ? formatDayAndMonth(date, language) : t('financeFilters.date')}
        active={day !== undefined}
        onPress={() => setCalendarOpen(true)}
        onClear={() => onChange({ ...filters, day: undefined })}
        clearLabel={t('financePage.clearDate')}
      />
      <FilterChip
        icon="calendar_month"
        label={t('financeFilters.thisMonth')}
        active={month !== undefined}
        onPress={() =>
          onChange({ ...filters, month: month ? undefined : toDayKey(new Date()).slice(0, 7) })
        }
      />
      {kinds.map(({ id, label }) => (
        <FilterChip
          key={id}
          label={label}
          active={id === kind}
          onPress={() => onChange({ ...filters, kind: id })}
        />
      ))}
      <FullCalendarModal
        isOpen={isCalendarOpen}
        onClose={() => setCalendarOpen(false)}
        selectedDate={date ?? new Date()}
        onDateSelect={(picked) => onChange({ ...filters, day: toDayKey(picked) })}
      />
    </div>
  );
}
