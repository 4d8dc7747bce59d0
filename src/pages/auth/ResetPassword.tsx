import { useEffect, useState } from 'react';
import { Navigate, useLocation, useNavigate } from 'react-router';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { db } from '@/core/data/database';
import { showError, toastAfterLoad } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { isSecondFactorNeeded } from '@/core/totp/secondFactor';
import { sessionClaims, useIsVerified } from '@/core/totp/verifiedSession';
import { LoadingPage } from '@/shell/LoadingPage';
import { Icon } from '@/ui/Icon';
import { PasswordInput } from '@/ui/PasswordInput';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import { AuthLayout } from './AuthLayout';
import { AuthMessage } from './AuthMessage';
import { ExpiredLink } from './ExpiredLink';
import {
  isLinkGood,
  isResetDone,
  isSessionLost,
  isStillGood,
  noteResetDone,
  takeLinkSession,
} from './recoveryLink';
import { refusalText } from './refusal';
import { SHORTEST_PASSWORD } from './signUpForm';

const READING_MS = 2500;

/** A link sets one password. The answer may have been lost, and then it is the account's already. */
async function isStored(password: string) {
  const email = (await db.auth.getSession()).data.session?.user.email ?? '';
  const { error } = await db.auth.signInWithPassword({ email, password });
  if (isNetworkError(error)) throw error;
  return !error;
}

async function setPassword(password: string) {
  const { error } = await db.auth.updateUser({ password });
  if (error && !(isSessionLost(error.message) && (await isStored(password)))) throw error;
  noteResetDone();
  // The password is set by now; a missing line in the log doesn't undo it.
  await db.rpc('log_audit_action', { p_action: 'password_reset_completed' });
}

/** True while a link's session is on its way: its arrival renders this page anew, without what was typed. */
function useIsOpening() {
  const [isOpening, setOpening] = useState(() => window.location.hash.includes('access_token'));
  useEffect(() => {
    const settle = () => setOpening(false);
    db.auth.getSession().then(settle, settle);
  }, []);
  return isOpening;
}

export default function ResetPassword() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const place = useLocation();
  const [draft, set] = useDraft({ password: '', confirmPassword: '' });
  const [message, setMessage] = useState('');
  const [isExpired, setExpired] = useState(false);
  const [isDone, setDone] = useState(false);
  const [wasDone, setWasDone] = useState(false);
  const { run, isRunning } = useRunOnce((error) => {
    if (error instanceof Error && isSessionLost(error.message)) setExpired(true);
    else setMessage(t(refusalText(error) ?? 'auth.reset.defaultError'));
  });

  useEffect(() => {
    void isLinkGood(window.location).then(async (isGood) => {
      setExpired(!isGood);
      if (isGood) setWasDone(await isResetDone());
    });
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: Back, pressed before the dashboard has rendered, keeps this page
  useEffect(() => {
    if (!isDone) return;
    const timer = setTimeout(() => navigate('/dashboard', { replace: true }), READING_MS);
    return () => clearTimeout(timer);
  }, [isDone, navigate, place]);

  const submit = async () => {
    const { password, confirmPassword } = draft;
    if (password.length < SHORTEST_PASSWORD) return setMessage(t('auth.reset.passwordInvalid'));
    if (password !== confirmPassword) return setMessage(t('auth.reset.passwordsDoNotMatch'));
    setMessage('');
    if (!isStillGood()) return setExpired(true);
    const isNewSession = await takeLinkSession();
    if (!isNewSession) {
      await setPassword(password);
      return setDone(true);
    }
    // The code comes first, and then this form again.
    if (await isSecondFactorNeeded()) return window.location.reload();
    // Its beginning has rendered this page anew.
    try {
      await setPassword(password);
    } catch (error) {
      return showError(t(refusalText(error) ?? 'auth.reset.defaultError'));
    }
    toastAfterLoad({ message: t('auth.reset.successMsg'), icon: 'check_circle' });
    location.assign('/dashboard');
  };

  const isOpening = useIsOpening();
  // The link's session may owe a code, whose prompt would take this form's place.
  const isUnchecked = !useIsVerified() && getCurrentUserId() !== NOBODY;
  // Somebody else may be signed in here, or have come here by Back.
  const token = new URLSearchParams(window.location.hash.slice(1)).get('access_token');
  const owner = token && sessionClaims(token).email;

  if (wasDone) return <Navigate to="/dashboard" replace />;
  if (isOpening || isUnchecked) return <LoadingPage />;
  return (
    <AuthLayout title={t('auth.reset.title')}>
      <form
        noValidate
        onSubmit={(event) => {
          event.preventDefault();
          void run(submit);
        }}
        className="space-y-5"
      >
        {message && <AuthMessage>{message}</AuthMessage>}
        {owner && <p className="text-sm font-semibold wrap-anywhere">{owner}</p>}
        <PasswordInput
          label={t('auth.reset.passwordLabel')}
          placeholder={t('auth.passwordPlaceholder')}
          autoComplete="new-password"
          value={draft.password}
          onChange={set('password')}
        />
        <PasswordInput
          label={t('auth.reset.confirmPasswordLabel')}
          placeholder={t('auth.passwordPlaceholder')}
          autoComplete="new-password"
          value={draft.confirmPassword}
          onChange={set('confirmPassword')}
        />
        <PrimaryButton
          type="submit"
          icon="lock_reset"
          loading={isRunning || isDone}
          loadingText={t('auth.reset.loadingButton')}
        >
          {t('auth.reset.submitButton')}
        </PrimaryButton>
      </form>
      {isDone && (
        <p
          role="status"
          className="fixed inset-x-4 bottom-[calc(1.5rem+env(safe-area-inset-bottom))] z-40 mx-auto flex w-fit animate-rise-in items-center gap-2 rounded-full bg-success px-5 py-3 font-semibold text-on-success shadow-lg"
        >
          <Icon name="check_circle" />
          {t('auth.reset.successMsg')}
        </p>
      )}
      {isExpired && <ExpiredLink />}
    </AuthLayout>
  );
}
