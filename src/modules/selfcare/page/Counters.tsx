/*
 * Shows the water and sleep counters and the message for a goal that was reached. Both parts look
 * up icon, colour and texts by the counter's name. Neither keeps a count: a press goes out through
 * `onStep`, and the new value comes back as a prop.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { PillButton } from '@/ui/PillButton';
import { ProgressBar } from '@/ui/Progress';
import type { Counter } from '../rules/day';
import { ACCENTS, Card } from './Card';

/**
 * The names must match those of ACCENTS and the `selfcarePage.<name>` texts, because CounterCard
 * builds its keys from them.
 */
const COUNTERS = {
  water: {
    icon: 'water_drop',
    color: 'text-cyan-500',
    title: 'selfcare.hydration',
    reached: 'selfcarePage.water.reached',
  },
  sleep: {
    icon: 'bedtime',
    color: 'text-purple-500',
    title: 'selfcarePage.sleep.title',
    reached: 'selfcare.goodRest',
  },
} as const;

interface CounterCardProps {
  counter: Counter;
  value: number;
  /** False while the day hasn't been read: `value` are then the steps of this device. */
  isKnown: boolean;
  goal: number;
  /**
   * Gets the change, 1 or -1, and not the new count.
   */
  onStep: (by: number) => void;
}

/**
 * With a known value of 5 the text gets 5. Before the day is known, 2 steps show as +2 and none as
 * a dash, while the bar stays at 0. Minus is off only when the day is unknown and there is no step
 * to take back.
 */
export function CounterCard({ counter, value, isKnown, goal, onStep }: CounterCardProps) {
  const { t } = useTranslation();
  const { icon, color, title } = COUNTERS[counter];
  return (
    <Card
      icon={icon}
      accent={ACCENTS[counter]}
      title={t(title)}
      aside={
        <p aria-live="polite" className={`font-bold tabular-nums ${color}`}>
          {t(`selfcarePage.${counter}.count`, {
            n: isKnown ? value : value ? `+${value}` : '–',
            goal,
          })}
        </p>
      }
    >
      <ProgressBar value={isKnown ? value : 0} max={goal} className={color} />
      <div className="flex gap-2">
        <IconButton
          icon="remove"
          label={t(`selfcarePage.${counter}.remove`)}
          disabled={!isKnown && !value}
          onPress={() => onStep(-1)}
          className="touch-manipulation bg-surface-container"
        />
        <PillButton
          icon="add"
          color={ACCENTS[counter]}
          className="flex-1"
          onClick={() => onStep(1)}
        >
          {t(`selfcarePage.${counter}.add`)}
        </PillButton>
      </div>
    </Card>
  );
}

/**
 * The live region stays mounted while it is empty, so that screen readers notice the text put into
 * it later. It covers the screen but lets taps through. The key restarts the animation when one
 * counter follows the other.
 */
export function Celebration({ counter }: { counter: Counter | undefined }) {
  const { t } = useTranslation();
  const goal = counter && COUNTERS[counter];
  return (
    <div
      aria-live="polite"
      className="pointer-events-none fixed inset-0 z-40 flex items-center justify-center p-6"
    >
      {goal && (
        <p
          key={counter}
          className="control-card flex animate-pop-in flex-col items-center gap-3 px-8 py-6 text-center text-lg font-bold shadow-2xl"
        >
          <Icon name={goal.icon} size={56} filled className={goal.color} />
          {t(goal.reached)}
        </p>
      )}
    </div>
  );
}
