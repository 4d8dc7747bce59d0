import { useEffect, useEffectEvent, useState } from 'react';
import { useGenerateRoutines } from '../data/generation';
import { firstManualWeek, hasTraining } from '../rules/editing';
import type { FitnessProfile } from '../rules/metrics';
import type { RoutineAlternative } from '../rules/week';

export type Mode = 'auto' | 'manual';

/** The generated weeks and the one built by hand; both survive going back and forth. */
export function useWeekChoice(profile: FitnessProfile, initialMode?: Mode) {
  const generation = useGenerateRoutines();
  const [mode, setMode] = useState(initialMode);
  const [alternatives, setAlternatives] = useState<RoutineAlternative[]>([]);
  const [selectedIndex, select] = useState(0);
  const [manualWeek, setManualWeek] = useState(firstManualWeek);

  const generate = () =>
    generation.mutate(profile, {
      onSuccess(weeks) {
        setAlternatives(weeks);
        select(0);
      },
      onError: (error) => console.error('Error generating routines:', error),
    });

  // The effect runs again when the page comes back from under another screen.
  const start = useEffectEvent(() => alternatives.length === 0 && generate());
  useEffect(() => {
    if (initialMode !== 'auto') return undefined;
    // Deferred, so that an effect that runs twice asks once: the API refuses a second request this soon.
    const timer = setTimeout(() => start());
    return () => clearTimeout(timer);
  }, [initialMode]);

  const generated = alternatives[selectedIndex]?.weeklyRoutine;
  const built = hasTraining(manualWeek) ? manualWeek : undefined;
  return {
    mode,
    setMode,
    alternatives,
    selectedIndex,
    select,
    generate,
    isGenerating: generation.isPending,
    hasFailed: generation.isError,
    manualWeek,
    setManualWeek,
    /** The week to finish with, once there is one. */
    week: mode && (mode === 'auto' ? generated : built),
  };
}

export type WeekChoice = ReturnType<typeof useWeekChoice>;
