/*
 * Holds the state of the sign-up form and decides what happens when it is sent, while SignUpView
 * draws it. Edits go into the draft, whose username is looked up on every render; submit checks
 * the draft, creates the account and either shows a fault or moves on to the page that asks for
 * mail confirmation. The fault is kept as a text key, so it is translated when shown.
 */
import { useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { useUsernameAvailability } from '@/core/auth/usernames';
import { refresh } from '@/core/data';
import { isWebBrowser } from '@/core/platform';
import { useSystemSettings } from '@/core/system/settings';
import { type TextKey, useTranslation } from '@/core/texts';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import { AuthLayout, AuthLink } from './AuthLayout';
import { SignUpView } from './SignUpView';
import { createAccount, findFault, isReady, type SignUpDraft } from './signUpForm';

const blank: SignUpDraft = {
  name: '',
  username: '',
  email: '',
  password: '',
  confirmPassword: '',
  gender: 'prefer_not_to_say',
  acceptedTerms: false,
  acceptedPrivacy: false,
};

export default function SignUp() {
  const { t, language } = useTranslation();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  // An email in the address's query fills its field in advance; without one the field starts
  // empty.
  const [draft, set] = useDraft({ ...blank, email: query.get('email') ?? '' });
  const [fault, setFault] = useState<TextKey>();
  const { run, isRunning } = useRunOnce(() => setFault('auth.signup.defaultError'));
  // The setting is a string, and while it is still loading the comparison is false, so
  // registration counts as open.
  const isClosed = useSystemSettings().data?.registration_enabled === 'false';
  const availability = useUsernameAvailability(draft.username);
  // Undefined means no answer yet. Below, just an explicit false blocks sending, so a slow lookup
  // doesn't hold up the form.
  const isUsernameAvailable = availability.data?.available;

  const submit = async () => {
    const found = isClosed ? 'auth.signup.closed' : findFault(draft, isUsernameAvailable === false);
    setFault(found);
    if (found) return;

    const result = await createAccount(draft, language);
    if (result.fault) {
      setFault(result.fault);
      // Somebody may have taken the name since it was looked up.
      refresh(['username_availability']);
    } else if (result.needsConfirmation) {
      // VerifyEmail reads the address from this navigation state, which keeps it out of the URL.
      await navigate('/verify-email', { state: { email: draft.email } });
    }
  };

  return (
    <AuthLayout
      title={t('auth.signup.title')}
      back={
        isWebBrowser()
          ? { to: '/', label: t('landing.backToHome') }
          : { to: '/login', label: t('auth.signup.loginLink') }
      }
      below={
        <>
          {t('auth.signup.haveAccount')}{' '}
          <AuthLink to="/login">{t('auth.signup.loginLink')}</AuthLink>
        </>
      }
    >
      <SignUpView
        draft={draft}
        set={set}
        message={fault ? t(fault) : isClosed ? t('auth.signup.closed') : ''}
        onEdit={() => setFault(undefined)}
        isCheckingUsername={availability.isLoading}
        isUsernameAvailable={isUsernameAvailable}
        canSubmit={isReady(draft) && isUsernameAvailable !== false}
        isSending={isRunning}
        onSubmit={() => void run(submit)}
      />
    </AuthLayout>
  );
}
