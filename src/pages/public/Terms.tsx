import { useTranslation } from '@/core/texts';
import { LegalPageLayout } from './legal/LegalPageLayout';
import { useLegalText } from './legal/legalTexts';

export default function Terms() {
  const { t } = useTranslation();
  return (
    <LegalPageLayout
      title={t('appInfo.terms', 'Términos y Condiciones')}
      subtitle={t(
        'legal.termsSubtitle',
        'Reglas vinculantes, derechos, deberes y condiciones operativas para el uso de Corvelle',
      )}
      icon="gavel"
      badgeText={t('legal.termsBadge', 'TÉRMINOS DE SERVICIO')}
      content={useLegalText('terms', 'Fallback to local terms:')}
    />
  );
}
