/*
 * Draws the frame that sections of the page share: an icon tile, a heading with an optional
 * subtitle, room at its right, and the content below.
 */
import { type ReactNode, useId } from 'react';
import { IconTile } from '@/ui/IconTile';

/** Each subject has its colour, on its card and in the quick-log sheet. */
export const ACCENTS = {
  water: 'bg-cyan-500/20 text-cyan-500',
  sleep: 'bg-purple-500/15 text-purple-500',
  journal: 'bg-primary/10 text-primary',
  habits: 'bg-orange-500/15 text-orange-500',
  meal: 'bg-amber-500/20 text-amber-500',
};

interface CardProps {
  icon: string;
  /**
   * Classes for the tile's background and text colour, such as an entry of ACCENTS.
   */
  accent: string;
  title: string;
  subtitle?: string;
  /** At the right of the title. */
  aside?: ReactNode;
  className?: string;
  children?: ReactNode;
}

export function Card({
  icon,
  accent,
  title,
  subtitle,
  aside,
  className = '',
  children,
}: CardProps) {
  // Names the section after its heading for screen readers. A generated id stays unique with
  // several cards on one page.
  const id = useId();
  return (
    <section
      aria-labelledby={id}
      className={`control-card flex min-w-0 flex-col gap-3 p-4 ${className}`}
    >
      <div className="flex flex-wrap items-center justify-end gap-3">
        <IconTile icon={icon} color={accent} />
        <div className="max-w-full flex-1 basis-24">
          <h2 id={id} className="font-semibold">
            {title}
          </h2>
          {subtitle && <p className="text-sm text-on-surface-variant">{subtitle}</p>}
        </div>
        {aside}
      </div>
      {children}
    </section>
  );
}
