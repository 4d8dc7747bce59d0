/*
 * Runs the focus and break countdowns and turns focused time into minutes on the task. A finished
 * focus period is queued in a ref, and credit sends the queue in order, keeping what failed for
 * the next attempt. Seconds from focus periods cut short add up in earlierSeconds and matter only
 * at closing, when creditUnfinished may queue them. The end of a period doesn't start another: the
 * user picks a mode and presses start.
 */
import { useEffect, useRef, useState } from 'react';
import { randomUuid } from '@/core/ids';
import { showToast } from '@/core/notices/toast';
import { playChime, prepareSound, wakeSound } from '@/core/platform/sound';
import { useTranslation } from '@/core/texts';
import { useCountdown } from '@/ui/useClock';
import { offerRetry } from '../data/notices';
import { useFocusMinutes } from '../data/preferences';
import { useAddTaskFocusMinutes } from '../data/tasks';

/** Without an id, no task gets the minutes. */
export interface FocusTask {
  id?: string;
  text?: string;
}

export const TIMER_MODES = ['focus', 'short_break', 'long_break'] as const;
type TimerMode = (typeof TIMER_MODES)[number];

const playTimerChime = (mode: TimerMode) =>
  playChime(
    mode === 'focus'
      ? { notes: [523.25, 659.25, 783.99], attack: 0.04, length: 1.2 }
      : {
          notes: [880, 1046.5],
          wave: 'triangle',
          volume: 0.15,
          gap: 0.18,
          attack: 0.03,
          length: 0.8,
        },
  );

/** One opening of the timer, which credits its task with every finished focus period. */
export function useFocusTimer({ id: taskId }: FocusTask) {
  const { t } = useTranslation();
  const addMinutes = useAddTaskFocusMinutes();
  // Fixed for the opening: a change made on another device must not reset a running period.
  const [focusMinutes] = useState(useFocusMinutes());
  const minutes = { focus: focusMinutes, short_break: 5, long_break: 15 };
  const [mode, setMode] = useState<TimerMode>('focus');
  const [earlierSeconds, setEarlierSeconds] = useState(0);
  // An entry keeps its id through failed attempts, so a retry sends the same id again.
  const unsaved = useRef<{ id: string; minutes: number }[]>([]);
  const hasFinishedFocus = useRef(false);
  const isClosing = useRef(false);
  const countdown = useCountdown(focusMinutes * 60, () => {
    // Closing has already counted this period's seconds.
    if (isClosing.current) return;
    if (mode === 'focus') {
      hasFinishedFocus.current = true;
      unsaved.current.push({ id: randomUuid(), minutes: focusMinutes });
    }
    void endPeriod();
  });
  useEffect(wakeSound, []);
  const elapsed = minutes[mode] * 60 - countdown.secondsLeft;
  const focusedSeconds = earlierSeconds + (mode === 'focus' ? elapsed : 0);

  /** False if a write failed; it is tried again with the next one: a retry, a period's end or closing. */
  async function credit() {
    const periods = unsaved.current;
    // Emptied before the first await, so that a second call meanwhile can't send the same periods.
    unsaved.current = [];
    if (!taskId) return true;
    try {
      while (periods[0]) {
        await addMinutes.mutateAsync({ taskId, ...periods[0] });
        // Removed only once saved: if the second of three fails, the first is gone and two return
        // to the queue.
        periods.shift();
      }
      return true;
    } catch (error) {
      unsaved.current.unshift(...periods);
      console.error('Error saving the focus minutes:', error);
      offerRetry(t('projectsPage.timer.creditFailed'), credit);
      return false;
    }
  }

  async function endPeriod() {
    playTimerChime(mode);
    if (mode !== 'focus') showToast({ message: t('projects.pomodoroBreakDone'), icon: 'timer' });
    else if (await credit())
      showToast({ message: t('projects.pomodoroFocusDone'), icon: 'celebration' });
  }

  return {
    mode,
    minutes,
    secondsLeft: countdown.secondsLeft,
    isRunning: countdown.isRunning,
    elapsedShare: elapsed / (minutes[mode] * 60),
    // At zero a press repeats the period's end, which after a focus period also sends unsaved
    // minutes again.
    toggle() {
      // Done within the press, as browsers may refuse sound until the user acts, and the chime
      // comes later.
      prepareSound();
      if (countdown.isRunning) countdown.pause();
      else if (countdown.secondsLeft === 0) void endPeriod();
      else countdown.start();
    },
    resetTo(next: TimerMode) {
      // Ten minutes into a focus period, a switch to a break keeps 600 seconds here, and so does a
      // restart.
      setEarlierSeconds(focusedSeconds);
      setMode(next);
      countdown.reset(minutes[next] * 60);
    },
    async creditUnfinished() {
      isClosing.current = true;
      // Counts only if no focus period was finished in this opening: 59 seconds give nothing, 89
      // give 1 minute, 90 give 2.
      if (!hasFinishedFocus.current && focusedSeconds >= 60)
        unsaved.current.push({ id: randomUuid(), minutes: Math.round(focusedSeconds / 60) });
      await credit();
    },
  };
}
