/*
 * Shows a full-page notice for a missing connection or a failing service, with a button that tries
 * again.
 */
import { useState } from 'react';
import { probeHealth } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { FullPageNotice } from './FullPageNotice';

interface ConnectionScreenProps {
  /** Whether the connection is missing. Otherwise the service itself answered with an error. */
  offline: boolean;
  onRetry: () => void;
}

export function ConnectionScreen({ offline, onRetry }: ConnectionScreenProps) {
  const { t } = useTranslation();
  const [asking, setAsking] = useState(false);

  const retry = async () => {
    setAsking(true);
    // The result of the probe isn't used here: `onRetry` follows whether or not the connection is
    // back. When the service itself failed there is nothing to probe, and `onRetry` is called
    // straight away.
    if (offline) await probeHealth();
    setAsking(false);
    onRetry();
  };

  return (
    <FullPageNotice
      icon="wifi_off"
      title={t(offline ? 'common.offlineNoDataTitle' : 'common.connectionErrorTitle')}
      text={t(offline ? 'common.offlineNoDataDesc' : 'common.connectionErrorDesc')}
    >
      <PrimaryButton icon="refresh" loading={asking} onClick={retry}>
        {t('common.retry')}
      </PrimaryButton>
    </FullPageNotice>
  );
}
