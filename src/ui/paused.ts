import type { MouseEvent } from 'react';

const ignore = (event: MouseEvent) => {
  event.preventDefault();
  event.stopPropagation();
};

/** For a button that takes no press for now: `disabled` would drop the focus of whoever has just pressed it. */
export const paused = (isPaused?: boolean) =>
  isPaused ? { 'aria-disabled': true, onClick: ignore } : undefined;
