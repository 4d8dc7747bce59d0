/*
 * Draws an icon button with an optional badge in its corner. The label is the accessible name; the
 * badge itself is hidden from screen readers and given to them as the button's description
 * instead.
 */
import { Icon } from './Icon';

interface HeaderActionButtonProps {
  icon: string;
  label: string;
  badge?: string | number | null;
  onPress?: () => void;
  className?: string;
}

export function HeaderActionButton({
  icon,
  label,
  badge,
  onPress,
  className = '',
}: HeaderActionButtonProps) {
  // A badge of 0 is still shown; only undefined, null and the empty string leave it out.
  const hasBadge = badge !== undefined && badge !== null && badge !== '';
  return (
    <button
      type="button"
      aria-label={label}
      aria-description={hasBadge ? String(badge) : undefined}
      onClick={onPress}
      className={`control-header-action ${className}`}
    >
      <Icon name={icon} />
      {hasBadge && (
        <span
          aria-hidden
          className="absolute -top-0.5 -right-0.5 flex h-4.5 min-w-4.5 items-center justify-center rounded-full bg-error px-1 text-[0.6875rem] leading-none font-bold text-on-error tabular-nums"
        >
          {badge}
        </span>
      )}
    </button>
  );
}
