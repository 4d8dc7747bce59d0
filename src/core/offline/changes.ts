/** Pages and workers tell one another that the queue on the device has changed. */
export const openChannel = () =>
  typeof BroadcastChannel === 'undefined' ? undefined : new BroadcastChannel('offline_queue');
