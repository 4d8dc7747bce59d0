/*
 * Names the account that is signed in and offers to continue, which is left to `onConfirm`, or to
 * cancel. It doesn't touch the session itself.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { sessionClaims } from '@/core/totp/verifiedSession';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { PrimaryButton } from '@/ui/PrimaryButton';

/** Asks whoever is signed in before a link opens its own account in their place. */
export function ReplaceAccount({ onConfirm }: { onConfirm: () => void }) {
  const { t } = useTranslation();
  // Cancelling replaces this entry in the history, so Back doesn't lead to the question again.
  const navigate = useNavigate();
  return (
    <FullPageNotice
      icon="switch_account"
      tone="primary"
      title={t('auth.reset.otherAccountTitle')}
      text={t('auth.reset.otherAccount', { email: sessionClaims().email ?? '' })}
    >
      <PrimaryButton onClick={onConfirm}>{t('common.continue')}</PrimaryButton>
      <PrimaryButton variant="secondary" onClick={() => navigate('/dashboard', { replace: true })}>
        {t('common.cancel')}
      </PrimaryButton>
    </FullPageNotice>
  );
}
