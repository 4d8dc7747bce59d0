import { useEffect, useState } from 'react';
import { Link, useLocation } from 'react-router';
import { db } from '@/core/data/database';
import { useTranslation } from '@/core/texts';
import { within } from '@/core/within';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { isRefusedLink } from '@/shell/incomingLinks';
import { LoadingPage } from '@/shell/LoadingPage';

/** The address was confirmed before the link led here, so a bad connection doesn't hold that back. */
const PATIENCE_MS = 3000;

type Outcome = Pick<Parameters<typeof FullPageNotice>[0], 'icon' | 'tone' | 'title' | 'text'>;

function useOutcome(): Outcome {
  const { t } = useTranslation();
  // Renders again with each change; the router may have missed one that came while it was starting.
  useLocation();
  const place = window.location;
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

/** False until the sign-in client has marked a link whose session is over, or found none. */
function useIsLinkKnown() {
  const [isKnown, setKnown] = useState(false);
  useEffect(() => {
    void within(PATIENCE_MS, db.auth.getSession()).then(() => setKnown(true));
  }, []);
  return isKnown;
}

export default function EmailConfirmed() {
  const { t } = useTranslation();
  const outcome = useOutcome();
  if (!useIsLinkKnown()) return <LoadingPage />;
  return (
    <FullPageNotice {...outcome}>
      <Link to="/login" className="control-button control-button-primary">
        {t('auth.confirmed.continue')}
      </Link>
    </FullPageNotice>
  );
}
