/*
 * A button of plain text with an optional icon. The other props come after type, so a caller may
 * pass 'submit'; className is added to the look and does not replace it.
 */
import type { ComponentProps } from 'react';
import { Icon } from '@/ui/Icon';

interface TextButtonProps extends ComponentProps<'button'> {
  icon?: string;
  danger?: boolean;
}

/** A quiet action beside a heading or in a card. */
export function TextButton({ icon, danger, className = '', children, ...rest }: TextButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      className={`flex min-h-11 shrink-0 items-center gap-1.5 rounded-full px-3 text-sm font-semibold transition-colors enabled:hover:bg-current/10 ${danger ? 'text-error' : 'text-primary'} ${className}`}
    >
      {icon && <Icon name={icon} size={18} />}
      {children}
    </button>
  );
}
