/*
 * Gathers the settings that guard the account: biometrics, two-factor sign-in, open sessions,
 * backup and deletion. The dialogs for sessions and two-factor sign-in are loaded through dynamic
 * imports, so their code is not part of this one. The sessions sheet is mounted only while its
 * flag is set.
 */
import { useTranslation } from '@/core/texts';
import { useTotp } from '@/core/totp/useTotp';
import { lazySheet } from '@/ui/lazySheet';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useLazyDialog } from '@/ui/useLazyDialog';
import { useSheet } from '@/ui/useSheet';
import { BiometricRow } from '../BiometricRow';
import { BackupRow } from './BackupRow';
import { DeleteAccountRow } from './DeleteAccountRow';

/**
 * The lazy loader receives the component itself, so the named export is picked out of the module
 * here.
 */
const SessionsModal = lazySheet(async () => (await import('./SessionsModal')).SessionsModal);

export function SecuritySection() {
  const { t } = useTranslation();
  const [showsSessions, openSessions, closeSessions] = useSheet();
  return (
    <SettingsCard title={t('settings.security')}>
      <BiometricRow title={t('settings.biometric')} description={t('settings.biometricDesc')} />
      <TwoFactorRow />
      <SettingsRow
        icon="devices"
        title={t('settings.sessions.title')}
        description={`${t('settings.sessions.current')} · ${t('settings.logoutAll')}`}
        onPress={() => openSessions(true)}
      />
      {showsSessions && <SessionsModal onClose={closeSessions} />}
      <BackupRow />
      <DeleteAccountRow />
    </SettingsCard>
  );
}

function TwoFactorRow() {
  const { t } = useTranslation();
  // An undefined enabled means the state is not known. The row then shows the loading text or,
  // once loading has ended, no description instead of claiming that it is off.
  const { enabled, loading } = useTotp();
  const { open, dialog } = useLazyDialog(async () => (await import('./TwoFactorModal')).default);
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
      {dialog}
    </>
  );
}
