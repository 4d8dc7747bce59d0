/*
 * Renders a controlled search field with an icon and, while it holds text, a button that clears
 * it. The text lives with the parent: typing and clearing both go out through `onChange` and come
 * back as `value`.
 */
import { useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from './Icon';

interface SearchInputProps {
  /**
   * Also the field's accessible name, as it has no visible label.
   */
  placeholder?: string;
  value: string;
  onChange: (text: string) => void;
  className?: string;
}

export function SearchInput({ placeholder, value, onChange, className = '' }: SearchInputProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLInputElement>(null);
  const clear = () => {
    onChange('');
    // The clear button is unmounted once `value` is empty, and the focus would be lost with it; in
    // the input, the user can type on.
    field.current?.focus();
  };
  return (
    <div className={`relative w-full ${className}`}>
      <Icon
        name="search"
        size={22}
        className="pointer-events-none absolute inset-y-0 left-[calc(var(--glyph)*3.5)] my-auto text-on-surface-variant"
      />
      <input
        ref={field}
        type="text"
        inputMode="search"
        enterKeyHint="search"
        aria-label={placeholder}
        placeholder={placeholder}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        // The list follows each letter; in a sheet, Enter would save the form around it.
        onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
        className="control-field border-outline-variant truncate px-[calc(var(--glyph)*12)]"
      />
      {value !== '' && (
        <button
          type="button"
          onClick={clear}
          aria-label={t('common.controls.clear')}
          className="absolute inset-y-0 right-0.5 my-auto flex size-11 items-center justify-center rounded-full text-on-surface-variant hover:text-on-surface"
        >
          <Icon name="close" size={20} />
        </button>
      )}
    </div>
  );
}
