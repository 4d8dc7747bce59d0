import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';

export default function Suspended() {
  const { t } = useTranslation();
  return <FullPageNotice icon="block" title={t('suspended.title')} text={t('suspended.desc')} />;
}
