import { useEffect } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { useOfflineStore } from '@/core/offline';
import { whenPageIdle } from '@/core/platform/idle';
import { readLocal } from '@/core/platform/localValues';

export const dueKeyOf = (userId: string) => `${userId}_academic_due_classes`;

async function renew() {
  await whenPageIdle();
  if (readLocal(dueKeyOf(getCurrentUserId())) === null) return;
  const { renewDueClasses } = await import('./subjects');
  await renewDueClasses();
}

/** Renews the noted subjects' classes when a page opens, and whenever the queue has moved. */
export function useDueClasses() {
  const online = useOfflineStore((state) => state.online);
  const pending = useOfflineStore((state) => state.pending);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `pending` falls when a write has arrived
  useEffect(() => {
    if (online) renew().catch((error) => console.error('Failed to sync sessions', error));
  }, [online, pending]);
}
