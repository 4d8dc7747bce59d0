import { useMemo, useState } from 'react';
import type { DayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import type { MenstrualSettings } from '@/modules/selfcare';
import { Icon } from '@/ui/Icon';
import { Swap } from '@/ui/Swap';
import type { CycleLog } from '../rules/cycle';
import type { Calendar, CalendarEntry } from '../rules/entry';
import { CycleStatusCard } from './CycleStatusCard';
import { HabitHeatmap } from './HabitHeatmap';
import { InsightsMetricsPanel } from './InsightsMetricsPanel';

const PANELS = [
  { name: 'cycle', icon: 'spa' },
  { name: 'heatmap', icon: 'track_changes' },
  { name: 'metrics', icon: 'insights' },
] as const;

interface InsightsSwitcherProps {
  cycleSettings: MenstrualSettings | null | undefined;
  cycleLogs: CycleLog[];
  onOpenCycleLog: (day: DayKey) => void;
  habits: Calendar[];
  /** All of them, whatever the filter. */
  entries: CalendarEntry[];
}

export function InsightsSwitcher({
  cycleSettings,
  cycleLogs,
  onOpenCycleLog,
  habits,
  entries,
}: InsightsSwitcherProps) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState('');
  const marks = useMemo(() => entries.filter((entry) => entry.isTracking), [entries]);
  const cycle = cycleSettings?.is_enabled ? cycleSettings : undefined;
  const offered = PANELS.filter(({ name }) => (name === 'cycle' ? cycle : habits.length > 0));
  const shown = offered.find(({ name }) => name === chosen)?.name;
  if (offered.length === 0) return null;

  return (
    <aside className="space-y-3">
      <div className="flex flex-wrap gap-1 rounded-2xl bg-surface-container p-1">
        {offered.map(({ name, icon }) => (
          <button
            key={name}
            type="button"
            aria-expanded={name === shown}
            onClick={() => setChosen(name === shown ? '' : name)}
            className="flex flex-1 flex-col items-center gap-0.5 rounded-xl p-2 text-sm font-medium text-on-surface-variant transition-colors aria-expanded:bg-surface aria-expanded:text-primary aria-expanded:shadow-sm"
          >
            <Icon name={icon} size={20} />
            {t(`calendarInsights.panels.${name}`)}
          </button>
        ))}
      </div>
      <Swap id={shown ?? false}>
        {shown === 'cycle' && cycle && (
          <CycleStatusCard settings={cycle} logs={cycleLogs} onOpenLog={onOpenCycleLog} />
        )}
        {shown === 'heatmap' && <HabitHeatmap habits={habits} marks={marks} />}
        {shown === 'metrics' && (
          <InsightsMetricsPanel marks={marks} cycleLogs={cycle && cycleLogs} />
        )}
      </Swap>
    </aside>
  );
}
