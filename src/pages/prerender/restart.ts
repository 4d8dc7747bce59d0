import { reloadFromServer } from '@/core/platform/reload';

const PAUSE_MS = 3000;
/** Longer than the slowest line needs for one file. */
const PATIENCE_MS = 60_000;

export const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

/** Imports the application's script, however often it is lost on the way. */
export const importApp = (script: string): Promise<unknown> =>
  import(/* @vite-ignore */ script).catch(async (error) => {
    console.error(error);
    await pause();
    return importApp(script);
  });

const isEmpty = () => document.querySelector('#root:empty') !== null;

/** Where a script hangs, or a new release has replaced it, only another document helps. */
export const reloadWhenLate = () =>
  setInterval(() => {
    if (isEmpty()) void reloadFromServer(isEmpty);
  }, PATIENCE_MS);
