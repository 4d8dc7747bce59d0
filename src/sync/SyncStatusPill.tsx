/*
 * Sums up the offline store and the account's suspension in one short line about syncing. The
 * first case that applies wins: changes left behind, then those of a suspended account, then the
 * connection. Null means that there is nothing to say. The pill then stays mounted with its last
 * text and only loses `data-shown`, which lets it animate out.
 */
import { useEffect, useState } from 'react';
import { useOfflineStore } from '@/core/offline';
import { useIsSuspended } from '@/core/system/userStatus';
import { type Translate, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';

const SYNCED_MS = 3000;

/**
 * `tone` ends up in `data-tone` for the styles, and of the icons only 'cloud_sync' turns.
 */
interface Status {
  icon: 'cloud_off' | 'cloud_sync' | 'cloud_done';
  text: string;
  tone: 'waiting' | 'working' | 'done' | 'neutral';
}

/** True for a moment after something has been sent. */
function useJustSynced(): boolean {
  const online = useOfflineStore((state) => state.online);
  const somethingSent = useOfflineStore((state) => state.lastSyncedSomething);
  const lastSyncAt = useOfflineStore((state) => state.lastSyncAt);
  const [isShown, setShown] = useState(false);

  // Each new `lastSyncAt` clears the running timer and starts another. Two syncs 2 s apart that
  // both sent something keep the text for 5 s in all.
  useEffect(() => {
    setShown(online && somethingSent && lastSyncAt !== null);
    // `setTimeout` hands its third argument on, so this calls `setShown(false)`.
    const timer = setTimeout(setShown, SYNCED_MS, false);
    return () => clearTimeout(timer);
  }, [online, somethingSent, lastSyncAt]);
  return isShown;
}

function useStatus(): Status | null {
  const { t } = useTranslation();
  const online = useOfflineStore((state) => state.online);
  const probing = useOfflineStore((state) => state.probing);
  // Both counts are added up inside the selector, so the pill deals with one number and renders
  // again only when the sum changes.
  const pending = useOfflineStore((state) => state.pending + state.pendingApart);
  const leftBehind = useOfflineStore((state) => state.leftBehind);
  const justSynced = useJustSynced();
  const isSuspended = useIsSuspended();
  // Tested before all else, so a sync that has just succeeded does not hide that changes are still
  // waiting.
  if (leftBehind > 0) {
    const key = leftBehind === 1 ? 'common.sync.leftBehindOne' : 'common.sync.leftBehind';
    return { icon: 'cloud_off', text: t(key, { n: leftBehind }), tone: 'waiting' };
  }
  // The server takes none of them until the account is reactivated.
  if (isSuspended && pending > 0) {
    const key = pending === 1 ? 'common.sync.pendingOne' : 'common.sync.pending';
    return { icon: 'cloud_off', text: t(key, { n: pending }), tone: 'waiting' };
  }
  return online
    ? onlineStatus(t, pending, probing, justSynced)
    : offlineStatus(t, pending, probing);
}

/**
 * Pending changes go before probing, and probing before the note that all is synced: 4 pending
 * while probing reads as 4 being synced. Null if none applies.
 */
function onlineStatus(t: Translate, pending: number, probing: boolean, justSynced: boolean) {
  if (pending > 0) {
    const key = pending === 1 ? 'common.sync.syncingPendingOne' : 'common.sync.syncingPending';
    return { icon: 'cloud_sync', text: t(key, { n: pending }), tone: 'working' } as const;
  }
  if (probing)
    return { icon: 'cloud_sync', text: t('common.sync.syncing'), tone: 'working' } as const;
  if (justSynced)
    return { icon: 'cloud_done', text: t('common.sync.synced'), tone: 'done' } as const;
  return null;
}

/**
 * Never null, unlike the online case. The count goes before probing, so 1 pending change stays
 * visible while a connection is tried.
 */
function offlineStatus(t: Translate, pending: number, probing: boolean): Status {
  if (pending > 0) {
    const key = pending === 1 ? 'common.sync.offlinePendingOne' : 'common.sync.offlinePending';
    return { icon: 'cloud_off', text: t(key, { n: pending }), tone: 'waiting' };
  }
  return probing
    ? { icon: 'cloud_sync', text: t('common.sync.trying'), tone: 'neutral' }
    : { icon: 'cloud_off', text: t('common.sync.offline'), tone: 'neutral' };
}

/** Says whether everything that was entered has reached the server. Hidden while all is well. */
export function SyncStatusPill() {
  const status = useStatus();
  // Keeps the last text during the exit animation.
  const [last, setLast] = useState(status);
  // Setting state while rendering makes React render again at once. The texts are compared because
  // `useStatus` builds a new object each time, and comparing objects would never settle.
  if (status && status.text !== last?.text) setLast(status);

  return (
    <div role="status" className="sync-place">
      {last && (
        <span className="sync-pill" data-shown={status ? '' : undefined} data-tone={last.tone}>
          <Icon
            name={last.icon}
            size={16}
            className={last.icon === 'cloud_sync' ? 'sync-turn' : ''}
          />
          {last.text}
        </span>
      )}
    </div>
  );
}
