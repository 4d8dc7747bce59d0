import { type ReactNode, useId } from 'react';

/** What a field says about its error: a text, an error object with a message, or anything else as text. */
export function errorText(error: unknown): string {
  if (typeof error === 'object' && error && 'message' in error && error.message) {
    return String(error.message);
  }
  return String(error);
}

interface FieldProps {
  label?: ReactNode;
  error?: unknown;
  hint?: ReactNode;
  id?: string;
  className?: string;
  /** Renders the control itself; gives it the id and the properties that tie label, hint and error to it. */
  children: (control: FieldControl) => ReactNode;
}

interface FieldControl {
  id: string;
  'aria-invalid'?: true;
  'aria-describedby'?: string;
}

/** Label above, hint or error below: the frame of every field. */
export function Field({ label, error, hint, id, className = '', children }: FieldProps) {
  const ownId = useId();
  const controlId = id ?? ownId;
  const note = error ? errorText(error) : hint;
  return (
    <div className={`w-full ${className}`}>
      {label && (
        <label
          htmlFor={controlId}
          className="mb-1.5 block text-sm font-medium text-on-surface-variant"
        >
          {label}
        </label>
      )}
      {children({
        id: controlId,
        ...(error ? { 'aria-invalid': true } : {}),
        ...(note ? { 'aria-describedby': `${controlId}-note` } : {}),
      })}
      {note && (
        <p
          id={`${controlId}-note`}
          role={error ? 'alert' : undefined}
          className={`mt-1.5 text-sm ${error ? 'text-error' : 'text-on-surface-variant'}`}
        >
          {note}
        </p>
      )}
    </div>
  );
}
