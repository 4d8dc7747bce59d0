/*
 * Offers the deletion of all projects behind a dialog that asks for a typed word. The row only
 * opens the dialog; the purge starts from the dialog's onDelete, and the confirm text changes
 * while it runs.
 */
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useSheet } from '@/ui/useSheet';
import { usePurgeAllProjects } from '../data/projects';

export function PurgeSection() {
  const { t } = useTranslation();
  const purge = usePurgeAllProjects();
  const [isAsking, ask, close] = useSheet();
  return (
    <SettingsCard danger icon="warning" title={t('common.dangerZone')}>
      <SettingsRow
        danger
        icon="delete_forever"
        title={t('projectSettings.deleteAllProjects')}
        description={t('projectSettings.purge.description')}
        onPress={() => ask(true)}
      />
      {isAsking && (
        <DeleteDialog
          title={t('projectSettings.purge.title')}
          message={t('projectSettings.purge.message')}
          confirmText={t(
            purge.isPending ? 'projectSettings.purge.running' : 'projectSettings.purge.confirm',
          )}
          requireTypedWord={t('common.confirmWord')}
          onDelete={async () => {
            // The toast must wait for the purge. If the purge fails, the toast is skipped and the
            // rejection reaches DeleteDialog through the returned promise.
            await purge.mutateAsync();
            showToast({ message: t('projectSettings.purge.done'), icon: 'delete_sweep' });
          }}
          onClose={close}
        />
      )}
    </SettingsCard>
  );
}
