import { useEffect, useState } from 'react';
import { Link, useLocation } from 'react-router';
import { getCurrentUserId } from '@/core/auth/session';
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

/** Leads to the sign-in page, past whoever is signed in here when the link may be somebody else's. */
function nextPage() {
  const token = new URLSearchParams(location.hash.slice(1)).get('access_token');
  const { sub, email = '' } = token ? sessionClaims(token) : {};
  const isOther = token ? sub !== getCurrentUserId() : isRefusedLink(location);
  return {
    to: isOther ? `/login?email=${encodeURIComponent(email)}` : '/login',
    // Otherwise Back would lead to the token.
    replace: token !== null,
  };
}

export default function EmailConfirmed() {
  const { t } = useTranslation();
  const outcome = useOutcome();
  const next = nextPage();
  const { isKnown, isLate } = useLink();
  if (!isKnown && !isLate) return <LoadingPage />;
  return (
    <FullPageNotice {...outcome}>
      <Link {...next} {...paused(!isKnown)} className="control-button control-button-primary gap-2">
        {!isKnown && <Spinner size="sm" color="border-current border-t-transparent" />}
        {t('auth.confirmed.continue')}
      </Link>
    </FullPageNotice>
  );
}
