/*
 * Signs somebody in from a saved account or with a password. `Login` reads the saved accounts and
 * then mounts `LoginPage`, which switches between the account list, the form and the code prompt.
 * `open` and `submit` both hold the session before they touch it, and a success ends in
 * `restartAt(next)`, by way of the code prompt if a code is owed. Opening, removing and submitting
 * share one `run`, whose errors fill the `refusal` that the list and the form show.
 */
import { Suspense, useEffect, useState } from 'react';
import { useLocation, useNavigate, useSearchParams } from 'react-router';
import {
  getSavedAccounts,
  removeSavedAccount,
  restartAt,
  type SavedAccount,
  saveCurrentAccount,
  switchToSavedAccount,
} from '@/core/auth/accounts';
import { passBiometricLock } from '@/core/auth/biometrics';
import { recordSignIn } from '@/core/auth/signInLog';
import { readLocal } from '@/core/device/localValues';
import { useOfflineStore } from '@/core/offline';
import { type TextKey, useTranslation } from '@/core/texts';
import { rememberVerified } from '@/core/totp/verifiedSession';
import { holdSession, releaseSession } from '@/shell/sessionHold';
import { TotpChallenge } from '@/shell/TotpGate';
import { Spinner } from '@/ui/Spinner';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import { AuthLayout, AuthLink } from './AuthLayout';
import { LoginAccounts } from './LoginAccounts';
import { LoginForm } from './LoginForm';
import { type Credentials, explainRefusal, signIn } from './signIn';

type View = 'saved' | 'form' | 'totp';

const startingCredentials = (invited: string | null): Credentials => {
  // An address from the query goes before the remembered one, but the tick depends on the
  // remembered one alone: with `ann` invited and `bob` remembered, the field shows `ann` and the
  // box is ticked. An empty query value counts as no invitation.
  const remembered = readLocal('rememberedEmail') ?? '';
  return { identifier: invited || remembered, password: '', remember: remembered !== '' };
};

export default function Login() {
  const [accounts, setAccounts] = useState<SavedAccount[]>();
  useEffect(() => {
    void getSavedAccounts().then(setAccounts);
    // Runs when the page is left, so a hold set by `submit` or `open` doesn't outlast it,
    // whichever way the attempt ended.
    return releaseSession;
  }, []);
  // The saved accounts are read within a frame; showing a form before that would only flicker.
  return accounts ? <LoginPage saved={accounts} /> : null;
}

export function LoginPage({ saved }: { saved: SavedAccount[] }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  // Whoever sends a visitor here can name the page to return to in the location state; without one
  // it is the dashboard.
  const { next = '/dashboard' }: { next?: string } = useLocation().state ?? {};
  const [accounts, setAccounts] = useState(saved);
  const invited = query.get('email');
  // Without an invitation one saved account is enough to start with the list; with one, that very
  // address must be among them. An empty list gives false, and so the form.
  const isSaved = saved.some(({ email }) => !invited || email === invited);
  const [view, setView] = useState<View>(isSaved ? 'saved' : 'form');
  const [credentials, set] = useDraft(() => startingCredentials(invited));
  const [focus, setFocus] = useState<'identifier' | 'password'>();
  const [refusal, setRefusal] = useState<TextKey>();
  const [openingId, setOpeningId] = useState<string>();
  const { run, isRunning } = useRunOnce((error) => setRefusal(explainRefusal(String(error))));

  // `next` is a view here and hides the path of the same name. Calling this without a text clears
  // the old refusal. `focus` is unset until the first call, which is why the first view appears
  // without the fade.
  const show = (next: View, text?: TextKey) => {
    setFocus(next === 'form' && credentials.identifier ? 'password' : 'identifier');
    setRefusal(text);
    setView(next);
  };

  // For sign-ins that owe no code, or whose code has just been passed. The `gate` step and a
  // switch that leaves `requiresTotp` undefined go to `restartAt` directly, so nothing is
  // remembered as verified for them.
  const enter = () => {
    rememberVerified();
    return restartAt(next);
  };

  const submit = async () => {
    setRefusal(undefined);
    // Set before `signIn`, so that the hold is in place by the time the session changes.
    holdSession();
    const result = await signIn(credentials);
    if (result.step === 'refused') setRefusal(result.text);
    else if (result.step === 'unconfirmed') {
      await navigate('/verify-email', { state: { email: result.email } });
    } else if (result.step === 'code') show('totp');
    else if (result.step === 'gate') await restartAt(next);
    else {
      // Awaited before `enter`, whose restart could cut the request off.
      await recordSignIn('user_login');
      await enter();
    }
  };

  const askPassword = ({ email }: SavedAccount, text?: TextKey) => {
    set({ identifier: email, password: '', remember: true });
    show('form', text);
    // `show` still sees the credentials of this render, where the identifier may be empty, and
    // would then pick that field. The later call wins.
    setFocus('password');
  };

  const open = async (account: SavedAccount) => {
    // A signed-out account needs its password anyway, so it skips the biometric lock and the
    // connection check.
    if (account.signedOut) return askPassword(account);
    if (!(await passBiometricLock())) return undefined;
    // The client would go on trying for half a minute.
    if (!useOfflineStore.getState().online) return setRefusal('auth.login.networkError');
    setRefusal(undefined);
    setOpeningId(account.userId);
    holdSession();
    // Has to come before the switch, after which the current account is a different one.
    await saveCurrentAccount();
    const result = await switchToSavedAccount(account);
    // Undefined restarts without marking the session as verified, false marks it first, and true
    // goes on to the code prompt further down.
    if (result.ok && result.requiresTotp === undefined) return restartAt(next);
    if (result.ok && !result.requiresTotp) return enter();
    // From here on the page stays, with a code owed or a failure, so the cards must become usable
    // again.
    setOpeningId(undefined);
    // Read anew because the attempt may have changed the record: the fresh `signedOut` decides
    // between a plain refusal and the password form.
    const now = await getSavedAccounts();
    setAccounts(now);
    if (result.ok) return show('totp');
    // After a temporary failure the saved tokens still work, so the password isn't needed.
    return now.some(({ userId, signedOut }) => userId === account.userId && !signedOut)
      ? setRefusal(explainRefusal(String(result.error)))
      : askPassword(account, 'auth.login.savedAccountsSwitchError');
  };

  const remove = async ({ userId }: SavedAccount) => {
    await removeSavedAccount(userId);
    const left = accounts.filter((account) => account.userId !== userId);
    setAccounts(left);
    // With no accounts left the form also loses its way back to the list.
    if (left.length === 0) show('form');
  };

  const views = {
    saved: () => (
      <LoginAccounts
        accounts={accounts}
        openingId={openingId}
        refusal={refusal && t(refusal)}
        onOpen={(account) => void run(() => open(account))}
        onRemove={(account) => void run(() => remove(account))}
        onAdd={() => show('form')}
      />
    ),
    form: () => (
      <LoginForm
        credentials={credentials}
        onChange={set}
        onSubmit={() => void run(submit)}
        isBusy={isRunning}
        refusal={refusal && t(refusal)}
        focus={focus}
        onBackToAccounts={accounts.length > 0 ? () => show('saved') : undefined}
      />
    ),
    // The account is saved once the code is passed and before `enter` restarts the app.
    totp: () => (
      <Suspense fallback={<Spinner size="xl" />}>
        <TotpChallenge
          heading="h2"
          keepsWrongCode
          onPassed={() => saveCurrentAccount().then(enter)}
          onBack={() => show('form')}
        />
      </Suspense>
    ),
  };

  return (
    <AuthLayout
      title={t('auth.login.title')}
      back={{ to: '/', label: t('landing.backToHome') }}
      hasThemeSwitch
      below={
        <>
          {t('auth.login.noAccount')} <AuthLink to="/signup">{t('auth.login.signUp')}</AuthLink>
        </>
      }
    >
      <div key={view} className={focus && 'animate-fade-in'}>
        {views[view]()}
      </div>
    </AuthLayout>
  );
}
