import { useEffect, useState } from 'react';
import { Link, useLocation } from 'react-router';
import { db } from '@/core/data/database';
import { useTranslation } from '@/core/texts';
import { sessionClaims } from '@/core/totp/verifiedSession';
import { FullPageNotice } from '@/shell/FullPageNotice';
import { isRefusedLink } from '@/shell/incomingLinks';
import { LoadingPage } from '@/shell/LoadingPage';
import { paused } from '@/ui/paused';
import { Spinner } from '@/ui/Spinner';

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

/** Whether the sign-in client has opened the link's session or given it up, and whether that takes long. */
function useLink() {
  const [isKnown, setKnown] = useState(false);
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const settle = () => setKnown(true);
    db.auth.getSession().then(settle, settle);
    const timer = setTimeout(setLate, PATIENCE_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return { isKnown, isLate };
}

/** The sign-in client leaves the owner's address of a link that it couldn't open: others may be signed in here. */
function nextPage() {
  const owner = new URLSearchParams(location.hash.slice(1)).get('email');
  return owner === null ? '/login' : `/login?email=${encodeURIComponent(owner)}`;
}

export default function EmailConfirmed() {
  const { t } = useTranslation();
  const outcome = useOutcome();
  const { isKnown, isLate } = useLink();
  if (!isKnown && !isLate) return <LoadingPage />;
  // What follows may be another account than the reader's own.
  const openAccount = sessionClaims().email;
  return (
    <FullPageNotice {...outcome}>
      {openAccount && (
        <p className="text-sm wrap-anywhere">
          {t('auth.confirmed.openAccount', { email: openAccount })}
        </p>
      )}
      <Link
        to={nextPage()}
        {...paused(!isKnown)}
        className="control-button control-button-primary gap-2"
      >
        {!isKnown && <Spinner size="sm" color="border-current border-t-transparent" />}
        {t('auth.confirmed.continue')}
      </Link>
    </FullPageNotice>
  );
}
