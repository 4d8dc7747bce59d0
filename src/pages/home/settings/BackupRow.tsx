/*
 * A press on this settings row exports a backup and reports the outcome in a toast. The export
 * returns two lists, the groups that are missing and the writes that are unsent. When both are
 * empty the success message appears; otherwise each list with entries adds its own sentence to one
 * warning.
 */
import { showError, showToast } from '@/core/notices/toast';
import { nameOfWrite } from '@/core/offline/names';
import { loadTexts, storedLanguage, translate, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { SettingsRow } from '@/ui/SettingsCard';
import { useRunOnce } from '@/ui/useRunOnce';
import { type BackupGroup, exportFullBackup } from './fullBackup';

export function BackupRow() {
  const { t } = useTranslation();
  const { run, isRunning } = useRunOnce(() => showError(t('settings.backup.error')));
  const nameOf = (group: BackupGroup) =>
    t(group === 'profile' ? 'settings.backup.profile' : `common.bars.short.${group}`);

  const download = async () => {
    const { missing, unsent } = await exportFullBackup();
    if (missing.length + unsent.length === 0) {
      return showToast({ message: t('settings.backup.done'), icon: 'cloud_download' });
    }
    const gaps = [];
    if (missing.length > 0) {
      gaps.push(t('settings.backup.partial', { groups: missing.map(nameOf).join(', ') }));
    }
    if (unsent.length > 0) {
      // The names below come from the imported translate, not from this component's t, so the
      // 'modules' texts are awaited before any name is looked up.
      await loadTexts(storedLanguage(), 'modules');
      // The set drops repeated names: three unsent writes with two different names are listed as
      // two.
      const writes = new Set(unsent.map((write) => nameOfWrite(write, translate)));
      gaps.push(t('settings.backup.unsent', { writes: [...writes].join(', ') }));
    }
    showToast({ message: gaps.join('. '), icon: 'warning', type: 'warning', duration: 10_000 });
  };

  return (
    <SettingsRow
      icon="cloud_download"
      title={t('settings.backup.title')}
      description={t(isRunning ? 'settings.backup.running' : 'settings.backup.description')}
      disabled={isRunning}
      onPress={() => void run(download)}
    >
      <Icon name="download" size={22} className="text-on-surface-variant" />
    </SettingsRow>
  );
}
