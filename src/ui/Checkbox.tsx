/*
 * Renders a controlled checkbox inside its label, so a click on the text toggles it too; the
 * parent has to pass the new `checked` after `onChange`, or the box stays as it was.
 */
import type { ReactNode } from 'react';
import { vibrate } from '@/core/platform/haptics';

interface CheckboxProps {
  checked: boolean;
  onChange: (checked: boolean) => void;
  children: ReactNode;
  className?: string;
}

export function Checkbox({ checked, onChange, children, className = '' }: CheckboxProps) {
  return (
    <label
      className={`flex min-h-11 cursor-pointer items-center gap-3 text-sm text-on-surface-variant ${className}`}
    >
      <input
        type="checkbox"
        checked={checked}
        onChange={(event) => {
          onChange(event.target.checked);
          vibrate();
        }}
        className="size-5 shrink-0 cursor-pointer accent-primary"
      />
      {children}
    </label>
  );
}
