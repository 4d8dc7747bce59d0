/*
 * Draws the user name input with the state of its availability check at the right: a turning icon
 * while checking, then a mark for the answer. The caller owns the text, and the rest is worked out
 * on each render from it, the saved account and the check. During the waiting period after a
 * change, the input is disabled and a hint gives the days left.
 */
import {
  getUsernameChangeCooldown,
  sanitizeUsername,
  useUsernameAvailability,
} from '@/core/auth/usernames';
import { useTranslation } from '@/core/texts';
import { Field } from '@/ui/Field';
import { Icon } from '@/ui/Icon';
import type { Account } from './account';

interface UsernameFieldProps {
  value: string;
  onChange: (username: string) => void;
  saved: Account;
}

export function UsernameField({ value, onChange, saved }: UsernameFieldProps) {
  const { t } = useTranslation();
  // The text is cleaned before comparing, so typing that cleans to the saved name counts as
  // unchanged and shows no verdict.
  const isChanged = sanitizeUsername(value) !== saved.username;
  const check = useUsernameAvailability(value, isChanged);
  // An answer is held back while a check is running, so the mark and the turning icon don't appear
  // together.
  const verdict = isChanged && !check.isFetching ? check.data : undefined;
  const { canChange, daysRemaining: n } = getUsernameChangeCooldown(saved.usernameChangedAt);

  // This is false when a change is allowed. One remaining day has a text of its own; other counts
  // are filled in as n.
  const locked = !canChange && (
    <span className="flex gap-1.5">
      <Icon name="schedule" size={16} className="mt-0.5" />
      {n === 1 ? t('profile.usernameLockedOne') : t('profile.usernameLocked', { n })}
    </span>
  );

  return (
    <Field label={t('profile.username')} hint={locked} error={verdict?.reason && t(verdict.reason)}>
      {(control) => (
        <div className="relative flex items-center">
          <span aria-hidden className="absolute left-4 font-semibold text-on-surface-variant">
            @
          </span>
          <input
            {...control}
            value={value}
            onChange={(event) => onChange(event.target.value)}
            disabled={!canChange}
            placeholder={t('profile.usernamePlaceholder')}
            autoComplete="nickname"
            autoCapitalize="none"
            autoCorrect="off"
            spellCheck={false}
            className={`control-field px-9 ${verdict?.available ? 'border-success' : ''}`}
          />
          <span role="status" className="absolute right-3 flex">
            {check.isFetching && (
              <Icon
                name="sync"
                size={22}
                label={t('profile.checking')}
                className="animate-turn text-on-surface-variant"
              />
            )}
            {verdict && (
              <Icon
                name={verdict.available ? 'check_circle' : 'cancel'}
                size={22}
                label={t(verdict.available ? 'profile.available' : 'profile.unavailable')}
                className={verdict.available ? 'text-success' : 'text-error'}
              />
            )}
          </span>
        </div>
      )}
    </Field>
  );
}
