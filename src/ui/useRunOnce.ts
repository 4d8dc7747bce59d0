import { useRef, useState } from 'react';
import { reasonFor } from '@/core/notices/failure';

/**
 * Runs one action at a time: whatever is pressed until the promise has settled is ignored. The error of a failed
 * one is kept for the screen and passed to `onError`.
 */
export function useRunOnce(onError?: (error: unknown) => void) {
  // State arrives with the next render, too late for the second half of a double press.
  const busy = useRef(false);
  const [state, setState] = useState<'ready' | 'running' | { error: unknown }>('ready');

  const run = async (action: () => unknown) => {
    if (busy.current) return;
    busy.current = true;
    setState('running');
    try {
      await action();
      setState('ready');
    } catch (error) {
      console.error('Saving failed:', error);
      setState({ error });
      onError?.(error);
    } finally {
      busy.current = false;
    }
  };

  const hasFailed = typeof state === 'object';
  return {
    run,
    isRunning: state === 'running',
    hasFailed,
    /** Why it has failed, if a person can make something of it. */
    reason: hasFailed ? reasonFor(state.error) : undefined,
  };
}
