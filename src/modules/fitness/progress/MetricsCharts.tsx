/*
 * Draws the unfolded part of the metrics card: a weight panel with a small curve, the bars of a
 * week, and tiles for body mass index and basal rate. The calculations come from the metrics
 * rules; this code turns their results into coordinates, colours and texts. It keeps no state, so
 * new props are enough to redraw it. A missing index or rate shows as `--`.
 */
import type { DayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { genderOf } from '../data/preferences';
import { Figure } from '../page/parts';
import {
  bandOf,
  basalRate,
  bodyMassIndex,
  type FitnessProfile,
  type weeklyBarsOf,
  weightSketch,
} from '../rules/metrics';

/**
 * The keys are the bands that `bandOf` returns, and they also end the text keys `fitness.…` below.
 * A new band needs a colour here and a text of the same name.
 */
const BAND_COLORS = {
  bmiUnderweight: 'text-blue-700 dark:text-blue-300',
  bmiNormal: 'text-primary',
  bmiOverweight: 'text-warning',
  bmiObese: 'text-error',
};

interface MetricsChartsProps {
  profile: FitnessProfile;
  weight: number;
  /**
   * Derived from the function itself, so a change to its result shows up here as a type error.
   */
  bars: ReturnType<typeof weeklyBarsOf>;
  today: DayKey;
  /** Called when the charts can't be fetched. */
  onClose: () => void;
}

export function MetricsCharts({ profile, weight, bars, today }: MetricsChartsProps) {
  const { t } = useTranslation();
  // Gets the profile, not `weight`, so the card's default of 70 isn't passed on to it.
  const bmi = bodyMassIndex(profile);
  // Without an index there is no band either: the tile then keeps its plain colour and shows the
  // `noHeight` text.
  const band = bmi && bandOf(Number(bmi));
  // `gender` comes after the spread so that the result of `genderOf` replaces the profile's own
  // value.
  const bmr = basalRate({ ...profile, gender: genderOf(profile) });

  return (
    <div className="space-y-3 pt-4">
      <WeightPanel weight={weight} isKnown={Boolean(profile.weight)} goal={profile.goal} />
      <WeeklyBars bars={bars} today={today} />
      <div className="flex flex-wrap gap-3 *:flex-1 *:basis-36">
        <Figure
          label={t('fitness.bmi')}
          icon="accessibility_new"
          value={bmi ?? '--'}
          color={band && BAND_COLORS[band]}
        >
          <p className="text-xs text-on-surface-variant">
            {t(band ? `fitness.${band}` : 'fitnessPage.metrics.noHeight')}
          </p>
        </Figure>
        <Figure
          label={t('fitness.basalMetabolism')}
          icon="local_fire_department"
          value={bmr ? `${bmr} kcal` : '--'}
        >
          <p className="text-xs text-on-surface-variant">{t('fitness.kcalResting')}</p>
        </Figure>
      </div>
    </div>
  );
}

interface WeightPanelProps {
  weight: number;
  /** False if the user has entered no weight: `weight` is then a default. */
  isKnown: boolean;
  goal: FitnessProfile['goal'];
}

/**
 * The curve is made from the current weight and the goal, not from earlier logs, which is why a
 * known weight is captioned as illustrative.
 */
function WeightPanel({ weight, isKnown, goal }: WeightPanelProps) {
  const { t } = useTranslation();
  // Only this goal gets the falling arrow and the success colour; any other goal shows as rising.
  const isLosing = goal === 'weight_loss';
  // Five day names and the word for today make six labels, matched to the dots by index. Today is
  // therefore index 5, the dot drawn larger and in the primary colour.
  const labels = [...t('common.daysShort').slice(1, 6), t('fitness.dayToday')];
  // Dots stand 50 apart, from x 25 to 275 in a box 300 wide. SVG's y axis points down, so the lift
  // is subtracted: a lift of 20 gives y 55. The base at 75 leaves room for the labels at 88.
  const dots = weightSketch(weight, goal).map((dot, index) => ({
    ...dot,
    x: 25 + index * 50,
    y: 75 - dot.lift,
  }));
  // The drawing is hidden from screen readers; the weight and its direction are given as text
  // above it.
  return (
    <Figure label={t('fitness.weightEvolution')} value={`${weight} kg`}>
      <p
        className={`flex items-center gap-1 text-sm font-medium ${isLosing ? 'text-success' : 'text-primary'}`}
      >
        <Icon name={isLosing ? 'trending_down' : 'trending_up'} size={18} />
        {t(isLosing ? 'fitnessPage.metrics.falling' : 'fitnessPage.metrics.rising')}
      </p>
      <svg viewBox="0 0 300 92" aria-hidden className="mx-auto w-full max-w-sm">
        <polyline
          points={dots.map(({ x, y }) => `${x},${y}`).join(' ')}
          fill="none"
          strokeDasharray="4 2"
          className="stroke-outline"
        />
        {dots.map(({ x, y, value }, index) => (
          <g key={x}>
            <title>{`${value.toFixed(1)} kg`}</title>
            <circle
              cx={x}
              cy={y}
              r={index === 5 ? 6 : 4}
              className={index === 5 ? 'fill-primary' : 'fill-outline'}
            />
            <text x={x} y={88} textAnchor="middle" className="fill-on-surface-variant text-xs">
              {labels[index]}
            </text>
          </g>
        ))}
      </svg>
      <p className="mt-2 text-xs text-on-surface-variant">
        {t(isKnown ? 'fitnessPage.metrics.illustrative' : 'fitnessPage.metrics.noWeight')}
      </p>
    </Figure>
  );
}

/**
 * The heading counts the `completed` flags, not the full bars. A bar fills `height` percent of a
 * box of fixed size, while its spoken label comes from `progress`: 0.5 reads as 50%.
 */
function WeeklyBars({ bars, today }: { bars: ReturnType<typeof weeklyBarsOf>; today: DayKey }) {
  const { t } = useTranslation();
  const colorOf = (progress: number) => {
    // Has to come before the next test, because 0 is also below 1. The dashed border makes a day
    // without progress visible as a gap.
    if (progress === 0) return 'border border-dashed border-outline';
    // A progress of 0.6 gets the primary colour; 1 or more gets the success colour.
    return progress < 1 ? 'bg-primary' : 'bg-success';
  };
  return (
    <Figure
      label={t('fitnessPage.metrics.weekly')}
      icon="fitness_center"
      value={`${bars.filter((bar) => bar.completed).length} ${t('fitnessPage.metrics.ofSeven')}`}
    >
      <ul className="grid grid-cols-7 gap-[6px] text-center text-[min(0.75rem,3.75vw)]">
        {bars.map(({ key, weekday, progress, height }) => (
          <li
            key={key}
            className={key === today ? 'font-bold text-primary' : 'text-on-surface-variant'}
          >
            <div className="mb-1 flex h-20 items-end">
              <div
                role="img"
                aria-label={`${Math.round(progress * 100)}%`}
                className={`w-full rounded-lg ${colorOf(progress)}`}
                style={{ height: `${height}%` }}
              />
            </div>
            {t('common.daysShort')[weekday]}
          </li>
        ))}
      </ul>
    </Figure>
  );
}
