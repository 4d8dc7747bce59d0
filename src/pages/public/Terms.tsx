/*
 * Puts the text that useLegalText yields for 'terms' into the layout shared with the privacy and
 * cookie policies, under translated headings.
 */
import { useTranslation } from '@/core/texts';
import { LegalPageLayout } from './legal/LegalPageLayout';
import { useLegalText } from './legal/legalTexts';

export default function Terms() {
  const { t } = useTranslation();
  return (
    <LegalPageLayout
      title={t('appInfo.terms')}
      subtitle={t('legal.termsSubtitle')}
      icon="gavel"
      badgeText={t('legal.termsBadge')}
      content={useLegalText('terms', 'Fallback to local terms:')}
    />
  );
}
