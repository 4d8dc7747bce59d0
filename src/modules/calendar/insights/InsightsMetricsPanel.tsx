/*
 * Summarises tracking in figures: an overall rate and streak on top, then either habit tiles or
 * the cycle charts. Habit figures come from computeHabitMetrics and are recalculated when the
 * marks or the day change. The tab picker appears only if cycle logs were passed in; without them
 * the tiles are shown whatever the tab state says.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { parseDay } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { OptionPicker } from '@/ui/OptionPicker';
import { useToday } from '@/ui/useClock';
import type { CycleLog } from '../rules/cycle';
import type { CalendarEntry } from '../rules/entry';
import { computeHabitMetrics } from '../rules/metrics';
import { CycleMetrics } from './CycleMetrics';

interface InsightsMetricsPanelProps {
  marks: CalendarEntry[];
  /** Undefined while cycle tracking is off. */
  cycleLogs: CycleLog[] | undefined;
}

export function InsightsMetricsPanel({ marks, cycleLogs }: InsightsMetricsPanelProps) {
  const { t } = useTranslation();
  const today = useToday();
  // Starts on 'cycle', which takes effect only together with cycleLogs. If the logs go away the
  // state is kept, and the same tab returns with them.
  const [tab, setTab] = useState<'habits' | 'cycle'>('cycle');
  // Depends on the day key rather than on a Date object, which would be new on each render and
  // defeat the memo. The current time is used only if the key can't be parsed.
  const metrics = useMemo(
    () => computeHabitMetrics(marks, parseDay(today) ?? new Date()),
    [marks, today],
  );
  // Read without a null check, so computeHabitMetrics has to return an object even for an empty
  // list of marks.
  const { curPercent, percentDiff, curUniqueDays, bestStreak, currentStreak } = metrics;

  // The streak badge is left out at 0. For percentDiff, 0 counts as a rise and prints '▲ +0%',
  // while a negative number brings its own minus sign, as in '▼ -5%'. The weekday name is looked
  // up by index, so mostConsistentDay must follow the order of the daysShort texts.
  return (
    <section className="control-card space-y-3 p-4">
      <div className="flex flex-wrap items-center justify-between gap-2">
        <h2 className="text-sm">
          {t('calendarInsights.overall')} <b>{curPercent}%</b>
        </h2>
        {currentStreak > 0 && (
          <span className="flex items-center gap-1 rounded-full bg-orange-500/15 px-2.5 py-1 text-xs font-semibold text-orange-500">
            <Icon name="local_fire_department" size={16} />
            {t(currentStreak === 1 ? 'calendarInsights.streakOne' : 'calendarInsights.streak', {
              n: currentStreak,
            })}
          </span>
        )}
      </div>
      {cycleLogs && (
        <OptionPicker
          variant="segments"
          ariaLabel={t('calendarPage.panels.metrics')}
          value={tab}
          onChange={setTab}
          options={[
            { value: 'habits', icon: 'grid_view', label: t('calendarInsights.habitsTab') },
            { value: 'cycle', icon: 'spa', label: t('calendarInsights.cycleTab') },
          ]}
        />
      )}
      {cycleLogs && tab === 'cycle' ? (
        <CycleMetrics logs={cycleLogs} />
      ) : (
        <div className="grid gap-2 sm:grid-cols-3 lg:grid-cols-1">
          <Tile
            title={t('calendarInsights.monthlyRate')}
            note={t(
              curUniqueDays === 1
                ? 'calendarInsights.daysThisMonthOne'
                : 'calendarInsights.daysThisMonth',
              { n: curUniqueDays },
            )}
          >
            {curPercent}%
            <span className={`text-sm ${percentDiff >= 0 ? 'text-green-500' : 'text-red-500'}`}>
              {percentDiff >= 0 ? '▲ +' : '▼ '}
              {percentDiff}%
            </span>
          </Tile>
          <Tile
            title={t('calendarInsights.bestStreak')}
            note={t('calendarInsights.bestStreakNote')}
          >
            <Icon name="emoji_events" className="text-amber-500" />
            {bestStreak} {t(bestStreak === 1 ? 'calendarInsights.day' : 'calendar.days')}
          </Tile>
          <Tile title={t('calendarInsights.bestDay')} note={t('calendarInsights.bestDayNote')}>
            <Icon name="bolt" className="text-primary" />
            {t('common.daysShort')[metrics.mostConsistentDay]}
          </Tile>
        </div>
      )}
    </section>
  );
}

/**
 * The children sit in one flex row, so a tile can mix an icon, a number and a smaller addition.
 */
function Tile({ title, note, children }: { title: string; note: string; children: ReactNode }) {
  return (
    <div className="rounded-xl bg-surface-container-low p-3">
      <h3 className="text-sm font-medium text-on-surface-variant">{title}</h3>
      <p className="my-1 flex items-center gap-2 text-2xl font-bold tabular-nums">{children}</p>
      <p className="text-xs text-on-surface-variant">{note}</p>
    </div>
  );
}
