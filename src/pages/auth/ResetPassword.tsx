/*
 * Lets the holder of a reset link choose a new password. `ResetPassword` asks for consent where
 * needed and then mounts `PasswordForm`, whose `useLinkSession` waits until the token has left the
 * address. Only then is the link judged: a bad one brings up `ExpiredLink`, one already used leads
 * to the dashboard. A submit passes the local checks, stores the password through `setPassword`,
 * and shows a notice before moving on.
 */
import { useEffect, useState } from 'react';
import { Navigate, useLocation, useNavigate } from 'react-router';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { db } from '@/core/data/database';
import { isNetworkError } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { useIsVerified } from '@/core/totp/verifiedSession';
import { ConnectionScreen } from '@/shell/ConnectionScreen';
import { LoadingPage } from '@/shell/LoadingPage';
import { Icon } from '@/ui/Icon';
import { PasswordInput } from '@/ui/PasswordInput';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import { AuthLayout } from './AuthLayout';
import { AuthMessage } from './AuthMessage';
import { ExpiredLink } from './ExpiredLink';
import { ReplaceAccount } from './ReplaceAccount';
import {
  isLinkGood,
  isResetDone,
  isSessionLost,
  isStillGood,
  needsConsent,
  noteResetDone,
  takeLinkSession,
} from './recoveryLink';
import { refusalText } from './refusal';
import { LONGEST_PASSWORD, SHORTEST_PASSWORD } from './signUpForm';

/**
 * How long the success notice stands before the dashboard opens.
 */
const READING_MS = 2500;
const ASK_AGAIN_MS = 2000;
/** A few lost requests are repeated in silence. */
const SILENT_TRIES = 3;

/** A link sets one password. The answer may have been lost, and then it is the account's already. */
async function isStored(password: string) {
  const email = (await db.auth.getSession()).data.session?.user.email ?? '';
  // Signing in is the test: if the new password is accepted, the account has it.
  const { error } = await db.auth.signInWithPassword({ email, password });
  // A failed connection says nothing about the password, so it must not count as a no.
  if (isNetworkError(error)) throw error;
  return !error;
}

async function setPassword(password: string) {
  const { error } = await db.auth.updateUser({ password });
  // Only a lost session raises the question whether the password was stored after all. With other
  // errors `isStored` isn't called, and the error goes to the form.
  if (error && !(isSessionLost(error.message) && (await isStored(password)))) throw error;
  noteResetDone();
  // The password is set by now; a missing line in the log doesn't undo it.
  await db.rpc('log_audit_action', { p_action: 'password_reset_completed' });
}

/**
 * As long as the token is in the hash, the link's session hasn't been taken over.
 */
const isUnopened = () => window.location.hash.includes('access_token');

/**
 * The form waits for the link's session, whose arrival renders the page anew, without what was typed, and may
 * ask for a code.
 */
function useLinkSession() {
  const [isOpening, setOpening] = useState(isUnopened);
  const [tries, setTries] = useState(0);
  useEffect(() => {
    if (!isOpening) return;
    let next: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    // Serves success and failure alike, because the address tells whether the link was opened, not
    // the promise. `setTimeout` passes its third argument on to `setTries`, and the new count runs
    // the effect again.
    const settle = () => {
      if (!isUnopened()) setOpening(false);
      else if (!isOver) next = setTimeout(setTries, ASK_AGAIN_MS, tries + 1);
    };
    takeLinkSession().then(settle, settle);
    return () => {
      // The promise may settle after the cleanup; without this flag it would start a timer that
      // nobody clears.
      isOver = true;
      clearTimeout(next);
    };
  }, [isOpening, tries]);
  // With three silent tries, the attempts at counts 0, 1 and 2 fail, each followed by a pause of
  // two seconds, and the count of 3 brings up the connection screen while asking goes on. `retry`
  // sets 1, which hides the screen and asks again at once.
  return { isOpening, hasFailed: tries >= SILENT_TRIES, retry: () => setTries(1) };
}

export default function ResetPassword() {
  // Consent lives only as long as this page is mounted.
  const [mayReplace, setMayReplace] = useState(false);
  // Renders again when the sign-in client changes the address.
  useLocation();
  return needsConsent() && !mayReplace ? (
    <ReplaceAccount onConfirm={() => setMayReplace(true)} />
  ) : (
    <PasswordForm />
  );
}

function PasswordForm() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const place = useLocation();
  const [draft, set] = useDraft({ password: '', confirmPassword: '' });
  const [message, setMessage] = useState('');
  const [isExpired, setExpired] = useState(false);
  const [isDone, setDone] = useState(false);
  const [wasDone, setWasDone] = useState(false);
  const { isOpening, hasFailed, retry } = useLinkSession();
  // A lost session can't be mended in the form, so it opens the dialog; other errors become a
  // message above the fields.
  const { run, isRunning } = useRunOnce((error) => {
    if (error instanceof Error && isSessionLost(error.message)) setExpired(true);
    else setMessage(t(refusalText(error) ?? 'auth.reset.defaultError'));
  });

  useEffect(() => {
    // The link can't be judged before its session has arrived. The effect runs again when
    // `isOpening` turns false.
    if (isOpening) return;
    void isLinkGood(window.location).then(async (isGood) => {
      setExpired(!isGood);
      // Whether the reset was already done is asked only of a good link.
      if (isGood) setWasDone(await isResetDone());
    });
  }, [isOpening]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: Back, pressed before the dashboard has rendered, keeps this page
  useEffect(() => {
    if (!isDone) return;
    const timer = setTimeout(() => navigate('/dashboard', { replace: true }), READING_MS);
    // Leaving the page, or a change of `place`, drops the old timer; in the second case the full
    // time starts over.
    return () => clearTimeout(timer);
  }, [isDone, navigate, place]);

  const submit = async () => {
    const { password, confirmPassword } = draft;
    // The first rule that fails gives the message, and what was typed stays.
    if (password.length < SHORTEST_PASSWORD) return setMessage(t('auth.reset.passwordInvalid'));
    if (password.length > LONGEST_PASSWORD) return setMessage(t('auth.refusals.longPassword'));
    if (password !== confirmPassword) return setMessage(t('auth.reset.passwordsDoNotMatch'));
    setMessage('');
    // Asked again at the press, since the form may have been open for a long time.
    if (!isStillGood()) return setExpired(true);
    await setPassword(password);
    // The button goes on showing its loading state through `isDone` until the page changes.
    setDone(true);
  };

  // The link's session may owe a code, whose prompt would take this form's place.
  const isUnchecked = !useIsVerified() && getCurrentUserId() !== NOBODY;
  // The early returns stand below the hooks, which React needs in the same order at each render.
  if (wasDone) return <Navigate to="/dashboard" replace />;
  // Must come before the next line, where `isOpening` alone would keep the loading page up and
  // hide the way to retry.
  if (isOpening && hasFailed) return <ConnectionScreen offline={false} onRetry={retry} />;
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
