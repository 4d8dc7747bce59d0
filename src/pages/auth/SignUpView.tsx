/*
 * Draws the sign-up form and keeps no state of its own: each value comes from the draft and each
 * change goes back through set, which yields a change handler for a named field. Faults arrive as
 * one finished message, shown above the fields. Sending and clearing that message are left to the
 * parent through callbacks.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { PasswordInput } from '@/ui/PasswordInput';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { TextInput } from '@/ui/TextInput';
import { Toggle } from '@/ui/Toggle';
import type { useDraft } from '@/ui/useDraft';
import { AuthMessage } from './AuthMessage';
import type { SignUpDraft } from './signUpForm';
import { UsernameInput } from './UsernameInput';

/**
 * The parent owns everything here. An empty message draws no box, and canSubmit and isSending are
 * separate because the button shows being disabled and being busy in different ways.
 */
interface SignUpViewProps {
  draft: SignUpDraft;
  /**
   * Taken from the hook's own return type, so the field names and value types accepted by set
   * follow SignUpDraft without being written twice.
   */
  set: ReturnType<typeof useDraft<SignUpDraft>>[1];
  message: string;
  onEdit: () => void;
  isCheckingUsername: boolean;
  /**
   * Three states: true, false, or undefined while there is no verdict to show.
   */
  isUsernameAvailable: boolean | undefined;
  canSubmit: boolean;
  isSending: boolean;
  onSubmit: () => void;
}

export function SignUpView({
  draft,
  set,
  message,
  onEdit,
  isCheckingUsername,
  isUsernameAvailable,
  canSubmit,
  isSending,
  onSubmit,
}: SignUpViewProps) {
  const { t } = useTranslation();
  // Shared by both password fields, which also carry the same autocomplete value, so a password
  // manager can fill the two with one new password.
  const placeholder = t('auth.passwordPlaceholder');
  // The browser's own validation is off, so faults appear in the app's language and style instead
  // of in native bubbles. React's change events bubble, so the handler on the form hears the
  // inputs inside it, and an edit there withdraws a message that may no longer apply.
  return (
    <form
      noValidate
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew, losing the
        // draft.
        event.preventDefault();
        onSubmit();
      }}
      onChange={onEdit}
      className="space-y-5"
    >
      {message && (
        // The form is longer than a phone: whoever pressed the button at its end sees this too.
        <div className="sticky top-[calc(var(--banners-height,0px)+0.75rem+env(safe-area-inset-top))] z-10">
          <AuthMessage>{message}</AuthMessage>
        </div>
      )}
      <TextInput
        label={`${t('auth.signup.nameLabel')} *`}
        placeholder={t('auth.namePlaceholder')}
        autoComplete="name"
        value={draft.name}
        onChange={set('name')}
      />
      <UsernameInput
        value={draft.username}
        onChange={set('username')}
        isChecking={isCheckingUsername}
        isAvailable={isUsernameAvailable}
      />
      <TextInput
        type="email"
        label={`${t('auth.signup.emailLabel')} *`}
        placeholder={t('auth.emailPlaceholder')}
        autoComplete="email"
        value={draft.email}
        onChange={set('email')}
      />
      <PasswordInput
        label={`${t('auth.signup.passwordLabel')} *`}
        placeholder={placeholder}
        hint={t('auth.signup.passwordInvalid')}
        autoComplete="new-password"
        value={draft.password}
        onChange={set('password')}
      />
      <PasswordInput
        label={`${t('auth.signup.confirmPasswordLabel')} *`}
        placeholder={placeholder}
        autoComplete="new-password"
        value={draft.confirmPassword}
        onChange={set('confirmPassword')}
      />
      <Select
        label={t('auth.signup.genderLabel')}
        value={draft.gender}
        onChange={set('gender')}
        options={[
          { value: 'male', label: t('auth.signup.genderMale') },
          { value: 'female', label: t('auth.signup.genderFemale') },
          { value: 'prefer_not_to_say', label: t('auth.signup.genderPreferNotToSay') },
        ]}
      />
      <div className="divide-y divide-outline-variant/60 rounded-2xl border border-outline-variant/60 bg-surface-container-low px-4">
        <Acceptance
          label={t('auth.signup.acceptTerms')}
          note={t('auth.signup.termsRequired')}
          checked={draft.acceptedTerms}
          onChange={set('acceptedTerms')}
        >
          <DocumentLink href="/terms">{t('auth.signup.viewTerms')}</DocumentLink>
        </Acceptance>
        <Acceptance
          label={t('auth.signup.acceptPrivacy')}
          note={t('auth.signup.privacyRequired')}
          checked={draft.acceptedPrivacy}
          onChange={set('acceptedPrivacy')}
        >
          <DocumentLink href="/privacy">{t('auth.signup.viewPrivacy')}</DocumentLink>
        </Acceptance>
      </div>
      <PrimaryButton
        type="submit"
        icon="person_add"
        disabled={!canSubmit}
        loading={isSending}
        loadingText={t('auth.signup.loadingButton')}
      >
        {t('auth.signup.submitButton')}
      </PrimaryButton>
    </form>
  );
}

/**
 * The children go below the note, inside the text column; the form puts the link to the document
 * there.
 */
interface AcceptanceProps {
  label: string;
  note: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
  children: ReactNode;
}

/**
 * One consent row, with text on the left and a switch on the right. The visible label is a plain
 * paragraph that isn't tied to the switch, so the same text is handed over as its accessible name.
 * The text column may shrink below its content's width, which lets long translations wrap instead
 * of pushing the switch out.
 */
function Acceptance({ label, note, checked, onChange, children }: AcceptanceProps) {
  return (
    <div className="flex items-center justify-between gap-4 py-3">
      <div className="min-w-0 text-sm">
        <p className="font-medium text-balance">{label}</p>
        <p className="text-on-surface-variant">{note}</p>
        {children}
      </div>
      <Toggle ariaLabel={label} checked={checked} onChange={onChange} />
    </div>
  );
}

/** In a window of its own: what has been typed stays. */
function DocumentLink({ href, children }: { href: string; children: ReactNode }) {
  // With noopener the new window gets no handle on this one. The tall inline box gives a finger
  // enough to hit, and the negative margin takes back part of the height this adds to the row.
  return (
    <a
      href={href}
      target="_blank"
      rel="noopener"
      className="-mb-2 inline-flex min-h-11 items-center font-semibold text-primary underline-offset-4 hover:underline"
    >
      {children}
    </a>
  );
}
