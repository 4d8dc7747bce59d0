import type { ReactNode } from 'react';
import { Icon } from './Icon';

interface PillProps {
  icon?: string;
  /** Background and text classes. */
  color?: string;
  className?: string;
  children: ReactNode;
}

/** A small label: a state, a count, a category. */
export function Pill({
  icon,
  color = 'bg-surface-container-high text-on-surface-variant',
  className = '',
  children,
}: PillProps) {
  return (
    <span
      className={`inline-flex min-w-0 max-w-full items-center gap-1 rounded-full px-2.5 py-0.5 text-xs font-semibold ${color} ${className}`}
    >
      {icon && <Icon name={icon} size={14} />}
      <span className="truncate">{children}</span>
    </span>
  );
}
