import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { SettingsRow } from '@/ui/SettingsCard';
import { useSheet } from '@/ui/useSheet';
import { usePurgeAllProjects } from '../data/projects';
import { Section } from './Section';

export function PurgeSection() {
  const { t, language } = useTranslation();
  const purge = usePurgeAllProjects();
  const [isAsking, ask, close] = useSheet();
  return (
    <Section danger icon="warning" title={t('common.dangerZone')}>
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
          requireTypedWord={language === 'es' ? 'confirmar' : 'confirm'}
          onDelete={async () => {
            await purge.mutateAsync();
            showToast({ message: t('projectSettings.purge.done'), icon: 'delete_sweep' });
          }}
          onClose={close}
        />
      )}
    </Section>
  );
}
