/*
 * Collects the identifier, the password and the choice to be remembered. The values live in the
 * parent, and each edit goes up as a partial change. Kept here is only which fields have been
 * checked: leaving a field or submitting marks it, and a field's fault is shown only once it is
 * marked. `useIsPressing` holds that mark back while a button or link is being pressed.
 */
import { type FocusEvent, type FormEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Checkbox } from '@/ui/Checkbox';
import { Icon } from '@/ui/Icon';
import { PasswordInput } from '@/ui/PasswordInput';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextInput } from '@/ui/TextInput';
import { AuthLink } from './AuthLayout';
import { AuthMessage } from './AuthMessage';
import { type Credentials, identifierFault } from './signIn';

interface LoginFormProps {
  credentials: Credentials;
  /**
   * Carries only the field that changed, so the parent has to merge it into the rest.
   */
  onChange: (changes: Partial<Credentials>) => void;
  onSubmit: () => void;
  isBusy: boolean;
  /** Why the last attempt failed. */
  refusal?: string;
  /** The field to focus when another step of the sign-in page led here. */
  focus?: 'identifier' | 'password';
  /**
   * Left out when there are no accounts to go back to, and then the button isn't rendered.
   */
  onBackToAccounts?: () => void;
}

/**
 * Tells whether a field loses the focus to a button or link. A message that appeared while one is being pressed would
 * move it away.
 */
function useIsPressing() {
  // A ref, because noting a press must not cause a render.
  const pressed = useRef<EventTarget | null>(null);
  useEffect(() => {
    // A tap sends this event, too, just before the field loses the focus.
    const note = ({ target }: MouseEvent) => {
      pressed.current = target;
      // The timer fires after the blur that belongs to this press. Without the reset, a later move
      // by keyboard would still count as a press.
      setTimeout(() => {
        pressed.current = null;
      });
    };
    // Listening in the capture phase at the document notes the press even if an element further
    // down stops the event. The removal needs the same `true`, or the listener would stay.
    document.addEventListener('mousedown', note, true);
    return () => document.removeEventListener('mousedown', note, true);
  }, []);
  return ({ relatedTarget }: FocusEvent) => {
    // Safari doesn't focus a button or link that is pressed, so the event names only one that the keyboard reaches.
    const next = pressed.current ?? relatedTarget;
    // `closest` also finds the button when the press hit an icon inside it. If the focus goes
    // nowhere, `next` is null and the field is checked as usual.
    return next instanceof Element && next.closest('a, button') !== null;
  };
}

export function LoginForm({
  credentials: { identifier, password, remember },
  onChange,
  onSubmit,
  isBusy,
  refusal,
  focus,
  onBackToAccounts,
}: LoginFormProps) {
  const { t } = useTranslation();
  const [checked, setChecked] = useState({ identifier: false, password: false });
  // Worked out at each render, so the message goes away as soon as typing mends the identifier.
  const fault = checked.identifier ? identifierFault(identifier) : undefined;
  const isPressing = useIsPressing();
  const check = (field: keyof typeof checked) => (event: FocusEvent) => {
    // The updater form keeps the other field's mark.
    if (!isPressing(event)) setChecked((now) => ({ ...now, [field]: true }));
  };

  const submit = (event: FormEvent) => {
    event.preventDefault();
    const isIdentified = identifierFault(identifier) === undefined;
    // Asks for one thing at a time. With both fields empty only the identifier is marked; once
    // that is good, the next submit marks the password too.
    setChecked({ identifier: true, password: isIdentified });
    // A submit while an attempt is running marks the fields but starts no second one.
    if (isIdentified && password && !isBusy) onSubmit();
  };

  return (
    <form onSubmit={submit} noValidate className="space-y-4">
      {refusal && <AuthMessage>{refusal}</AuthMessage>}
      <TextInput
        label={t('auth.login.identifierLabel')}
        placeholder={t('auth.login.identifierPlaceholder')}
        name="username"
        autoComplete="username"
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        enterKeyHint="next"
        autoFocus={focus === 'identifier'}
        value={identifier}
        onChange={(event) => onChange({ identifier: event.target.value })}
        onBlur={check('identifier')}
        error={fault && t(fault)}
      />
      <PasswordInput
        label={t('auth.login.passwordLabel')}
        placeholder={t('auth.passwordPlaceholder')}
        name="password"
        autoComplete="current-password"
        enterKeyHint="go"
        autoFocus={focus === 'password'}
        value={password}
        onChange={(event) => onChange({ password: event.target.value })}
        onBlur={check('password')}
        error={checked.password && !password && t('auth.login.passwordRequired')}
      />
      <div className="flex flex-wrap items-center justify-between gap-x-4 text-sm text-balance *:flex-1 *:basis-28">
        <Checkbox checked={remember} onChange={(next) => onChange({ remember: next })}>
          {t('auth.login.rememberMe')}
        </Checkbox>
        <span className="text-right">
          <AuthLink to="/forgot-password">{t('auth.login.forgotPassword')}</AuthLink>
        </span>
      </div>
      <PrimaryButton
        type="submit"
        icon="arrow_forward"
        loading={isBusy}
        loadingText={t('auth.login.loadingButton')}
      >
        {t('auth.login.loginButton')}
      </PrimaryButton>
      {onBackToAccounts && (
        <button
          type="button"
          onClick={onBackToAccounts}
          disabled={isBusy}
          className="flex min-h-11 w-full items-center justify-center gap-2 rounded-full text-sm font-semibold text-primary transition-colors hover:bg-primary/10"
        >
          <Icon name="group" size={20} />
          {t('auth.login.backToAccounts')}
        </button>
      )}
    </form>
  );
}
