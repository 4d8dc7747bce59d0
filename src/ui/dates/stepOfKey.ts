import type { KeyboardEvent } from 'react';

/** How many days a key moves on. Held together with another one it is the browser's, as Alt and left for Back. */
export const stepOfKey = (
  { key, altKey, ctrlKey, metaKey }: KeyboardEvent,
  steps: Record<string, number>,
) => (altKey || ctrlKey || metaKey ? undefined : steps[key]);
