/*
 * Puts the text that useLegalText yields for 'cookies' into the layout shared with the terms and
 * the privacy policy, under translated headings.
 */
import { useTranslation } from '@/core/texts';
import { LegalPageLayout } from './legal/LegalPageLayout';
import { useLegalText } from './legal/legalTexts';

export default function Cookies() {
  const { t } = useTranslation();
  return (
    <LegalPageLayout
      title={t('appInfo.cookies')}
      subtitle={t('legal.cookiesSubtitle')}
      icon="cookie"
      badgeText={t('legal.cookiesBadge')}
      content={useLegalText('cookies', 'Fallback to local cookie policy:')}
    />
  );
}
