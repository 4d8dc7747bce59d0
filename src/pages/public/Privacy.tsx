/*
 * Puts the text that useLegalText yields for 'privacy' into the layout shared with the terms and
 * the cookie policy, under translated headings.
 */
import { useTranslation } from '@/core/texts';
import { LegalPageLayout } from './legal/LegalPageLayout';
import { useLegalText } from './legal/legalTexts';

export default function Privacy() {
  const { t } = useTranslation();
  return (
    <LegalPageLayout
      title={t('appInfo.privacy')}
      subtitle={t('legal.privacySubtitle')}
      icon="verified_user"
      badgeText={t('legal.privacyBadge')}
      content={useLegalText('privacy', 'Fallback to local privacy policy:')}
    />
  );
}
