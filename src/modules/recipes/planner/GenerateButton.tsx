/*
 * Fills the given weeks with generated meals, starting from a button that opens a sheet of diet
 * filters. Either choice in the sheet leads to start, which counts the meals already planned in
 * those weeks. With none it goes straight on to fill; otherwise a question comes first, and
 * confirming it calls fill. Both stages go through the same run, which drives the loading state
 * and reports failures.
 */
import { useState } from 'react';
import { toDayKey } from '@/core/dates';
import { showToast } from '@/core/notices';
import { showFailure } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { useGenerateMealPlan } from '../data/generatePlan';
import { useCountMeals } from '../data/mealPlan';
import { type DietFilter, GENERATOR_DIET_FILTERS } from '../rules/generator';
import type { Recipe } from '../rules/recipeMapping';
import { ChipGroup } from '../shared/ChipGroup';

interface GenerateButtonProps {
  book: Recipe[];
  /** Their Mondays. */
  weeks: Date[];
  withCommunity: boolean;
}

/** Asks for diet filters, and before it replaces planned meals; then fills the weeks. */
export function GenerateButton({ book, weeks, withCommunity }: GenerateButtonProps) {
  const { t } = useTranslation();
  const diet = usePreferencesStore(({ preferences }) => preferences.recipes_diet);
  const generate = useGenerateMealPlan();
  const countMeals = useCountMeals();
  // Lives outside the sheet, so the chips keep their state when it is closed and opened again.
  const [chosen, setChosen] = useState<DietFilter[]>([]);
  const [isAsking, setAsking, close] = useSheet();
  // Carries the filters along with the count, so that confirming uses exactly what the user
  // started with.
  const [doomed, askToReplace, stopAsking] = useSheet<{ filters: DietFilter[]; n: number }>();
  const { run, isRunning } = useRunOnce((error) =>
    showFailure(t('mealPlanner.generator.failed'), error),
  );

  // Running without filters passes an empty list, which also clears the chips for the next time.
  // The sheet closes before the count, so the question doesn't open on top of it.
  async function start(filters: DietFilter[]) {
    setChosen(filters);
    close();
    const n = await countMeals.mutateAsync(weeks.map(toDayKey));
    // With 3 meals found this only asks, and start ends here without changing the plan.
    if (n > 0) askToReplace({ filters, n });
    else await fill(filters);
  }

  async function fill(filters: DietFilter[]) {
    const request = { weeks: weeks.map(toDayKey), book, withCommunity, filters, diet };
    // A false result means that nothing was planned and gets its own message. Thrown errors pass
    // through to run instead.
    const isPlanned = await generate.mutateAsync(request);
    if (!isPlanned) return showError(t('mealPlanner.generator.noRecipes'));
    // The number of weeks picks the text: 1 gives weekDone, 2 or more give monthDone.
    const message = t(`mealPlanner.generator.${weeks.length > 1 ? 'monthDone' : 'weekDone'}`);
    showToast({ message, icon: 'auto_awesome' });
  }

  return (
    <>
      <PrimaryButton
        icon="auto_awesome"
        loading={isRunning}
        loadingText={t('mealPlanner.generating')}
        onClick={() => setAsking(true)}
      >
        {t('mealPlanner.generate')}
      </PrimaryButton>
      {isAsking && (
        <Sheet title={t('mealPlanner.generator.title')} onClose={close}>
          <ChipGroup
            label={t('mealPlanner.generator.hint')}
            options={GENERATOR_DIET_FILTERS.map(({ id, icon }) => ({
              value: id,
              icon,
              label: t(`mealPlanner.filters.${id}`),
            }))}
            chosen={chosen}
            onChange={setChosen}
          />
          <SheetFooter>
            <PrimaryButton variant="secondary" onClick={() => void run(() => start([]))}>
              {t('mealPlanner.generator.noFilters')}
            </PrimaryButton>
            <PrimaryButton icon="auto_awesome" onClick={() => void run(() => start(chosen))}>
              {t('mealPlanner.generator.run')}
            </PrimaryButton>
          </SheetFooter>
        </Sheet>
      )}
      {doomed && (
        <ConfirmationModal
          isOpen
          icon="auto_awesome"
          title={t('mealPlanner.generator.askReplace')}
          message={t('mealPlanner.generator.replaced', { n: doomed.n })}
          confirmText={t('common.controls.replace')}
          onConfirm={() => {
            // The handler still holds the doomed value of its render, so the filters can be read
            // after the question is closed.
            stopAsking();
            // The run that asked doesn't wait for the answer, so filling needs one of its own for
            // the loading state and error message.
            void run(() => fill(doomed.filters));
          }}
          onClose={stopAsking}
        />
      )}
    </>
  );
}
