import type { KeyboardEvent } from 'react';

/** How many days a key moves. With Alt, Ctrl or Cmd the browser handles it, such as Alt+Left for Back. */
export const stepOfKey = (
  { key, altKey, ctrlKey, metaKey }: KeyboardEvent,
  steps: Record<string, number>,
) => (altKey || ctrlKey || metaKey ? undefined : steps[key]);
