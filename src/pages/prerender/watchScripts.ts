// Stands in the head of the documents that start the application at once.

import { reloadLater } from './reloadLater';

addEventListener(
  'error',
  ({ target }) => {
    if (target instanceof HTMLScriptElement && document.querySelector('#root:empty')) reloadLater();
  },
  // These errors don't bubble.
  true,
);
