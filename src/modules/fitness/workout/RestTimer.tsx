/*
 * Counts down to a moment held by the parent and signals when it is reached. The buttons don't
 * change anything here: they report a new end, or none to skip, through `onChange`.
 */
import { useEffect, useEffectEvent } from 'react';
import { formatCountdown } from '@/core/formats';
import { playChime } from '@/core/platform/sound';
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import { useNow } from '@/ui/useClock';

const STEP_MS = 10_000;

interface RestTimerProps {
  /** In milliseconds since the epoch, so that a locked screen doesn't stretch the rest. */
  endsAt: number;
  /** Without a time the rest is over. */
  onChange: (endsAt?: number) => void;
}

export function RestTimer({ endsAt, onChange }: RestTimerProps) {
  const { t } = useTranslation();
  // Called for its rerenders alone; the time left is read from the clock each time.
  useNow(500);
  // Rounded up, so 400 ms left still show as 1 and 0 means really over. An end in the past also
  // gives 0.
  const seconds = Math.max(0, Math.ceil((endsAt - Date.now()) / 1000));

  // An effect event sees the current `onChange` without making the effect below depend on it.
  const ring = useEffectEvent(() => {
    playChime({ notes: [880], volume: 0.1 });
    // Not every browser can vibrate.
    navigator.vibrate?.([200, 100, 200]);
    onChange();
  });
  // Runs when the shown second changes, so it rings once at 0. Taking 10 seconds off with 7 left
  // gets there too.
  useEffect(() => {
    if (seconds === 0) ring();
  }, [seconds]);

  return (
    <div className="mb-3 flex animate-rise-in flex-wrap items-center justify-between gap-2 rounded-2xl bg-primary-container p-3 text-on-primary-container">
      <div className="flex-1 basis-20" role="timer" aria-label={t('fitnessPage.workout.resting')}>
        <p className="text-xs font-medium">{t('fitnessPage.workout.resting')}</p>
        <p className="text-3xl leading-none font-bold tabular-nums">{formatCountdown(seconds)}</p>
      </div>
      <div className="flex flex-wrap gap-1 text-on-surface *:px-2.5">
        <PillButton tone="outlined" onClick={() => onChange(endsAt - STEP_MS)}>
          -10s
        </PillButton>
        <PillButton tone="outlined" onClick={() => onChange(endsAt + STEP_MS)}>
          +10s
        </PillButton>
        <PillButton tone="filled" onClick={() => onChange()}>
          {t('common.skip')}
        </PillButton>
      </div>
    </div>
  );
}
