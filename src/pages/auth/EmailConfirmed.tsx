import { Link, useLocation } from 'react-router';
import { useTranslation } from '@/core/texts';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { isRefusedLink } from '@/shell/incomingLinks';

type Outcome = Pick<Parameters<typeof FullPageNotice>[0], 'icon' | 'tone' | 'title' | 'text'>;

function useOutcome(): Outcome {
  const { t } = useTranslation();
  const place = useLocation();
  if (place.hash.includes('error_code=email_exists')) {
    return {
      icon: 'error',
      title: t('auth.confirmed.notChanged'),
      text: t('auth.signup.emailRegistered'),
    };
  }
  if (isRefusedLink(place)) {
    return {
      icon: 'timer_off',
      tone: 'primary',
      title: t('auth.reset.expiredTitle'),
      text: t('auth.confirmed.usedLink'),
    };
  }
  // The service sends one only after the first of the two links that change an address.
  if (place.hash.includes('message=')) {
    return {
      icon: 'mark_email_unread',
      tone: 'primary',
      title: t('auth.confirmed.otherOwedTitle'),
      text: t('auth.confirmed.otherOwed'),
    };
  }
  return {
    icon: 'verified',
    tone: 'success',
    title: t('auth.confirmed.title'),
    text: t('auth.confirmed.description'),
  };
}

export default function EmailConfirmed() {
  const { t } = useTranslation();
  return (
    <FullPageNotice {...useOutcome()}>
      <Link to="/login" className="control-button control-button-primary">
        {t('auth.confirmed.continue')}
      </Link>
    </FullPageNotice>
  );
}
