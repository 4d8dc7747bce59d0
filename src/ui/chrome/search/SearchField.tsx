/*
 * A controlled text input with a clear button and a hint of the keyboard shortcut. The parent owns
 * the text and handles the keys, so the focus can stay here while the arrows move through the
 * results.
 */
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '../../Icon';

interface SearchFieldProps {
  text: string;
  onChange: (text: string) => void;
  onKeyDown: (event: KeyboardEvent) => void;
  /**
   * The id of the element that holds the results, for aria-controls.
   */
  resultsId: string;
}

/**
 * Just the label, with no key bound here: a platform of "MacIntel" gives ⌘ K, "Win32" gives Ctrl
 * K.
 */
const shortcut = () => (navigator.platform.includes('Mac') ? '⌘ K' : 'Ctrl K');

export function SearchField({ text, onChange, onKeyDown, resultsId }: SearchFieldProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLInputElement>(null);
  // The empty dependencies focus the field once, on mounting; later renders leave the focus where
  // the user put it.
  useEffect(() => field.current?.focus(), []);

  const placeholder = t('search.placeholder');
  return (
    <div className="flex min-h-16 shrink-0 items-center gap-3 border-b border-outline-variant/60 px-5">
      <Icon name="search" className="text-primary" />
      <input
        ref={field}
        type="text"
        inputMode="search"
        enterKeyHint="go"
        autoComplete="off"
        spellCheck={false}
        aria-label={placeholder}
        aria-controls={resultsId}
        placeholder={placeholder}
        value={text}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={onKeyDown}
        className="min-h-12 min-w-0 flex-1 bg-transparent text-lg outline-none placeholder:text-on-surface-variant"
      />
      {text !== '' && (
        <button
          type="button"
          aria-label={t('common.controls.clear')}
          onClick={() => {
            onChange('');
            // The clear button goes away with the text, and the focus would be lost with it, so
            // the field takes it back.
            field.current?.focus();
          }}
          className="-mr-2 flex size-11 shrink-0 items-center justify-center rounded-full text-on-surface-variant hover:text-on-surface"
        >
          <Icon name="close" size={20} />
        </button>
      )}
      <kbd className="rounded-lg border border-outline-variant px-2 py-1 font-sans text-xs text-on-surface-variant max-sm:hidden">
        {shortcut()}
      </kbd>
    </div>
  );
}
