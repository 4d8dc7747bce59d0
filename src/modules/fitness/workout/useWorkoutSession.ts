import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { DayKey } from '@/core/dates';
import { removeLocal, writeLocal } from '@/core/device/localValues';
import { readSession, sessionKey } from '../data/workoutSession';
import type { RoutineExercise } from '../rules/week';
import type { StoredWorkoutSession, WorkoutSession } from '../rules/workout';

/** Keeps the elapsed time close when the browser ends the page without a word. */
const SAVE_EVERY_MS = 10_000;

/** The running workout of a date. Every change is on the device at once. */
export function useWorkoutSession(
  date: DayKey,
  plan: RoutineExercise[],
  onEndedElsewhere: () => void,
) {
  const [key] = useState(() => sessionKey(date));
  const [session, setSession] = useState(() => readSession(key, plan));
  const [startedAt] = useState(() => Date.now() - session.elapsedSeconds * 1000);
  const latest = useRef(session);
  const hasEnded = useRef(false);

  const elapsed = () => Math.floor((Date.now() - startedAt) / 1000);
  const store = () => {
    if (hasEnded.current) return;
    const record: StoredWorkoutSession = {
      ...latest.current,
      elapsedSeconds: elapsed(),
      savedAt: Date.now(),
    };
    writeLocal(key, JSON.stringify(record));
  };
  const storeNow = useEffectEvent(store);
  const leave = useEffectEvent(onEndedElsewhere);

  useEffect(() => {
    const save = () => storeNow();
    // Otherwise a forgotten second tab would write its older sets over this one's, or bring a
    // finished workout back.
    const follow = (event: StorageEvent) => {
      if (event.key !== key || hasEnded.current) return;
      if (!event.newValue) {
        hasEnded.current = true;
        return leave();
      }
      latest.current = readSession(key, plan);
      setSession(latest.current);
    };
    const timer = setInterval(save, SAVE_EVERY_MS);
    addEventListener('pagehide', save);
    addEventListener('storage', follow);
    return () => {
      clearInterval(timer);
      removeEventListener('pagehide', save);
      removeEventListener('storage', follow);
      save();
    };
  }, [key, plan]);

  return {
    session,
    elapsed,
    change(changes: Partial<WorkoutSession>) {
      latest.current = { ...latest.current, ...changes };
      setSession(latest.current);
      store();
    },
    /** Deletes the running workout, so call it only when the finished one has been saved. */
    end() {
      hasEnded.current = true;
      removeLocal(key);
    },
  };
}
