/*
 * Turns the cycle logs into charts: flow bars, mood shares, average energy and the top symptoms.
 * The counting happens in computeCycleMetrics; the code here scales the counts to percentages,
 * picks colours and resolves texts. When that function has no result to give, a short note
 * replaces the sections. Moods and symptoms share the same row layout through Share, while flow
 * has its own upright bars.
 */
import { percentOf } from '@/core/numbers';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { ProgressBar } from '@/ui/Progress';
import { type CycleLog, symptomOf } from '../rules/cycle';
import { computeCycleMetrics } from '../rules/metrics';
import { PanelSection } from './PanelSection';

/**
 * Paired by position with flowCounts, from faint to strong. A level added there needs a colour
 * here at the same index, or its bar has no background.
 */
const FLOW_COLORS = ['bg-rose-500/30', 'bg-rose-500/55', 'bg-rose-500/80', 'bg-rose-600'];
/**
 * Floor for the bar height, so small and zero counts stay visible. With a flowMax of 20, a count
 * of 1 gives 5 percent and is drawn at 12, while a count of 10 is drawn at its real 50.
 */
const MIN_BAR_PERCENT = 12;
const NOTE = 'text-sm text-on-surface-variant';

export function CycleMetrics({ logs }: { logs: CycleLog[] }) {
  const { t } = useTranslation();
  const metrics = computeCycleMetrics(logs);
  // This early return comes after the hook call above; a new hook must also go above it to keep
  // React's hook order stable.
  if (!metrics)
    return <p className={`py-4 text-center ${NOTE}`}>{t('calendarInsights.noCycleLogs')}</p>;
  const { flowCounts, flowMax, moods, moodLogsCount, avgEnergy, topSymptoms } = metrics;

  // 'fatigue' and 'acne' take their names from the calendarInsights texts and are tested first.
  // Other ids go through symptomOf, and an unknown one is shown as stored.
  const symptomName = (id: string) => {
    if (id === 'fatigue' || id === 'acne') return t(`calendarInsights.${id}`);
    const known = symptomOf(id);
    return known ? t(`menstrual.${known.label}`) : id;
  };

  return (
    <div>
      <PanelSection icon="water_drop" title={t('calendarInsights.flowTitle')}>
        <div className="flex flex-wrap gap-1 text-center text-xs *:flex-1">
          {flowCounts.map(({ id, count }, index) => (
            <div key={id}>
              <b className="tabular-nums">{count}d</b>
              <span className="my-1 flex h-20 items-end justify-center">
                <span
                  style={{ height: `${Math.max(percentOf(count, flowMax), MIN_BAR_PERCENT)}%` }}
                  className={`w-9 origin-bottom animate-grow-up rounded-t-lg ${FLOW_COLORS[index]}`}
                />
              </span>
              <span className="text-on-surface-variant">{t(`menstrual.${id}`)}</span>
            </div>
          ))}
        </div>
      </PanelSection>
      <PanelSection icon="mood" title={t('calendarInsights.moodTitle')}>
        {moods.length === 0 && <p className={NOTE}>{t('calendarInsights.noMoods')}</p>}
        {moods.map(({ id, label, icon, color, count }) => (
          <Share
            key={id}
            icon={icon}
            color={color}
            name={t(`menstrual.${label}`)}
            amount={`${count}d`}
            percent={percentOf(count, moodLogsCount)}
          />
        ))}
      </PanelSection>
      <PanelSection icon="bolt" title={t('calendarInsights.energyTitle')}>
        <p className={NOTE}>{t('calendarInsights.energyNote')}</p>
        <p className="flex items-center gap-1">
          <b className="text-3xl tabular-nums">{avgEnergy}</b>
          <Icon name="bolt" filled className="text-amber-500" />
          <span className="text-sm">
            {t('calendarInsights.energyScale')}
            <span className="block text-xs text-on-surface-variant">
              {t('calendarInsights.energyAverage')}
            </span>
          </span>
        </p>
      </PanelSection>
      {topSymptoms.length > 0 && (
        <PanelSection icon="bar_chart" title={t('calendarInsights.symptomsTitle')}>
          {topSymptoms.map(({ id, count, percent }) => (
            <Share
              key={id}
              color="text-rose-500"
              name={symptomName(id)}
              amount={`${count} ${t(count === 1 ? 'calendarInsights.day' : 'calendar.days')}`}
              percent={percent}
            />
          ))}
        </PanelSection>
      )}
    </div>
  );
}

interface ShareProps {
  icon?: string;
  /**
   * A text colour class, because the icon and the progress bar both receive it as their className.
   */
  color: string;
  name: string;
  amount: string;
  /**
   * Printed in brackets and also used as the bar's value, so the two can't disagree.
   */
  percent: number;
}

function Share({ icon, color, name, amount, percent }: ShareProps) {
  return (
    <div>
      <p className="mb-1 flex items-center gap-1.5 text-sm">
        {icon && <Icon name={icon} size={18} className={color} />}
        <span className="min-w-0 flex-1">{name}</span>
        <span className="text-on-surface-variant tabular-nums">
          {amount} ({percent}%)
        </span>
      </p>
      <ProgressBar value={percent} height={6} className={color} />
    </div>
  );
}
