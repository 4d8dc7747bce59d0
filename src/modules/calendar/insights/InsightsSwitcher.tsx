/*
 * Offers a row of buttons for the insight panels and shows at most one of them below. Which
 * buttons exist depends on the data, and the open panel is derived from that list on each render.
 * The panel code loads separately along with its texts, so only its types are imported directly.
 */
import { useState } from 'react';
import { useTranslation, withTexts } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { lazySheet } from '@/ui/lazySheet';
import { Swap } from '@/ui/Swap';
import type { Insights, InsightsPanelProps } from './InsightsPanel';

const InsightsPanel = lazySheet<InsightsPanelProps & { onClose: () => void }>(
  async () =>
    (await withTexts(import('./InsightsPanel'), 'calendarInsights', 'menstrual')).InsightsPanel,
);

const PANELS = [
  { name: 'cycle', icon: 'spa' },
  { name: 'heatmap', icon: 'track_changes' },
  { name: 'metrics', icon: 'insights' },
] as const;

export function InsightsSwitcher(insights: Insights) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState('');
  // The cycle needs its settings, the other two at least one habit.
  const offered = PANELS.filter(({ name }) =>
    name === 'cycle' ? insights.cycleSettings : insights.habits.length > 0,
  );
  // Looked up among the offered panels, so a chosen one that is no longer available closes by
  // itself. Pressing the open panel's button resets the choice to ''.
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
            {t(`calendarPage.panels.${name}`)}
          </button>
        ))}
      </div>
      <Swap id={shown ?? false}>
        {shown && <InsightsPanel {...insights} name={shown} onClose={() => setChosen('')} />}
      </Swap>
    </aside>
  );
}
