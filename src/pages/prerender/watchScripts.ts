// Stands in the head of the documents that start the application at once.

import { restart, restartWhenLate } from './restart';

restartWhenLate();
addEventListener(
  'error',
  ({ target }) => {
    if (target instanceof HTMLScriptElement) restart();
  },
  // These errors don't bubble.
  true,
);
