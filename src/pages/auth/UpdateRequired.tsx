import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';

interface UpdateRequiredProps {
  currentVersion: string;
  requiredVersion: string;
  downloadUrl: string;
}

export default function UpdateRequired({ currentVersion, requiredVersion }: UpdateRequiredProps) {
  const { t } = useTranslation();
  return (
    <FullPageNotice
      icon="system_update"
      title={t('appInfo.updateRequired.title', 'Actualización Requerida')}
      text={`${currentVersion} → ${requiredVersion}`}
    />
  );
}
