/*
 * Renders a password field with a button inside it that shows or hides what was typed. `Field`
 * supplies the props that tie the input to its label and messages, and a local flag switches the
 * input's type while the element, and so its text, stays the same.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Field } from './Field';
import { Icon } from './Icon';
import type { TextInputProps } from './TextInput';

/**
 * The caller cannot give a `type`, since the flag sets it.
 */
export function PasswordInput({
  label,
  error,
  hint,
  id,
  className = '',
  ...rest
}: Omit<TextInputProps, 'type'>) {
  const { t } = useTranslation();
  // Starts hidden on each mount and is not reported to the parent.
  const [shown, setShown] = useState(false);
  return (
    <Field label={label} error={error} hint={hint} id={id}>
      {(control) => (
        <div className="relative">
          <input
            autoCapitalize="none"
            spellCheck={false}
            {...rest}
            {...control}
            type={shown ? 'text' : 'password'}
            className={`control-field pr-13 ${className}`}
          />
          <button
            type="button"
            onClick={() => setShown(!shown)}
            aria-label={t('common.controls.showPassword')}
            aria-pressed={shown}
            className="absolute inset-y-0 right-0.5 my-auto flex size-11 items-center justify-center rounded-full text-on-surface-variant hover:text-on-surface"
          >
            <Icon name={shown ? 'visibility_off' : 'visibility'} size={22} />
          </button>
        </div>
      )}
    </Field>
  );
}
