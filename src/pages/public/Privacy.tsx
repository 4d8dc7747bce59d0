import { useTranslation } from '@/core/texts';
import { LegalPageLayout } from './legal/LegalPageLayout';
import { useLegalText } from './legal/legalTexts';

export default function Privacy() {
  const { t } = useTranslation();
  return (
    <LegalPageLayout
      title={t('appInfo.privacy', 'Política de Privacidad')}
      subtitle={t(
        'legal.privacySubtitle',
        'Tratamiento, almacenamiento cifrado, protección y derechos sobre tus datos personales',
      )}
      icon="verified_user"
      badgeText={t('legal.privacyBadge', 'PRIVACIDAD DE DATOS')}
      content={useLegalText('privacy', 'Fallback to local privacy policy:')}
    />
  );
}
