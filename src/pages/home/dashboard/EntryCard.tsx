import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { resolveColorBackground, resolveColorStyle } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import type { Target } from './agenda';

interface EntryCardProps {
  timeLabel: string;
  categoryLabel: string;
  title: string;
  subtitle: string;
  icon: string;
  /** As rows store it: classes, a bare name or a CSS colour. */
  color?: string | null;
  target: Target;
  /** For a card in a dialog, whose place in the history the page takes. */
  replace?: boolean;
  isDone?: boolean;
  /** A control in front of the texts. */
  children?: ReactNode;
}

/** One item of a day, as the agenda and the checklist show it. */
export function EntryCard({
  timeLabel,
  categoryLabel,
  title,
  subtitle,
  icon,
  color,
  target,
  replace,
  isDone,
  children,
}: EntryCardProps) {
  const literal = color && /^(#|rgb)/.test(color) ? color : undefined;
  const background = resolveColorBackground(color, 'bg-indigo-500');
  return (
    <li className="relative flex shrink-0 items-center gap-3 overflow-hidden rounded-2xl bg-surface-container-low py-3 pr-3 pl-4 transition-colors hover:bg-surface-container">
      <span
        style={{ background: literal }}
        className={`absolute inset-y-0 left-0 w-1 ${background}`}
      />
      {children}
      <span
        style={{ color: literal }}
        className={`flex size-10 shrink-0 items-center justify-center rounded-xl bg-current/15 ${resolveColorStyle(background).text} ${children ? 'max-[22rem]:hidden' : ''}`}
      >
        <Icon name={icon} size={22} />
      </span>
      <div className="min-w-0 flex-1">
        <p className="flex flex-wrap items-center justify-between gap-x-2 text-xs text-on-surface-variant">
          <span className="flex items-center gap-1 font-semibold tabular-nums">
            <Icon name="schedule" size={14} />
            {timeLabel}
          </span>
          <span className="max-w-full truncate">{categoryLabel}</span>
        </p>
        <Link
          to={target.path}
          state={target.state}
          replace={replace}
          className={`block truncate font-semibold outline-none after:absolute after:inset-0 after:rounded-2xl after:-outline-offset-2 after:outline-primary focus-visible:after:outline-2 ${isDone ? 'text-on-surface-variant line-through' : ''}`}
        >
          {title}
        </Link>
        {subtitle && <p className="truncate text-sm text-on-surface-variant">{subtitle}</p>}
      </div>
    </li>
  );
}
