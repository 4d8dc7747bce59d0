/*
 * Shows where today falls in the cycle and gives access to logging, settings and history. The
 * phase is computed from the settings, the logs and today's date on each render, and it selects
 * the icon, colours and name through PHASES. With a known last period date CycleEstimate draws the
 * details; otherwise a note stands in its place. Today's button and the history both open a log
 * through onOpenLog. The settings form and the history fold open independently, each with its own
 * flag.
 */
import { useState } from 'react';
import type { DayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import type { MenstrualSettings } from '@/modules/selfcare';
import { Collapse } from '@/ui/Collapse';
import { resolveColorStyle } from '@/ui/colors';
import { FilterChip } from '@/ui/FilterChip';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ProgressRing } from '@/ui/Progress';
import { useToday } from '@/ui/useClock';
import { type CycleLog, computeCyclePhase } from '../rules/cycle';
import { CycleHistory } from './CycleHistory';
import { CycleSettingsForm } from './CycleSettingsForm';

/**
 * Must have a key for each phase computeCyclePhase can return, since both components below index
 * it without a fallback. The names are keys in the menstrual texts, color goes through
 * resolveColorStyle, and glow holds ready gradient classes.
 */
const PHASES = {
  menstrual: {
    name: 'phaseMenstrual',
    icon: 'water_drop',
    color: 'rose',
    glow: 'from-rose-500 to-pink-500',
  },
  follicular: {
    name: 'phaseFollicular',
    icon: 'eco',
    color: 'emerald',
    glow: 'from-emerald-500 to-teal-500',
  },
  ovulation: {
    name: 'phaseOvulation',
    icon: 'egg',
    color: 'purple',
    glow: 'from-purple-500 to-indigo-500',
  },
  luteal: {
    name: 'phaseLuteal',
    icon: 'bedtime',
    color: 'amber',
    glow: 'from-amber-500 to-orange-500',
  },
} as const;

interface CycleStatusCardProps {
  settings: MenstrualSettings;
  logs: CycleLog[];
  /**
   * Receives today from the main button, or the day selected in the history.
   */
  onOpenLog: (day: DayKey) => void;
}

export function CycleStatusCard({ settings, logs, onOpenLog }: CycleStatusCardProps) {
  const { t } = useTranslation();
  const today = useToday();
  const [isConfiguring, setConfiguring] = useState(false);
  const [showsHistory, setShowsHistory] = useState(false);
  const cycle = computeCyclePhase(settings, logs, today);
  // Read before hasLastPeriodDate is checked, because the glow and icon are coloured in both
  // cases. The result therefore needs a valid phase even without a last period date.
  const { color, glow } = PHASES[cycle.phase];
  const { text } = resolveColorStyle(color);
  // Decides whether the button offers to edit today's log or to add one; the click itself is the
  // same for both.
  const hasLog = logs.some(({ date }) => date === today);

  // The isolate class gives the card its own stacking context. Without it, the glow's negative
  // z-index could put it behind the card's background. The glow also sticks out past the corner,
  // which overflow-hidden cuts off.
  return (
    <section className="control-card relative isolate overflow-hidden p-4">
      <span
        className={`absolute -top-16 -right-16 -z-10 size-44 rounded-full bg-linear-to-br opacity-20 blur-3xl ${glow}`}
      />
      {cycle.hasLastPeriodDate ? (
        <CycleEstimate cycle={cycle} isIrregular={settings.regularity === 'irregular'} />
      ) : (
        <>
          <h2 className="text-sm">
            <Icon name="female" size={20} className={`mr-1 ${text}`} />
            {t('menstrual.noFlowLog')}
          </h2>
          <p className="my-4 text-center text-sm text-on-surface-variant">
            {t('calendarInsights.noCycleLogs')}
          </p>
        </>
      )}
      <PrimaryButton icon={hasLog ? 'edit' : 'edit_calendar'} onClick={() => onOpenLog(today)}>
        {t(hasLog ? 'menstrual.editTodayLog' : 'menstrual.logToday')}
      </PrimaryButton>
      <div className="mt-3 flex flex-wrap justify-center gap-2">
        <FilterChip
          icon="tune"
          label={t('calendarInsights.settings')}
          active={isConfiguring}
          onPress={() => setConfiguring(!isConfiguring)}
        />
        <FilterChip
          icon="history"
          label={t(showsHistory ? 'menstrual.hideHistory' : 'menstrual.viewByDate')}
          active={showsHistory}
          onPress={() => setShowsHistory(!showsHistory)}
        />
      </div>
      <CycleSettingsForm
        settings={settings}
        isOpen={isConfiguring}
        onClose={() => setConfiguring(false)}
      />
      <Collapse isOpen={showsHistory}>
        <CycleHistory logs={logs} onOpenLog={onOpenLog} />
      </Collapse>
    </section>
  );
}

interface CycleEstimateProps {
  /**
   * Derived from the function's return type, so a changed field there shows up here as a type
   * error.
   */
  cycle: ReturnType<typeof computeCyclePhase>;
  isIrregular: boolean;
}

/**
 * Rendered only when hasLastPeriodDate is true, so it prints the day, length and countdown without
 * checking them. For day 7 of 28 the heading and ring both show 7, while the ring's fill comes
 * from progressPercent. A countdown of 1 takes the singular word; 0 takes the plural.
 */
function CycleEstimate({ cycle, isIrregular }: CycleEstimateProps) {
  const { t } = useTranslation();
  const { name, icon, color } = PHASES[cycle.phase];
  const { tint, text } = resolveColorStyle(color);
  return (
    <>
      <h2 className="text-sm">
        <Icon name="female" size={20} className={`mr-1 ${text}`} />
        {t('menstrual.dayWord')} <b>{cycle.dayOfCycle}</b> {t('menstrual.ofWord')}{' '}
        <b>{cycle.cycleLength}</b> · {t(`menstrual.${name}`)}{' '}
        {isIrregular && (
          <span className="rounded-full bg-surface-container-high px-2 py-0.5 text-xs font-medium whitespace-nowrap">
            {t('menstrual.variability')}
          </span>
        )}
      </h2>
      <div className="my-4 flex flex-col items-center gap-2 text-center">
        <ProgressRing value={cycle.progressPercent} size={136} thickness={10} className={text}>
          <span className="block text-4xl font-bold">{cycle.dayOfCycle}</span>
          <span className="text-xs text-on-surface-variant">{t('menstrual.cycleDayLabel')}</span>
        </ProgressRing>
        <p
          className={`mt-1 flex items-center gap-1.5 rounded-full px-3 py-1 text-sm font-semibold ${tint} ${text}`}
        >
          <Icon name={icon} size={18} />
          {t(`menstrual.${name}`)}
        </p>
        <p className="text-sm">
          <Icon name="event" size={18} className="mr-1 align-text-bottom text-on-surface-variant" />
          {t('menstrual.nextPeriodEstimate')}{' '}
          <b className="whitespace-nowrap">
            {cycle.daysUntilNextPeriod}{' '}
            {t(cycle.daysUntilNextPeriod === 1 ? 'calendarInsights.day' : 'calendar.days')}
          </b>
        </p>
        <p className="text-xs text-on-surface-variant">
          {t('menstrual.cycleWord')}: {cycle.cycleLength}d | {t('menstrual.periodWord')}:{' '}
          {cycle.periodLength}d
        </p>
      </div>
    </>
  );
}
