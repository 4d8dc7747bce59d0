/*
 * Shows a card with a short summary of weight and consistency that unfolds into charts, plus two
 * buttons whose presses go to the parent. The open state lives here. Weight and weekly bars are
 * worked out here too and passed down, so the summary and the charts show the same weight.
 */
import { useState } from 'react';
import type { DayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { Collapse } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import { lazySheet } from '@/ui/lazySheet';
import { PillButton } from '@/ui/PillButton';
import { useToday } from '@/ui/useClock';
import { useFitnessProfile } from '../data/preferences';
import { consistencyOf, weeklyBarsOf } from '../rules/metrics';
import { readDecimal } from '../rules/numbers';

/**
 * The import sits inside a function, so the charts' code loads when `lazySheet` asks for it and
 * not together with this card.
 */
const MetricsCharts = lazySheet(async () => (await import('./MetricsCharts')).MetricsCharts);

interface FitnessMetricsCardProps {
  selectedDate: Date;
  /**
   * Feeds both the consistency in the summary and the weekly bars.
   */
  statuses: Record<DayKey, string>;
  progress: Record<DayKey, number>;
  onOpenWeightLog: () => void;
  onOpen1RM: () => void;
}

export function FitnessMetricsCard({
  selectedDate,
  statuses,
  progress,
  onOpenWeightLog,
  onOpen1RM,
}: FitnessMetricsCardProps) {
  const { t } = useTranslation();
  const profile = useFitnessProfile();
  // The summary is reckoned from today and the bars from `selectedDate`, so choosing another day
  // can change the bars but not the summary.
  const today = useToday();
  // The charts get a way to reset this through `onClose`, which folds the card back to its
  // summary.
  const [isOpen, setOpen] = useState(false);
  // `||` also replaces 0 and NaN, which `??` would let through. The charts receive the profile as
  // well, since 70 alone doesn't tell whether the user entered it.
  const weight = readDecimal(profile.weight) || 70;

  return (
    <section className="control-card p-4">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="w-full rounded-xl text-left"
      >
        <span className="flex flex-wrap items-center gap-x-2">
          <Icon name="analytics" size={22} className="text-primary" />
          <span className="font-semibold">{t('fitness.myMetrics')}</span>
          <span className="ml-auto flex items-center text-sm font-semibold text-primary">
            {t(isOpen ? 'fitnessPage.metrics.hide' : 'fitnessPage.metrics.show')}
            <Icon name={isOpen ? 'expand_less' : 'expand_more'} size={20} />
          </span>
        </span>
        <span className="mt-1 block text-sm text-on-surface-variant tabular-nums">
          {t('fitnessPage.metrics.summary', { weight, ...consistencyOf(statuses, today) })}
        </span>
      </button>
      <div className="mt-3 flex flex-wrap gap-2 *:grow *:px-2">
        <PillButton icon="monitoring" onClick={onOpen1RM}>
          {t('fitnessPage.oneRm.open')}
        </PillButton>
        <PillButton icon="scale" onClick={onOpenWeightLog}>
          {t('fitnessPage.metrics.logWeight')}
        </PillButton>
      </div>
      <Collapse isOpen={isOpen}>
        <MetricsCharts
          profile={profile}
          weight={weight}
          bars={weeklyBarsOf(statuses, progress, selectedDate)}
          today={today}
          onClose={() => setOpen(false)}
        />
      </Collapse>
    </section>
  );
}
