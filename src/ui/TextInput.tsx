/*
 * Wraps an input in `Field`, whose control props are spread after the caller's, so that they win
 * where both set the same one, while `className` goes to the input.
 */
import type { InputHTMLAttributes, ReactNode, Ref } from 'react';
import { Field } from './Field';

export interface TextInputProps extends InputHTMLAttributes<HTMLInputElement> {
  label?: ReactNode;
  error?: unknown;
  hint?: ReactNode;
  ref?: Ref<HTMLInputElement>;
}

export function TextInput({ label, error, hint, id, className = '', ...rest }: TextInputProps) {
  return (
    <Field label={label} error={error} hint={hint} id={id}>
      {(control) => <input {...rest} {...control} className={`control-field ${className}`} />}
    </Field>
  );
}
