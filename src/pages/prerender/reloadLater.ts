const PAUSE_MS = 3000;

/**
 * For a start that has lost a file: a browser doesn't fetch a failed module again in the same page. Without a
 * connection it would show its own error page.
 */
export function reloadLater() {
  setTimeout(() => (navigator.onLine ? location.reload() : reloadLater()), PAUSE_MS);
}
