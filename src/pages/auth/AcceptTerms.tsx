import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';

export default function AcceptTerms(_props: { onAccept: () => void }) {
  const { t } = useTranslation();
  return (
    <FullPageNotice
      icon="gavel"
      title={t('legal.updateTitle', 'Términos y Condiciones Actualizados')}
      text={t('legal.mandatoryUpdate', 'ACTUALIZACIÓN LEGAL REQUERIDA')}
    />
  );
}
