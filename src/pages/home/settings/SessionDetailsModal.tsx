/*
 * Shows a single session in full: browser and system in the heading, its place, and a table of
 * technical facts. For another device the footer offers to end the session; for the current one it
 * only says that it is in use. The request itself is left to the parent, which receives the id
 * through onRevoke.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet } from '@/ui/Sheet';
import { SessionPlace } from './SessionPlace';
import type { DeviceSession } from './sessions';
import { longDate } from './sessionTimes';
import { describeInFull, deviceIconFor } from './userAgent';

interface SessionDetailsModalProps {
  session: DeviceSession;
  /**
   * True while the parent has a request to end sessions in progress; the button is disabled
   * meanwhile.
   */
  isBusy: boolean;
  onClose: () => void;
  onRevoke: (id: string) => void;
}

export function SessionDetailsModal({
  session,
  isBusy,
  onClose,
  onRevoke,
}: SessionDetailsModalProps) {
  const { t } = useTranslation();
  // When created_at is empty, updated_at stands in for it, and the last activity and sign-in facts
  // show the same date.
  const { id, is_current, updated_at, created_at, ip_address, user_agent } = session;
  const { browser, system } = describeInFull(user_agent, t);
  // Each name serves twice, as the React key and as the last part of the text key for the label:
  // 'ip' is labelled by 'settings.sessions.ip'. A new fact therefore needs a text under its name.
  // The as const keeps the names literal, so the built keys are not typed as plain strings.
  const facts = [
    { name: 'ip', icon: 'lan', value: ip_address || t('settings.sessions.unknown') },
    {
      name: 'state',
      icon: 'shield',
      value: t(is_current ? 'settings.sessions.active' : 'settings.sessions.signedInState'),
    },
    { name: 'lastActive', icon: 'schedule', value: longDate(updated_at, t) },
    { name: 'signedIn', icon: 'login', value: longDate(created_at || updated_at, t) },
    { name: 'id', icon: 'key', value: id },
  ] as const;

  return (
    <Sheet
      title={
        <span className="flex items-center gap-2">
          <Icon
            name={deviceIconFor(user_agent)}
            className={is_current ? 'text-primary' : 'text-on-surface-variant'}
          />
          {browser}
        </span>
      }
      subtitle={system}
      onClose={onClose}
    >
      <SessionPlace session={session} />
      <h3 className="-mb-2.5 text-sm font-semibold text-on-surface-variant">
        {t('settings.sessions.technical')}
      </h3>
      <dl className="divide-y divide-outline-variant/60 rounded-2xl bg-surface-container px-4 text-sm">
        {facts.map(({ name, icon, value }) => (
          <div key={name} className="flex flex-wrap justify-between gap-x-4 gap-y-1 py-3">
            <dt className="flex items-center gap-2 text-on-surface-variant">
              <Icon name={icon} size={18} />
              {t(`settings.sessions.${name}`)}
            </dt>
            <dd className="font-medium wrap-anywhere">{value}</dd>
          </div>
        ))}
      </dl>
      <div data-footer>
        {is_current ? (
          <p className="flex min-h-12 items-center justify-center gap-2 text-sm font-medium text-primary">
            <Icon name="verified_user" size={20} />
            {t('settings.sessions.inUse')}
          </p>
        ) : (
          <PrimaryButton
            className="bg-error! text-on-error!"
            disabled={isBusy}
            onClick={() => {
              // The sheet closes without waiting for the answer; success or failure is then
              // reported by the parent's list.
              onRevoke(id);
              onClose();
            }}
          >
            <Icon name="logout" size={20} />
            {t('settings.sessions.revokeThis')}
          </PrimaryButton>
        )}
      </div>
    </Sheet>
  );
}
