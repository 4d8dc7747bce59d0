import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { type DayKey, toDayKey } from '@/core/dates';

const MINUTE = 60_000;

/** Ticks on each whole `step` of the clock, and on return to the page: timers stand still while a device sleeps. */
function onEvery(step: number, tick: () => void, offset = 0) {
  const wait = () => setTimeout(next, step - ((((Date.now() - offset) % step) + step) % step));
  let timer = wait();
  function next() {
    timer = wait();
    tick();
  }
  document.addEventListener('visibilitychange', tick);
  return () => {
    clearTimeout(timer);
    document.removeEventListener('visibilitychange', tick);
  };
}

const onEveryMinute = (tick: () => void) => onEvery(MINUTE, tick);
const today = () => toDayKey(new Date());

/** Today on the device's calendar. The component renders again when the day changes. */
export const useToday = (): DayKey => useSyncExternalStore(onEveryMinute, today, today);

/** The present moment, renewed every minute or every `stepMs`. */
export function useNow(stepMs = MINUTE): Date {
  const [now, setNow] = useState(() => new Date());
  useEffect(() => onEvery(stepMs, () => setNow(new Date())), [stepMs]);
  return now;
}

/** Counts by the clock instead of by ticks, so it stays right in a background tab. */
export function useCountdown(initialSeconds: number, onDone?: () => void) {
  const [{ leftMs, endsAt }, setState] = useState<{ leftMs: number; endsAt?: number }>({
    leftMs: initialSeconds * 1000,
  });
  const done = useEffectEvent(() => onDone?.());

  useEffect(() => {
    if (endsAt === undefined) return undefined;
    const tick = () => {
      const left = endsAt - Date.now();
      if (left > 0) return setState({ leftMs: left, endsAt });
      stop();
      setState({ leftMs: 0 });
      done();
    };
    const stop = onEvery(1000, tick, endsAt);
    return stop;
  }, [endsAt]);

  return {
    secondsLeft: Math.ceil(leftMs / 1000),
    isRunning: endsAt !== undefined,
    /** Goes on from where it stands, or starts again with `seconds`. */
    start(seconds?: number) {
      const now = Date.now();
      setState((state) => {
        if (seconds === undefined && (state.endsAt !== undefined || state.leftMs === 0))
          return state;
        const left = seconds === undefined ? state.leftMs : seconds * 1000;
        return { leftMs: left, endsAt: now + left };
      });
    },
    pause() {
      const now = Date.now();
      // One that has just run out is left to finish, so that `onDone` is not lost.
      setState((state) =>
        state.endsAt && state.endsAt > now ? { leftMs: state.endsAt - now } : state,
      );
    },
    reset: (seconds = initialSeconds) => setState({ leftMs: seconds * 1000 }),
  };
}
