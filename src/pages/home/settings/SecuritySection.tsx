import { lazy, Suspense } from 'react';
import { useTranslation } from '@/core/texts';
import { useTotp } from '@/core/totp/useTotp';
import { useLazyDialog } from '@/ui/chrome/lazyDialogs';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { BiometricRow } from '../BiometricRow';
import { BackupRow } from './BackupRow';
import { DeleteAccountRow } from './DeleteAccountRow';

const loadTwoFactor = () => import('./TwoFactorModal');
const TwoFactorModal = lazy(loadTwoFactor);
const loadSessions = () => import('./SessionsModal');
const SessionsModal = lazy(loadSessions);

export function SecuritySection() {
  const { t } = useTranslation();
  const sessions = useLazyDialog(loadSessions);
  return (
    <SettingsCard title={t('settings.security')}>
      <BiometricRow title={t('settings.biometric')} description={t('settings.biometricDesc')} />
      <TwoFactorRow />
      <SettingsRow
        icon="devices"
        title={t('settings.sessions.title')}
        description={`${t('settings.sessions.current')} · ${t('settings.logoutAll')}`}
        onPress={sessions.open}
      />
      <Suspense>{sessions.isMounted && <SessionsModal {...sessions.dialog} />}</Suspense>
      <BackupRow />
      <DeleteAccountRow />
    </SettingsCard>
  );
}

function TwoFactorRow() {
  const { t } = useTranslation();
  const { enabled, loading } = useTotp();
  const { isMounted, open, dialog } = useLazyDialog(loadTwoFactor);
  const state = enabled ? (
    <span className="text-success">{t('settings.twoFactor.on')}</span>
  ) : (
    t('settings.twoFactor.off')
  );
  return (
    <>
      <SettingsRow
        icon="verified_user"
        title={t('settings.twoFactor.title')}
        description={loading ? t('common.loading') : enabled !== undefined && state}
        onPress={open}
      />
      <Suspense>{isMounted && <TwoFactorModal {...dialog} />}</Suspense>
    </>
  );
}
