/*
 * Shows a day's routine as a sheet with progress, three tabs and a list of items to tick. Events,
 * meals and a suggested recipe are built into items, those whose page can't be opened are dropped,
 * and the ticks split the rest into pending and completed. The caller owns the chosen filter; the
 * ticks live in useDayTicks, which reads them from the device on mounting, so each day needs its
 * own mount.
 */
import { toDayKey } from '@/core/dates';
import { percentOf } from '@/core/numbers';
import { vibrate } from '@/core/platform/haptics';
import { useTranslation } from '@/core/texts';
import { useRecipes, useTodayMealPlan } from '@/modules/recipes';
import { EmptyState } from '@/ui/EmptyState';
import { IconButton } from '@/ui/IconButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ProgressBar } from '@/ui/Progress';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { Tabs } from '@/ui/Tabs';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import type { AgendaEntry } from '../dashboard/agenda';
import { EntryCard } from '../dashboard/EntryCard';
import { buildDayRoutineItems, type DayRoutineItem, suggestedRecipe } from './items';
import { useDayTicks } from './useDayTicks';

/**
 * The order here is the order of the tabs, and RoutineFilter is derived from it, so a new filter
 * also needs an entry in lists and its texts.
 */
const FILTERS = ['all', 'pending', 'completed'] as const;
export type RoutineFilter = (typeof FILTERS)[number];

interface DayRoutineModalProps extends SheetProps {
  selectedDate: Date;
  /** Negative for a past day. */
  daysAhead: number;
  dayEvents: AgendaEntry[];
  canOpen: (path: string) => boolean;
  filter: RoutineFilter;
  onFilter: (filter: RoutineFilter) => void;
}

export function DayRoutineModal({
  selectedDate,
  daysAhead,
  dayEvents,
  canOpen,
  filter,
  onFilter,
  onClose,
}: DayRoutineModalProps) {
  const { t } = useTranslation();
  // Until the recipes and meals have loaded, both are empty and the list holds just the workout
  // and the day's events.
  const { data: recipes = [] } = useRecipes();
  const { data: meals = [] } = useTodayMealPlan();
  const suggestion = suggestedRecipe(recipes, new Date());
  // Filtering comes before the ticks are counted, so an item the user can't open neither lowers
  // the progress nor gets ticked by the button for all.
  const items = buildDayRoutineItems({ dayEvents, meals, suggestion }, t).filter(({ target }) =>
    canOpen(target.path),
  );
  // Takes the ids of the whole day, not of the chosen tab, so the reported share doesn't depend on
  // the filter.
  const ticks = useDayTicks(
    toDayKey(selectedDate),
    items.map(({ id }) => id),
  );

  const lists = {
    all: items,
    pending: items.filter(({ id }) => !ticks.completed.has(id)),
    completed: items.filter(({ id }) => ticks.completed.has(id)),
  };
  // Ticking an item under 'pending' takes its card, and the button just pressed, out of the list.
  // The container has tabIndex -1 so that it can receive the focus by script.
  const list = useFocusAfterRemoval<HTMLDivElement>(lists[filter].length);
  // Without the length check a day with no items would count as done, since it has nothing pending
  // either.
  const isAllDone = items.length > 0 && lists.pending.length === 0;
  const percent = percentOf(lists.completed.length, items.length);
  // A day without items uses the 'all' wording under each tab. With three items, all ticked, the
  // 'pending' tab keeps its own wording and the hint that all is done.
  const emptyKind = items.length > 0 ? filter : 'all';
  const date = selectedDate.toLocaleDateString(t('common.locale'), {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
  });

  // The subtitle follows the sign of daysAhead: -1 gives 'past', 0 'today' and 1 'future'. The
  // button for all changes to clearing once each item is ticked.
  return (
    <Sheet
      tall
      title={<span className="block first-letter:uppercase">{date}</span>}
      subtitle={t(`dayRoutine.${daysAhead === 0 ? 'today' : daysAhead < 0 ? 'past' : 'future'}`)}
      onClose={onClose}
    >
      <div>
        <p className="mb-2 flex flex-wrap justify-between gap-x-3 text-sm font-semibold">
          {t('dayRoutine.progress')}
          <span role="status" className="whitespace-nowrap tabular-nums">
            {lists.completed.length} / {items.length} ({percent}%)
          </span>
        </p>
        <ProgressBar value={percent} className={isAllDone ? 'text-success' : undefined} />
      </div>
      <Tabs
        label={t('dayRoutine.filter')}
        value={filter}
        onChange={onFilter}
        tabs={FILTERS.map((value) => ({
          value,
          label: t(`dayRoutine.filters.${value}`, { n: lists[value].length }),
        }))}
        // All three fit on a small phone.
        className="*:[button]:px-0.5 max-[24rem]:*:[button]:text-xs"
      />
      {items.length > 0 && (
        <button
          type="button"
          onClick={isAllDone ? ticks.clearAll : ticks.completeAll}
          className="-my-3 min-h-11 shrink-0 self-end px-2 text-sm font-semibold text-primary hover:underline"
        >
          {t(isAllDone ? 'dayRoutine.clearAll' : 'dayRoutine.completeAll')}
        </button>
      )}
      <div ref={list} tabIndex={-1} className="outline-none">
        {lists[filter].length > 0 ? (
          <ul className="stagger flex flex-col gap-2">
            {lists[filter].map((item) => (
              <DayRoutineItemCard
                key={item.id}
                item={item}
                isDone={ticks.completed.has(item.id)}
                onToggle={() => ticks.toggle(item.id)}
              />
            ))}
          </ul>
        ) : (
          <EmptyState
            icon={emptyKind === 'completed' ? 'check_circle' : 'event_available'}
            title={t(`dayRoutine.empty.${emptyKind}`)}
            description={t(
              emptyKind === 'pending' ? 'dayRoutine.allDoneHint' : 'dayRoutine.emptyHint',
            )}
          />
        )}
      </div>
      <div data-footer>
        <PrimaryButton onClick={onClose}>{t('dayRoutine.continue')}</PrimaryButton>
      </div>
    </Sheet>
  );
}

interface DayRoutineItemCardProps {
  item: DayRoutineItem;
  isDone: boolean;
  onToggle: () => void;
}

/**
 * Holds no state: the tick and its handler come from the sheet. The button's label is the same on
 * each undone card, so aria-description adds the title to tell them apart.
 */
function DayRoutineItemCard({ item, isDone, onToggle }: DayRoutineItemCardProps) {
  const { t } = useTranslation();
  return (
    <EntryCard {...item} isDone={isDone} replace>
      <IconButton
        icon={isDone ? 'check_circle' : 'radio_button_unchecked'}
        size={26}
        label={t(isDone ? 'dayRoutine.markUndone' : 'dayRoutine.markDone')}
        aria-description={item.title}
        onPress={() => {
          vibrate();
          onToggle();
        }}
        className={`relative z-1 -mx-2 ${isDone ? 'text-success!' : ''}`}
      />
    </EntryCard>
  );
}
