import { useRef, useState } from 'react';
import { isNetworkError } from '@/core/offline/failures';

/**
 * Runs one action at a time: whatever is pressed until the promise has settled is ignored. The error of a failed
 * one is kept for the screen and passed to `onError`.
 */
export function useRunOnce(onError?: (error: unknown) => void) {
  // State arrives with the next render, too late for the second half of a double press.
  const busy = useRef(false);
  const [state, setState] = useState<'ready' | 'running' | 'failed' | 'offline'>('ready');

  const run = async (action: () => unknown) => {
    if (busy.current) return;
    busy.current = true;
    setState('running');
    try {
      await action();
      setState('ready');
    } catch (error) {
      console.error('Saving failed:', error);
      setState(isNetworkError(error) ? 'offline' : 'failed');
      onError?.(error);
    } finally {
      busy.current = false;
    }
  };

  return {
    run,
    isRunning: state === 'running',
    hasFailed: state === 'failed' || state === 'offline',
    wasOffline: state === 'offline',
  };
}
