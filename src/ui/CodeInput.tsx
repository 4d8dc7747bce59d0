import { type ClipboardEvent, type ReactNode, useState } from 'react';
import { Field } from './Field';

interface CodeInputProps {
  label?: ReactNode;
  ariaLabel?: string;
  value: string;
  /** Receives the digits only. */
  onChange: (code: string) => void;
  /** Called once the last digit is entered. */
  onComplete?: (code: string) => void;
  length?: number;
  error?: unknown;
  disabled?: boolean;
  /** One character for each box. */
  placeholder?: string;
  autoFocus?: boolean;
  /** Dots in place of the digits, for a PIN. */
  secret?: boolean;
}

/** One field rendered as boxes, so that pasting, codes offered by the phone and screen readers just work. */
export function CodeInput({
  label,
  ariaLabel,
  value,
  onChange,
  onComplete,
  length = 6,
  error,
  secret = false,
  placeholder,
  ...rest
}: CodeInputProps) {
  const [focused, setFocused] = useState(false);
  const current = Math.min(value.length, length - 1);

  const type = (text: string) => {
    const code = text.replace(/\D/g, '').slice(0, length);
    onChange(code);
    if (code.length === length && code !== value) onComplete?.(code);
  };
  /** Replaces what stands in the boxes: full ones would take no digit more. */
  const paste = (event: ClipboardEvent) => {
    event.preventDefault();
    const text = event.clipboardData.getData('text');
    if (/\d/.test(text)) type(text);
  };

  return (
    <Field label={label} error={error}>
      {(control) => (
        <div className="relative mx-auto flex max-w-sm justify-center gap-2">
          {Array.from({ length }, (_, at) => (
            <span
              // biome-ignore lint/suspicious/noArrayIndexKey: the boxes never change places
              key={at}
              aria-hidden
              className={`flex h-14 min-w-0 flex-1 items-center justify-center rounded-xl border bg-surface-container-low text-2xl font-semibold tabular-nums transition-colors ${error ? 'border-error' : 'border-outline'} ${focused && at === current ? 'outline-2 -outline-offset-1 outline-primary' : ''}`}
            >
              {secret && value[at] ? '•' : value[at]}
              {!value && <span className="opacity-30">{placeholder?.[at]}</span>}
            </span>
          ))}
          <input
            {...rest}
            {...control}
            placeholder={placeholder}
            type={secret ? 'password' : 'text'}
            aria-label={ariaLabel}
            inputMode="numeric"
            autoComplete={secret ? 'off' : 'one-time-code'}
            value={value}
            onChange={(event) => type(event.target.value)}
            onPaste={paste}
            onFocus={() => setFocused(true)}
            onBlur={() => setFocused(false)}
            className="absolute inset-0 size-full cursor-text text-base opacity-0"
          />
        </div>
      )}
    </Field>
  );
}
