/*
 * Shows the logged sets of one exercise in a sheet: the greatest weight and estimate, a chart by
 * day, and the last six sets as bars. `historyOf` picks the sets out of the logs, and the figures,
 * chart and bars are derived from that one list. Until there are logs the query's fallback takes
 * their place, and an empty history gets a note.
 */
import { formatDisplayDate } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { QueryFallback } from '@/ui/ListState';
import { ProgressBar } from '@/ui/Progress';
import { Sheet } from '@/ui/Sheet';
import { useWorkoutLogs } from '../data/days';
import { readFormula } from '../data/preferences';
import { Figure, Loading, Note } from '../page/parts';
import { bestOfEachDay, FORMULAS, historyOf } from '../rules/oneRepMax';
import { OneRmProgressChart } from './OneRmProgressChart';

/** More dots than these would touch each other. */
const CHART_DAYS = 24;

/**
 * Two names are needed: `name` finds the sets in the logs, `title` is what the sheet displays.
 */
export interface LoggedExercise {
  /** As stored in the logs. */
  name: string;
  /** In the reader's language. */
  title: string;
}

export function ExerciseOneRmHistoryModal({
  name,
  title,
  onClose,
}: LoggedExercise & { onClose: () => void }) {
  const { t, language } = useTranslation();
  const logs = useWorkoutLogs();
  // Used for the estimates and for the label above them, so the figure and the formula it names
  // agree.
  const formula = readFormula();
  // Missing logs count as empty here. The sheet therefore tests `logs.data` before the length, or
  // loading would look like an exercise without history.
  const history = historyOf(logs.data ?? {}, name, formula);
  // Starting at 0 gives an empty history a plain 0. The two maxima are found separately and may
  // come from different sets: a heavy single can hold the greatest weight while a lighter set with
  // more reps holds the best estimate.
  const greatest = (field: 'weight' | 'oneRepMax') =>
    history.reduce((most, entry) => Math.max(most, entry[field]), 0);
  // Also the full length of the bars below: with a maximum of 80 kg, a set of 60 kg fills 75 of
  // 100. Light sets are raised to 8 to stay visible, and a maximum of 0 is replaced by 1 so that
  // the division can't give NaN.
  const maxWeight = greatest('weight');

  return (
    <Sheet title={t('fitnessPage.oneRm.historyTitle', { name: title })} onClose={onClose}>
      {!logs.data ? (
        <QueryFallback
          query={logs}
          loading={<Loading>{t('fitnessPage.oneRm.loadingHistory')}</Loading>}
        />
      ) : history.length === 0 ? (
        <Note icon="monitoring">{t('fitnessPage.oneRm.noHistory')}</Note>
      ) : (
        <>
          <div className="grid grid-cols-[repeat(auto-fit,minmax(7.5rem,1fr))] gap-3">
            <Figure label={t('fitnessPage.oneRm.maxWeight')} value={`${maxWeight} kg`} />
            <Figure
              label={t('fitnessPage.oneRm.estimate', { formula: FORMULAS[formula] })}
              value={`${greatest('oneRepMax')} kg`}
              color="text-primary"
            />
          </div>
          <OneRmProgressChart
            logs={bestOfEachDay(history).slice(-CHART_DAYS)}
            exerciseName={title}
          />
          <h3 className="font-semibold">{t('fitnessPage.oneRm.loads')}</h3>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll the sheet */}
          <ol tabIndex={0} className="space-y-3 rounded-xl">
            {history.slice(-6).map(({ date, weight, reps, oneRepMax }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: equal sets differ only by their place
              <li key={index}>
                <p className="mb-1 flex flex-wrap justify-between gap-x-3 text-sm tabular-nums">
                  <span className="text-on-surface-variant">
                    {formatDisplayDate(date, language)}
                  </span>
                  {t('fitnessPage.oneRm.entry', { weight, reps, estimate: oneRepMax })}
                </p>
                <ProgressBar
                  max={100}
                  value={Math.max(8, Math.round((weight / (maxWeight || 1)) * 100))}
                />
              </li>
            ))}
          </ol>
        </>
      )}
    </Sheet>
  );
}
