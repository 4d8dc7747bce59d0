/** Here pages and workers tell one another what was stored, or (`null`) that the queue has changed. */
export const openChannel = () =>
  typeof BroadcastChannel === 'undefined' ? undefined : new BroadcastChannel('offline_queue');
