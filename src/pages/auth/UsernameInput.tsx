/*
 * Draws the username field with its live feedback. Typed text is cleaned before it reaches the
 * parent, and the value that comes back is validated on each render for the hint below the field.
 * The availability verdict and the sign that a check is running come from outside, because the
 * parent does the lookup.
 */
import { sanitizeUsername, validateUsername } from '@/core/auth/usernames';
import { useTranslation } from '@/core/texts';
import { Field } from '@/ui/Field';
import { Icon } from '@/ui/Icon';

interface UsernameInputProps {
  value: string;
  /**
   * Receives the text after sanitizeUsername, not as typed.
   */
  onChange: (username: string) => void;
  isChecking: boolean;
  /** Undefined until the server has answered. */
  isAvailable: boolean | undefined;
}

export function UsernameInput({ value, onChange, isChecking, isAvailable }: UsernameInputProps) {
  const { t } = useTranslation();
  // Computed from the value instead of being stored, so it can't lag behind the text. An empty
  // field shows no hint, so nobody is corrected before typing.
  const { error } = validateUsername(value);
  // A broken rule appears as a hint, while a taken name appears as an error. The props from Field
  // are spread first, so the value, handler and class written after them win.
  return (
    <div className="relative">
      <Field
        label={`${t('auth.signup.usernameLabel')} *`}
        hint={value !== '' && error && t(error)}
        error={isAvailable === false && t('auth.signup.usernameUnavailable')}
      >
        {(control) => (
          <div className="relative">
            <span
              aria-hidden
              className="absolute inset-y-0 left-4 flex items-center font-semibold text-on-surface-variant"
            >
              @
            </span>
            <input
              {...control}
              value={value}
              onChange={(event) => onChange(sanitizeUsername(event.target.value))}
              placeholder={t('auth.signup.usernamePlaceholder')}
              autoComplete="nickname"
              autoCapitalize="none"
              autoCorrect="off"
              spellCheck={false}
              className={`control-field px-9 ${isAvailable ? 'border-success' : ''}`}
            />
            {isAvailable !== undefined && <Verdict isAvailable={isAvailable} />}
          </div>
        )}
      </Field>
      {isChecking && (
        <p
          role="status"
          className="absolute top-0 right-0 flex items-center gap-1 text-xs leading-5 text-on-surface-variant"
        >
          <Icon name="sync" size={16} className="animate-turn" />
          <span className="max-sm:sr-only">{t('auth.signup.usernameChecking')}</span>
        </p>
      )}
    </div>
  );
}

/**
 * Rendered once isAvailable is defined, so it needs no third state for an open question. The title
 * serves both as tooltip and as the icon's label, which keeps the meaning from resting on colour
 * alone.
 */
function Verdict({ isAvailable }: { isAvailable: boolean }) {
  const { t } = useTranslation();
  const title = t(
    isAvailable ? 'auth.signup.usernameAvailable' : 'auth.signup.usernameUnavailable',
  );
  return (
    <span
      title={title}
      className={`absolute inset-y-0 right-3 flex items-center ${isAvailable ? 'text-success' : 'text-error'}`}
    >
      <Icon name={isAvailable ? 'check_circle' : 'cancel'} size={22} label={title} />
    </span>
  );
}
