/*
 * Draws the floating badge that a user who is let in during maintenance sees, either as a card or
 * as a small pill. Once mounted, it also sends a notification that tells the user about this
 * access. Session storage holds the minimized state and the mark that the notification was sent,
 * so both outlast a reload but not the closing of the tab. For admins the card adds two actions: a
 * preview, which the parent carries out, and ending the maintenance, which runs as a mutation that
 * saves the setting before it refreshes the settings.
 */
import { useMutation } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { must, refresh } from '@/core/data';
import { db } from '@/core/data/database';
import { dispatchNotification, showToast } from '@/core/notices';
import { fetchText, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';

const MINIMIZED_KEY = 'maintenance_badge_minimized';
const NOTIFIED_KEY = 'beta_island_notified';

/** Tells admins and testers, once per visit, that they see the pages although others don't. */
async function tellOfAccess(isAdmin: boolean) {
  // Fetched before the mark is tested, so that nothing is awaited between the test and the setting
  // of the mark. Two overlapping calls therefore can't both get through. A missing title returns
  // without a mark, and a later mount can try again.
  const title = await fetchText(isAdmin ? 'maintenance.admin' : 'maintenance.betaTitle');
  if (!title || sessionStorage.getItem(NOTIFIED_KEY) !== null) return;
  sessionStorage.setItem(NOTIFIED_KEY, 'true');
  dispatchNotification({
    title,
    body: await fetchText(isAdmin ? 'maintenance.adminNotice' : 'maintenance.betaNotice'),
    category: 'system',
    icon: 'engineering',
  });
}

/**
 * The upsert inserts the row or, when the key exists, overwrites it. If that step rejects, the log
 * entry, the refresh and the toast are skipped and the error reaches the mutation's `onError`.
 */
async function turnOffMaintenance() {
  await must(
    db
      .from('app_system_settings')
      .upsert(
        { key: 'maintenance_mode', value: false, updated_at: new Date().toISOString() },
        { onConflict: 'key' },
      ),
  );
  // The setting is already saved; failing to log it must not report a failure.
  await db.rpc('log_audit_action', {
    p_action: 'toggle_maintenance',
    p_details: { new_status: false },
  });
  // Has to follow the finished write: settings read any earlier could still say that maintenance
  // is on.
  refresh(['system_settings']);
  showToast({ message: await fetchText('maintenance.turnedOff'), icon: 'check_circle' });
}

function AdminActions({ onPreview }: { onPreview: () => void }) {
  const { t } = useTranslation();
  // Pending until the log entry and the toast's text are done too, not just the write. The button
  // is disabled for that long, so a second click can't start another write. After a failure it can
  // be pressed again.
  const turnOff = useMutation({
    mutationFn: turnOffMaintenance,
    onError: (error) => console.error('Error turning off maintenance mode:', error),
  });
  const classes = 'min-h-11 flex-1 rounded-full px-4 text-sm font-semibold disabled:opacity-50';
  return (
    <div className="mt-3 flex flex-wrap gap-2">
      <button
        type="button"
        title={t('maintenance.previewTitle')}
        className={`${classes} border border-outline`}
        onClick={onPreview}
      >
        {t('maintenance.preview')}
      </button>
      <button
        type="button"
        title={t('maintenance.turnOffTitle')}
        className={`${classes} bg-warning text-on-warning`}
        disabled={turnOff.isPending}
        onClick={() => turnOff.mutate()}
      >
        {t(turnOff.isPending ? 'maintenance.turningOff' : 'maintenance.turnOff')}
      </button>
    </div>
  );
}

interface MaintenanceBadgeProps {
  isAdmin: boolean;
  onPreview: () => void;
}

/** Reminds staff and testers that everybody else is locked out. */
export function MaintenanceBadge({ isAdmin, onPreview }: MaintenanceBadgeProps) {
  const { t } = useTranslation();
  // Only the exact string 'true' minimizes. On a first visit the key is absent, `getItem` gives
  // null, and the badge starts as the full card.
  const [minimized, setMinimized] = useState(
    () => sessionStorage.getItem(MINIMIZED_KEY) === 'true',
  );
  // `void` drops the promise, because React would take a returned value for a cleanup function. A
  // change of `isAdmin` runs this again, and the stored mark then prevents a second notification.
  useEffect(() => void tellOfAccess(isAdmin), [isAdmin]);
  // The state redraws the badge now; the stored copy is what the next mount starts from.
  const change = (next: boolean) => {
    sessionStorage.setItem(MINIMIZED_KEY, String(next));
    setMinimized(next);
  };

  return (
    <section
      aria-label={t('maintenance.label')}
      className="fixed right-[calc(var(--gutter)*4)] bottom-[calc(var(--gutter)*24)] z-40 text-on-surface"
    >
      {minimized ? (
        <button
          type="button"
          title={t('maintenance.options')}
          className="flex min-h-11 items-center gap-2 rounded-full border border-outline-variant bg-surface px-4 text-sm font-semibold shadow-lg"
          onClick={() => change(false)}
        >
          <span className="size-2 animate-pulse rounded-full bg-warning" />
          <Icon name="engineering" size={18} />
          {t(isAdmin ? 'maintenance.admin' : 'maintenance.beta')}
        </button>
      ) : (
        <div className="w-72 max-w-[calc(100vw-var(--gutter)*8)] rounded-2xl border border-outline-variant bg-surface p-4 shadow-lg">
          <div className="flex items-start gap-3">
            <Icon name="engineering" className="text-warning" />
            <div className="min-w-0 flex-1">
              <h2 className="text-[min(1rem,6.5vw)] font-semibold">
                {t(isAdmin ? 'maintenance.admin' : 'maintenance.betaTitle')}
              </h2>
              <p className="text-sm text-on-surface-variant">
                {t(isAdmin ? 'maintenance.adminDesc' : 'maintenance.betaDesc')}
              </p>
            </div>
            <button
              type="button"
              title={t('maintenance.minimize')}
              aria-label={t('maintenance.minimizeLabel')}
              className="-m-2 flex size-11 shrink-0 items-center justify-center rounded-full"
              onClick={() => change(true)}
            >
              <Icon name="close" size={20} />
            </button>
          </div>
          {isAdmin && <AdminActions onPreview={onPreview} />}
        </div>
      )}
    </section>
  );
}
