/*
 * Picks the panel that belongs to a name and hands it just the data it needs, with the calendar
 * entries reduced to tracking marks.
 */
import { useMemo } from 'react';
import type { DayKey } from '@/core/dates';
import type { MenstrualSettings } from '@/modules/selfcare';
import type { CycleLog } from '../rules/cycle';
import type { Calendar, CalendarEntry } from '../rules/entry';
import { CycleStatusCard } from './CycleStatusCard';
import { HabitHeatmap } from './HabitHeatmap';
import { InsightsMetricsPanel } from './InsightsMetricsPanel';

export interface Insights {
  /** Undefined while cycle tracking is off. */
  cycleSettings: MenstrualSettings | undefined;
  cycleLogs: CycleLog[];
  onOpenCycleLog: (day: DayKey) => void;
  habits: Calendar[];
  /** All of them, whatever the filter. */
  entries: CalendarEntry[];
}

export interface InsightsPanelProps extends Insights {
  name: 'cycle' | 'heatmap' | 'metrics';
}

export function InsightsPanel({
  name,
  cycleSettings,
  cycleLogs,
  onOpenCycleLog,
  habits,
  entries,
}: InsightsPanelProps) {
  // Keeps the same array between renders, which the memos inside the heatmap and metrics panels
  // depend on.
  const marks = useMemo(() => entries.filter((entry) => entry.isTracking), [entries]);
  if (name === 'heatmap') return <HabitHeatmap habits={habits} marks={marks} />;
  // The logs are always an array, so they are passed on only alongside settings; undefined is what
  // hides the cycle tab.
  if (name === 'metrics')
    return <InsightsMetricsPanel marks={marks} cycleLogs={cycleSettings && cycleLogs} />;
  return (
    cycleSettings && (
      <CycleStatusCard settings={cycleSettings} logs={cycleLogs} onOpenLog={onOpenCycleLog} />
    )
  );
}
