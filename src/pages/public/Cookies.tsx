import { useTranslation } from '@/core/texts';
import { LegalPageLayout } from './legal/LegalPageLayout';
import { useLegalText } from './legal/legalTexts';

export default function Cookies() {
  const { t } = useTranslation();
  return (
    <LegalPageLayout
      title={t('appInfo.cookies', 'Política de Cookies')}
      subtitle={t(
        'legal.cookiesSubtitle',
        'Uso de tecnologías de seguridad de sesión y almacenamiento de preferencias locales',
      )}
      icon="cookie"
      badgeText={t('legal.cookiesBadge', 'COOKIES & STORAGE')}
      content={useLegalText('cookies', 'Fallback to local cookie policy:')}
    />
  );
}
