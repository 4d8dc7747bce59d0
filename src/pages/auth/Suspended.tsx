/*
 * Tells the user that the account is suspended and leaves two ways on: the support tickets or
 * signing out.
 */
import { useNavigate } from 'react-router';
import { signOut } from '@/core/auth/signOut';
import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useRunOnce } from '@/ui/useRunOnce';

export default function Suspended() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // Signing out goes through run, so its button can show that it is in progress. Opening support
  // is a plain navigation and doesn't touch that state.
  const { run, isRunning } = useRunOnce();
  return (
    <FullPageNotice icon="block" title={t('suspended.title')} text={t('suspended.desc')}>
      <PrimaryButton icon="support_agent" onClick={() => void navigate('/support/tickets')}>
        {t('suspended.contactSupport')}
      </PrimaryButton>
      <PrimaryButton
        variant="secondary"
        icon="logout"
        loading={isRunning}
        onClick={() => void run(signOut)}
      >
        {t('common.logout')}
      </PrimaryButton>
    </FullPageNotice>
  );
}
