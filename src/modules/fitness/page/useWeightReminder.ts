import { useEffect, useEffectEvent, useRef } from 'react';
import { usePreferencesStore } from '@/core/preferences';
import { DEFAULT_WEIGHT_INTERVAL } from '../data/preferences';
import { isWeightDue } from '../rules/metrics';

/** Asks for the weight when it is due: once a visit, and never over another sheet. */
export function useWeightReminder(isPageFree: boolean, ask: () => void) {
  // Until the preferences have arrived, the time of the last log reads as never.
  const isDue = usePreferencesStore(
    ({ confirmed, preferences }) =>
      confirmed &&
      isWeightDue(
        preferences.last_weight_log_timestamp ?? 0,
        preferences.weight_log_interval_days ?? DEFAULT_WEIGHT_INTERVAL,
        Date.now(),
      ),
  );
  const hasAsked = useRef(false);
  const onDue = useEffectEvent(ask);
  useEffect(() => {
    if (!isDue || !isPageFree || hasAsked.current) return;
    hasAsked.current = true;
    onDue();
  }, [isDue, isPageFree]);
}
