/*
 * Shows one day of self-care, or the onboarding for as long as its preference isn't set. The
 * selected date is the state that the page turns on: its day key picks the meals and the journal
 * entry, and a range of days around it supplies the counters, the mood and the progress per day.
 * The cards get this data and ask for a sheet to be opened, and one `sheet` value decides which of
 * the three sheets is shown.
 */
import { useState } from 'react';
import { toDayKey } from '@/core/dates';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import type { MealType } from '@/modules/recipes';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useAddButton } from '@/ui/chrome/pageRequests';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { useSheet } from '@/ui/useSheet';
import { useSelfCareRange } from './data/days';
import { useJournalEntry } from './data/journal';
import { type Meal, useSelfCareMeals } from './data/meals';
import { useGoals } from './data/preferences';
import { JournalModal } from './editors/JournalModal';
import { MealLogModal } from './editors/MealLogModal';
import { Celebration, CounterCard } from './page/Counters';
import { DateCard } from './page/DateCard';
import { HabitsSection } from './page/HabitsSection';
import { JournalCard } from './page/JournalCard';
import { MealsCard } from './page/MealsCard';
import { PageHeader } from './page/PageHeader';
import { QuickLogSheet } from './page/QuickLogSheet';
import { SelfCareOnboarding } from './page/SelfCareOnboarding';
import { useCounters } from './page/useCounters';
import { completionOf, progressByDay, rangeAround } from './rules/day';

export default function SelfCare() {
  // A missing value counts as a first run, just like false.
  const isFirstRun = usePreferencesStore(({ preferences }) => !preferences.selfcare_onboarding);
  // `Day` is a component of its own, so that its queries and its add button aren't set up during
  // the onboarding.
  return isFirstRun ? <SelfCareOnboarding /> : <Day />;
}

/**
 * A union, so that two sheets can't be open together and a meal sheet can't be asked for without
 * its type. `meal` is given only when there is one to start from.
 */
type OpenSheet = { name: 'quick' | 'journal' } | { name: 'meal'; type: MealType; meal?: Meal };

function Day() {
  const { t } = useTranslation();
  // It doesn't follow the clock: past midnight, the page still writes to the day that it shows.
  const [selected, select] = useState(() => new Date());
  const [sheet, open, close] = useSheet<OpenSheet>();
  const date = toDayKey(selected);
  const goals = useGoals();
  // The empty default lets the page look up `range[date]` before there is any data.
  const { data: range = {}, dataUpdatedAt } = useSelfCareRange(...rangeAround(selected));
  // Having data isn't enough: steps that wait on this device can fill the range before it has been
  // read. Until then, the completion is a dash, and the counters are told that their number isn't
  // known.
  const isKnown = dataUpdatedAt > 0;
  const meals = useSelfCareMeals(date);
  const entry = useJournalEntry(date).data;
  const counters = useCounters(selected, goals);
  // The journal's mood goes first, because a save puts the entry in the cache at once, while the
  // range has to be fetched again. With no entry, or an entry without a mood, the range's mood
  // stands. A day that isn't in the range adds nothing here, so both counters fall back to 0.
  const day = { ...range[date], mood: entry?.mood ?? range[date]?.mood };

  const openJournal = () => open({ name: 'journal' });
  const openMeal = (type: MealType, meal?: Meal) => open({ name: 'meal', type, meal });
  useAddButton(() => open({ name: 'quick' }));

  return (
    <>
      <TopAppBar title={t('selfcare.title')} />
      <main className="page-column grid grid-cols-1 gap-4 py-4 lg:grid-cols-2">
        <PageHeader />
        <DateCard
          selected={selected}
          onSelect={select}
          completion={isKnown && meals.data ? completionOf(day, meals.data.length, goals) : '–'}
          dateProgress={progressByDay(range)}
        />
        <JournalCard entry={entry} onOpen={openJournal} />
        <div className="grid content-start gap-4 sm:grid-cols-2 lg:grid-cols-1">
          <CounterCard
            counter="water"
            value={day.waterConsumed ?? 0}
            isKnown={isKnown}
            goal={goals.water}
            onStep={counters.addWater}
          />
          <CounterCard
            counter="sleep"
            value={day.sleepHours ?? 0}
            isKnown={isKnown}
            goal={goals.sleep}
            onStep={counters.addSleep}
          />
        </div>
        <HabitsSection selectedDate={date} />
        <MealsCard date={date} meals={meals} onOpen={openMeal} />
      </main>
      <BottomNav />
      <Celebration counter={counters.reached} />
      {sheet?.name === 'quick' && (
        <QuickLogSheet
          onClose={close}
          onLogWater={() => counters.addWater(1)}
          onAddSleep={() => counters.addSleep(1)}
          onOpenJournal={openJournal}
          onOpenMeal={openMeal}
        />
      )}
      {sheet?.name === 'journal' && (
        <JournalModal selectedDate={selected} initialMood={day.mood} onClose={close} />
      )}
      {sheet?.name === 'meal' && (
        <MealLogModal
          selectedDate={selected}
          defaultMealType={sheet.type}
          initialData={sheet.meal}
          onClose={close}
        />
      )}
    </>
  );
}
