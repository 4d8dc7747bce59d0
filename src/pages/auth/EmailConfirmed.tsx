import { Link, useLocation } from 'react-router';
import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { isRefusedLink } from '@/shell/incomingLinks';

export default function EmailConfirmed() {
  const { t } = useTranslation();
  const isRefused = isRefusedLink(useLocation());
  return (
    <FullPageNotice
      icon={isRefused ? 'timer_off' : 'verified'}
      tone={isRefused ? 'primary' : 'success'}
      title={t(isRefused ? 'auth.reset.expiredTitle' : 'auth.confirmed.title')}
      text={t(isRefused ? 'auth.confirmed.usedLink' : 'auth.confirmed.description')}
    >
      <Link to="/login" className="control-button control-button-primary">
        {t('auth.confirmed.continue')}
      </Link>
    </FullPageNotice>
  );
}
