/*
 * Lists the saved accounts as cards, with one more card for signing in otherwise and, in the
 * native app, a switch for the biometric lock. The parent owns the accounts: presses go up through
 * the callbacks, and `openingId` comes down to disable the cards and mark the one being opened.
 * Only the lock switch keeps state of its own.
 */
import { useState } from 'react';
import type { SavedAccount } from '@/core/auth/accounts';
import { isBiometricLockOn, toggleBiometricLock } from '@/core/auth/biometrics';
import { isNativeApp } from '@/core/platform';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { Spinner } from '@/ui/Spinner';
import { Toggle } from '@/ui/Toggle';
import { UserAvatar } from '@/ui/UserAvatar';
import { AuthMessage } from './AuthMessage';

interface LoginAccountsProps {
  accounts: SavedAccount[];
  /** The account that is being opened. */
  openingId?: string;
  /**
   * Already translated, so it is shown as it stands.
   */
  refusal?: string;
  onOpen: (account: SavedAccount) => void;
  /**
   * The card stays until the parent passes an `accounts` without it.
   */
  onRemove: (account: SavedAccount) => void;
  onAdd: () => void;
}

/** The accounts of this device, each a tap away. */
export function LoginAccounts({ accounts, refusal, onAdd, ...rest }: LoginAccountsProps) {
  // `rest` holds `openingId`, `onOpen` and `onRemove`, just what a card takes besides its account,
  // so it is spread onto each one.
  const { t } = useTranslation();
  return (
    <section>
      <div className="mb-5 flex items-center gap-3">
        <span className="flex size-11 shrink-0 items-center justify-center rounded-full bg-primary/10 text-primary">
          <Icon name="manage_accounts" />
        </span>
        <div>
          <h2 className="font-semibold">{t('auth.login.savedAccountsTitle')}</h2>
          <p className="text-sm text-on-surface-variant">{t('auth.login.savedAccountsHint')}</p>
        </div>
      </div>
      {refusal && <AuthMessage>{refusal}</AuthMessage>}
      <ul className="mt-4 grid grid-pairs gap-3">
        {accounts.map((account) => (
          <AccountCard key={account.userId} account={account} {...rest} />
        ))}
        <li>
          <button
            type="button"
            onClick={onAdd}
            disabled={rest.openingId !== undefined}
            className="flex size-full min-h-44 flex-col items-center justify-center gap-1 rounded-2xl border border-dashed border-outline p-3 text-center transition-colors hover:bg-surface-container"
          >
            <span className="mb-2 flex size-14 items-center justify-center rounded-full bg-primary/10 text-primary">
              <Icon name="add" size={28} />
            </span>
            <span className="font-semibold">{t('auth.login.addAccount')}</span>
            <span className="text-sm text-on-surface-variant">
              {t('auth.login.useOtherAccount')}
            </span>
          </button>
        </li>
      </ul>
      {isNativeApp() && <BiometricSwitch />}
    </section>
  );
}

/**
 * Picked from the list's props, so that `rest` keeps fitting when a callback changes its
 * signature.
 */
type AccountCardProps = Pick<LoginAccountsProps, 'openingId' | 'onOpen' | 'onRemove'> & {
  account: SavedAccount;
};

/**
 * Opening and removing are sibling buttons, since HTML allows no button within another. The small
 * one lies over the corner of the large one, and a press on it doesn't reach `onOpen`. Its
 * `ignoreSecondPress` sits in the capture phase and so runs ahead of `onRemove`. While one account
 * is opening, both buttons are disabled on each card, but the spinner covers only the card whose
 * `userId` equals `openingId`.
 */
function AccountCard({ account, openingId, onOpen, onRemove }: AccountCardProps) {
  const { t } = useTranslation();
  // `signedOut` changes only the look here, a grey picture and a label. The card can still be
  // pressed, and the parent then asks for the password.
  const { userId, fullName, email, avatarUrl, signedOut } = account;
  // An empty name falls back to the email as well, which `??` wouldn't do. The remove button's
  // label includes the result, so that a screen reader can tell the cards' buttons apart.
  const name = fullName || email;
  return (
    <li className="relative">
      <button
        type="button"
        onClick={() => onOpen(account)}
        disabled={openingId !== undefined}
        className="flex size-full min-h-44 flex-col items-center justify-center rounded-2xl border border-outline-variant bg-surface p-3 text-center shadow-sm transition hover:border-primary hover:shadow-md active:scale-[0.98] sm:bg-surface-container-low"
      >
        <span className="relative mb-3">
          <UserAvatar
            user={{ id: userId, full_name: fullName, email, avatar_url: avatarUrl }}
            size={72}
            className={signedOut ? 'grayscale' : ''}
          />
          {signedOut && (
            <span className="absolute -bottom-1.5 left-1/2 -translate-x-1/2 rounded-full bg-inverse-surface px-2 py-0.5 text-xs font-medium whitespace-nowrap text-inverse-on-surface">
              {t('auth.login.signedOutLabel')}
            </span>
          )}
        </span>
        <span className="w-full truncate font-semibold">{name}</span>
        <span className="w-full truncate text-sm text-on-surface-variant">{email}</span>
        {openingId === userId && (
          <span className="absolute inset-0 flex items-center justify-center rounded-2xl bg-surface/80">
            <Spinner size="lg" />
          </span>
        )}
      </button>
      <button
        type="button"
        onClick={() => onRemove(account)}
        onClickCapture={ignoreSecondPress}
        disabled={openingId !== undefined}
        aria-label={`${t('auth.login.savedAccountsRemove')}: ${name}`}
        className="absolute top-0 right-0 flex size-11 items-center justify-center rounded-full text-on-surface-variant transition-colors hover:text-on-surface"
      >
        <Icon name="close" size={18} />
      </button>
    </li>
  );
}

/**
 * The toggle doesn't flip at the press. It takes the value that `toggleBiometricLock` resolves to,
 * so it stays as it was if the lock did.
 */
function BiometricSwitch() {
  // The function itself is passed, so React calls it for the first render only.
  const [isOn, setOn] = useState(isBiometricLockOn);
  const { t } = useTranslation();
  // Used twice, as the visible text and as the toggle's accessible name.
  const label = t('auth.login.biometric');
  return (
    <div className="mt-4 flex items-center gap-3 rounded-full border border-outline-variant px-4 py-2 text-sm font-medium">
      <Icon name="fingerprint" className="text-primary" />
      <span className="flex-1">{label}</span>
      <Toggle
        checked={isOn}
        ariaLabel={label}
        onChange={() => void toggleBiometricLock().then(setOn)}
      />
    </div>
  );
}
