/*
 * Lists the account's sessions and ends them, one at a time or all but the current one. The cards
 * and the details sheet share one function for a single session, while ending the others goes
 * through a confirmation first. Both requests feed one busy flag that blocks every button for
 * ending sessions on the cards, in the details and in the footer. Failures appear as an alert
 * above the list, successes as a toast.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { ListState } from '@/ui/ListState';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { SessionCard } from './SessionCard';
import { SessionDetailsModal } from './SessionDetailsModal';
import { type DeviceSession, useRevokeOthers, useRevokeSession, useSessions } from './sessions';

export function SessionsModal({ onClose }: SheetProps) {
  const { t } = useTranslation();
  const sessions = useSessions();
  const revokeOne = useRevokeSession();
  const revokeOthers = useRevokeOthers();
  // Holds the session object as it was when its card was pressed; undefined means that the details
  // are closed.
  const [shown, setShown] = useState<DeviceSession>();
  const [isAsking, setAsking] = useState(false);
  const isBusy = revokeOne.isPending || revokeOthers.isPending;

  const end = (id: string) => {
    // Clears an earlier failure of the other request, whose message would otherwise stay above the
    // list during and after this one.
    revokeOthers.reset();
    revokeOne.mutate(id, {
      onSuccess: (ended) => {
        // The request can succeed with a falsy result, and then no toast claims that a session was
        // ended.
        if (ended) showToast({ message: t('settings.sessions.revoked'), icon: 'check_circle' });
      },
    });
  };
  const endOthers = () => {
    // The confirmation closes before the request starts, so its progress and any error show on the
    // sheet behind it.
    setAsking(false);
    revokeOne.reset();
    revokeOthers.mutate(undefined, {
      onSuccess: (count) => {
        // The singular has its own text: a count of 1 uses it, while 0 or 3 go into the general
        // one as n.
        const message =
          count === 1
            ? t('settings.sessions.revokedOthersOne')
            : t('settings.sessions.revokedOthers', { n: count });
        showToast({ message, icon: 'check_circle' });
      },
    });
  };
  // The first match wins, so only one message shows at a time, and a failed request to end
  // sessions comes before a failed load. The load error is shown here only when there are rows
  // from an earlier load to show beneath it.
  const error =
    (revokeOne.isError && t('settings.sessions.revokeError')) ||
    (revokeOthers.isError && t('settings.sessions.revokeOthersError')) ||
    (sessions.isError && sessions.data && t('settings.sessions.loadError'));

  return (
    <Sheet
      title={t('settings.sessions.title')}
      subtitle={t('settings.sessions.subtitle')}
      onClose={onClose}
    >
      {error && (
        <p role="alert" className="rounded-xl bg-error/10 px-4 py-3 text-sm text-error">
          {error}
        </p>
      )}
      <ListState
        query={sessions}
        empty={<EmptyState icon="devices_off" title={t('settings.sessions.empty')} />}
      >
        {(rows) => (
          <ul className="flex flex-col gap-3">
            {rows.map((session) => (
              <SessionCard
                key={session.id}
                session={session}
                isBusy={isBusy}
                isEnding={revokeOne.isPending && revokeOne.variables === session.id}
                onOpen={() => setShown(session)}
                onEnd={() => end(session.id)}
              />
            ))}
          </ul>
        )}
      </ListState>
      <div data-footer>
        <PrimaryButton
          variant="secondary"
          disabled={isBusy || !sessions.data?.some(({ is_current }) => !is_current)}
          onClick={() => setAsking(true)}
        >
          <Icon name="devices_other" size={20} />
          {t('settings.sessions.revokeOthers')}
        </PrimaryButton>
        <button
          type="button"
          onClick={onClose}
          className="mt-1 min-h-11 w-full rounded-full font-semibold text-on-surface-variant transition-colors hover:bg-surface-container"
        >
          {t('common.close')}
        </button>
      </div>
      {shown && (
        <SessionDetailsModal
          session={shown}
          isBusy={isBusy}
          onClose={() => setShown(undefined)}
          onRevoke={end}
        />
      )}
      <ConfirmationModal
        isOpen={isAsking}
        onClose={() => setAsking(false)}
        onConfirm={endOthers}
        icon="devices_other"
        title={t('settings.sessions.revokeOthersTitle')}
        message={t('settings.sessions.revokeOthersMessage')}
        confirmText={t('settings.sessions.revokeOthersConfirm')}
      />
    </Sheet>
  );
}
