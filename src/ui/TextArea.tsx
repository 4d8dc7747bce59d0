import type { ReactNode, Ref, TextareaHTMLAttributes } from 'react';
import { Field } from './Field';

interface TextAreaProps extends TextareaHTMLAttributes<HTMLTextAreaElement> {
  label?: ReactNode;
  error?: unknown;
  hint?: ReactNode;
  ref?: Ref<HTMLTextAreaElement>;
}

/** Grows with its text, from `rows` lines up. */
export function TextArea({
  label,
  error,
  hint,
  id,
  rows = 3,
  className = '',
  ...rest
}: TextAreaProps) {
  return (
    <Field label={label} error={error} hint={hint} id={id}>
      {(control) => (
        <textarea
          // A field that fits its text takes no notice of `rows`.
          style={{ minHeight: `calc(${rows}lh + 1.375rem)` }}
          {...rest}
          {...control}
          className={`control-field field-sizing-content max-h-96 resize-none ${className}`}
        />
      )}
    </Field>
  );
}
