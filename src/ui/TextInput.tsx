import type { InputHTMLAttributes, ReactNode, Ref } from 'react';
import { FIELD_BOX, Field, fieldBorder } from './Field';

export interface TextInputProps extends InputHTMLAttributes<HTMLInputElement> {
  label?: ReactNode;
  error?: unknown;
  hint?: ReactNode;
  ref?: Ref<HTMLInputElement>;
}

export function TextInput({ label, error, hint, id, className = '', ...rest }: TextInputProps) {
  return (
    <Field label={label} error={error} hint={hint} id={id}>
      {(control) => (
        <input
          {...rest}
          {...control}
          className={`${FIELD_BOX} ${fieldBorder(error)} ${className}`}
        />
      )}
    </Field>
  );
}
